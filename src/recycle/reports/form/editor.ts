import { usePage } from '@/app/page'
import { withQuery } from '@/app/registry'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { useDraft } from '@/common/forms/draft'
import { bbId } from '../handOvers'
import { infoOf } from '../info'
import type { ReportSupplierEntry } from '../records'
import { readGoodsKinds, readOrderPrices, type PlatformIds } from './calls'
import { copyOf, entryToEdit } from './entry'
import { lacksGoods, useCategories } from './goods'
import { batteryIndex, batteryInfo } from './handOvers'
import { usePayee } from './payee'

/** The editor's query parameter `info`. An entry that is corrected comes with its position. */
export interface EditorInfo extends PlatformIds, ReportSupplierEntry {
  bbAddTime: string
  index?: number
}

/** The form that makes or corrects one entry of a "一单一议" order. The order's page sends it. */
export function useEntryEditor() {
  const { page, query, leaveTo } = usePage<{ type: string; info: string }>()
  const info = infoOf<EditorInfo>(query.info)
  const ids = { factoryId: info.factoryId ?? '', reportId: info.reportId ?? '' }
  const orderId = bbId.get() ?? ''
  const isUpdate = query.type === 'update'
  const index = isUpdate ? (info.index ?? -1) : -1
  /** Otherwise there are no prices to choose from, or no order to take the entry. */
  const hasOrder = Boolean(ids.factoryId && orderId)

  const entry = useDraft('entry', entryToEdit(isUpdate ? info : {}))
  const payee = usePayee(entry)
  const categories = useCategories({
    lines: () => entry.bbSupplierGoodsInfoJson,
    readPrices: () => readOrderPrices(ids.factoryId, info.bbAddTime ?? '', orderId),
    readKinds: readGoodsKinds,
  })
  if (hasOrder) categories.load()

  const isComplete = () =>
    passes([
      [!entry.supplierName, '供应商不能为空'],
      [!entry.willArrivalTime, '到货时间不能为空'],
      [!entry.bbStartSendAddr, '始发地不能为空'],
      [!entry.settlementInvoiceType, '发票类型不能为空'],
      [!entry.settlementName, '结算单位不能为空'],
      [lacksGoods(entry.bbSupplierGoodsInfoJson), '请填写电池信息'],
    ])

  function handOn() {
    // A keyboard still types while the kinds are awaited.
    if (!isComplete()) return
    batteryInfo.set({ ...copyOf(entry, 'settlementTaxNo'), bbZyNo: '' })
    batteryIndex.set(index)
    showToast('保存成功')
    leaveTo(withQuery('/recycle/pages/ReportOrder/moreTransferDetail', { bbId: orderId }), 300)
  }

  const action = useAction()
  const save = () => isComplete() && action.read({ load: categories.addKinds, overlay: '保存中', then: handOn })

  return { hasOrder, ids, entry, payee, categories, busy: () => action.running.value || page.finished, save }
}
