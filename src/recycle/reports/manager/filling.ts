import { computed, watch } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/action'
import { passes } from '@/common/checks'
import { sameCode } from '@/common/codes'
import { useDraft } from '@/common/draft'
import { useRecord } from '@/common/record'
import { readReportOrder } from '../calls'
import { batteryIndex, batteryInfo } from '../form/handOvers'
import { filledVehicles } from '../form/vehicles'
import { bbId, bbType } from '../handOvers'
import { driversOf, negotiatedOrder, type ReportOrderDetail, type ReportSupplierEntry } from '../records'
import { mayChange } from '../rights'
import { fillOrder } from './calls'
import { editorInfo, notAmong, sentEntry } from './entries'

/** A "一单一议" order with the entries that the backend holds and, behind them, those made on this visit. */
export function useFilling(orderId: string) {
  const { openPage, leave, onShow } = usePage()
  const action = useAction()
  const record = useRecord(() => readReportOrder(orderId))
  const draft = useDraft(`moreTransferDetail ${orderId}`, {
    added: [] as ReportSupplierEntry[],
    /** The entries of the last reading. */
    knownIds: [] as string[],
  })

  const order = computed(() => record.data.value?.reportOrder ?? {})
  const saved = computed(() => record.data.value?.orderSuppliersList ?? [])
  const isComplete = computed(() => Boolean(record.data.value) && mayChange(order.value))
  const orderSuppliersList = computed(() => [...saved.value, ...(isComplete.value ? draft.added : [])])
  const isNew = (at: number) => at >= saved.value.length

  /** Entries that were sent without an answer may be saved by now: they must not stand twice. */
  function dropArrived({ orderSuppliersList: entries }: ReportOrderDetail) {
    const arrived = entries.filter(entry => !draft.knownIds.includes(String(entry.id)))
    draft.added = notAmong(draft.added, arrived)
    draft.knownIds = entries.map(entry => String(entry.id))
  }

  function takeFromEditor() {
    // After a reload in the editor, another order may be the next to open.
    if (!record.data.value || !sameCode(bbId.get(), orderId)) return
    const entry = batteryInfo.take()
    const at = (batteryIndex.take() ?? -1) - saved.value.length
    if (!entry?.supplierName) return
    const taken = { ...entry, bbSupplierDriverInfoJson: filledVehicles(driversOf(entry)) }
    if (draft.added[at]) draft.added[at] = taken
    else draft.added.push(taken)
  }

  onShow(takeFromEditor)
  watch(
    record.data,
    detail => {
      if (detail) dropArrived(detail)
      takeFromEditor()
    },
    { flush: 'sync' },
  )

  function openEditor(type: 'add' | 'update', entry?: object) {
    batteryInfo.clear()
    bbId.set(orderId)
    bbType.set(order.value.bbType ?? negotiatedOrder)
    const info = JSON.stringify({ ...editorInfo(order.value), ...entry })
    openPage('/recycle/pages/ReportOrder/addMoreReport', { type, info })
  }

  function open(index: number) {
    const entry = orderSuppliersList.value[index]
    if (isNew(index)) return openEditor('update', { index, ...entry, bbZyNo: undefined })
    const info = JSON.stringify({ bbId: entry.bbId || orderId, supplierId: entry.supplierId, supplierTblId: entry.id })
    openPage('/recycle/pages/ReportOrder/reportOrderMore', { info })
  }

  async function allArrived() {
    return Boolean(await record.read()) && !draft.added.length
  }

  function submit() {
    if (!passes([[!orderSuppliersList.value.length, '请录入供应商']])) return
    const entries = () => [...saved.value.map(sentEntry), ...draft.added]
    void action.run({
      ...fillOrder(order.value, entries, draft.added.length ? allArrived : undefined),
      // A look-up may have found the order gone or closed.
      before: async () => isComplete.value,
      overlay: '提交中',
      leaves: true,
      then() {
        showToast('提交成功')
        leave(300)
      },
    })
  }

  return {
    record,
    order,
    orderSuppliersList,
    /** Whether entries can still be added and submitted. */
    isComplete,
    running: action.running,
    isNew,
    add: () => openEditor('add'),
    open,
    remove: (at: number) => void draft.added.splice(at - saved.value.length, 1),
    submit,
  }
}
