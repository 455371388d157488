import { usePage } from '@/app/page'
import { showDialog, showToast } from '@/app/ui'
import { passes } from '@/common/forms/checks'
import { useDraft, useKept } from '@/common/forms/draft'
import { defineHandOver } from '@/common/navigation/handOver'
import type { Refusal } from '@/common/requests/reply'
import { noOrderText } from '../orders/entryPage'
import { orderList } from '../orders/matchingOrder'
import type { NewPart } from '../orders/records'
import { newCode } from '../orders/rules'
import { isBarred } from '../parts/calls'
import { useCodeEntry } from '../parts/codeEntry'
import { refill } from '../parts/rows'
import { readManualGoods } from './calls'

/** The row for which a battery is entered by hand, with the codes that are listed beside it. */
const manualPlace = defineHandOver<{ key?: string; codes: string[] }>('manualPlace', { kept: true, taken: true })
/** The battery, under the key of its row. */
const manualPart = defineHandOver<NewPart>('manualPart', { kept: true, taken: true })

export const brands = ['Karsto', 'Brenlo', 'Orvel', 'ZV']

/** For the new-battery page: a battery whose code gives nothing can be entered by hand, and comes back into its row. */
export function useManualEntry(rows: () => NewPart[]) {
  const { openPage, onShow } = usePage()

  onShow(() => {
    const part = manualPart.take()
    const row = part && rows().find(({ key }) => key === part.key)
    if (row) refill(row, part)
  })

  let asking = false
  return async function offer(row: NewPart) {
    if (asking) return
    asking = true
    const agreed = await showDialog({ title: '提示', text: '抱歉，该条码未查询到电池信息！', confirmText: '手工录入' })
    asking = false
    const at = rows().findIndex(({ key }) => key === row.key)
    if (!agreed || at < 0) return
    manualPlace.set({ key: row.key, codes: rows().map(newCode) })
    openPage('/afterSale/pages/afterSaleList/artificial', { arrIndex: at, servicerPrice: row.servicerPrice })
  }
}

/** The page on which a battery is entered by hand. */
export function useManualPart() {
  const { query, leave, replacePage } = usePage<{ arrIndex: string; servicerPrice: string }>()
  const { place } = useKept('opened with', { place: manualPlace.take() })

  const part = useDraft<NewPart>('part', {
    key: place?.key,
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
    if (!place) {
      showToast(noOrderText)
      return replacePage(orderList)
    }
    // No look-up can tell more of it.
    manualPart.set({ ...part, codeState: 'known' })
    leave()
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
