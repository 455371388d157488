import { usePage } from '@/app/page'
import { showDialog, showToast } from '@/app/ui'
import { passes } from '@/common/forms/checks'
import { useDraft } from '@/common/forms/draft'
import type { Refusal } from '@/common/requests/reply'
import { useWayBack } from '@/common/navigation/wayBack'
import { noOrderText } from '../orders/entryPage'
import { orderList } from '../orders/matchingOrder'
import { entriesOf, presentEntries, type NewPart } from '../orders/records'
import { newCode } from '../orders/rules'
import { isBarred } from '../parts/calls'
import { useCodeEntry } from '../parts/codeEntry'
import { refill } from '../parts/rows'
import { readManualGoods } from './calls'

const pages = '/afterSale/pages/afterSaleList'
export const brands = ['Karsto', 'Brenlo', 'Orvel', 'ZV']

/** For the new-battery page: a battery whose code gives nothing can be entered by hand, and comes back into its row. */
export function useManualEntry(rows: () => NewPart[]) {
  const { openPage, onShow } = usePage()
  const entries = () => entriesOf(presentEntries()?.orderId ?? '')

  onShow(() => {
    const { manual } = entries().get()
    if (!manual?.part) return
    const row = rows().find(({ key }) => key === manual.key)
    if (row) refill(row, manual.part)
    entries().set({ manual: undefined })
  })

  let asking = false
  return async function offer(row: NewPart) {
    if (asking) return
    asking = true
    const agreed = await showDialog({ title: '提示', text: '抱歉，该条码未查询到电池信息！', confirmText: '手工录入' })
    asking = false
    const arrIndex = rows().findIndex(({ key }) => key === row.key)
    if (!agreed || arrIndex < 0) return
    entries().set({ manual: { key: row.key, codes: rows().map(newCode) } })
    openPage(`${pages}/artificial`, { arrIndex, servicerPrice: row.servicerPrice })
  }
}

/** The page on which a battery is entered by hand. */
export function useManualPart() {
  const { page, query, replacePage } = usePage<{ arrIndex: string; servicerPrice: string }>()
  const entered = presentEntries()
  const place = entered?.manual
  const goBack = useWayBack(place && `${pages}/newEnteringZZJ`)

  const part = useDraft<NewPart>(`part by hand ${place?.key ?? ''}`, {
    key: 'by hand',
    barCode: '',
    goodsBrand: '',
    goodsType: '',
    goodsModel: '',
    arrIndex: query.arrIndex ?? '',
    servicerPrice: query.servicerPrice ?? '',
  })
  const forget = () => void delete part.goodsSku
  const empty = () => {
    part.barCode = ''
    forget()
  }
  const codes = useCodeEntry('byHand', {
    rows: () => [part],
    elsewhere: () => place?.codes ?? [],
    load: readManualGoods,
    fill: (_row, { goodsSku }) => void (goodsSku && (part.goodsSku = goodsSku)),
    empty,
    forget,
    unknown: (_row, refusal?: Refusal) => isBarred(refusal) && empty(),
  })

  function handBack() {
    if (page.finished) return
    if (!entered || !place) {
      showToast(noOrderText)
      return replacePage(orderList)
    }
    entriesOf(entered.orderId).set({ manual: { ...place, part: { ...part } } })
    page.finished = true
    goBack()
  }
  const submit = () =>
    codes.finish(() => {
      const isComplete = passes([
        [!part.barCode, '请填写电池条码'],
        [!part.goodsBrand, '请选择电池品牌'],
        [!part.goodsType, '请填写电池品型'],
      ])
      if (isComplete) handBack()
    })

  return { part, codes, submit }
}
