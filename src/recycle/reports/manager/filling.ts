import { computed, watch } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { sameCode } from '@/common/values/codes'
import { useDraft, useKept } from '@/common/forms/draft'
import { useRecord } from '@/common/records/record'
import { readReportOrder } from '../calls'
import { batteryIndex, batteryInfo } from '../form/handOvers'
import { filledVehicles } from '../form/vehicles'
import { bbId, bbType } from '../handOvers'
import { driversOf, negotiatedOrder, sentEntry, type ReportSupplierEntry } from '../records'
import { mayChange } from '../rights'
import { fillOrder } from './calls'
import { editorInfo, notAmong } from './entries'

/** A "一单一议" order with the entries that the backend holds and, behind them, those made on this visit. */
export function useFilling(orderId: string) {
  const { openPage, leave, onShow } = usePage()
  const action = useAction()
  const record = useRecord(() => readReportOrder(orderId))
  const draft = useDraft('entries', { added: [] as ReportSupplierEntry[] })
  const kept = useKept('state', {
    /** Which new entry is in the editor. A reload can bring more saved entries, which shifts the list. */
    edited: -1,
    /** The saved entries at the last sending: they prove nothing about it. */
    knownIds: null as string[] | null,
  })

  const order = computed(() => record.data.value?.reportOrder ?? {})
  const saved = computed(() => record.data.value?.orderSuppliersList ?? [])
  const isComplete = computed(() => Boolean(record.data.value) && mayChange(order.value))
  const orderSuppliersList = computed(() => [...saved.value, ...(isComplete.value ? draft.added : [])])
  const isNew = (at: number) => at >= saved.value.length

  function takeFromEditor() {
    // After a reload in the editor, another order may be the next to open.
    if (!record.data.value || !sameCode(bbId.get(), orderId)) return
    const entry = batteryInfo.take()
    const at = (batteryIndex.take() ?? -1) < 0 ? -1 : kept.edited
    if (!entry?.supplierName) return
    const taken = { ...entry, bbSupplierDriverInfoJson: filledVehicles(driversOf(entry)) }
    if (draft.added[at]) draft.added[at] = taken
    else draft.added.push(taken)
  }

  onShow(takeFromEditor)
  watch(record.data, takeFromEditor)

  function openEditor(type: 'add' | 'update', entry?: object) {
    batteryInfo.clear()
    bbId.set(orderId)
    bbType.set(order.value.bbType ?? negotiatedOrder)
    const info = JSON.stringify({ ...editorInfo(order.value), ...entry })
    openPage('/recycle/pages/ReportOrder/addMoreReport', { type, info })
  }

  function open(index: number) {
    const entry = orderSuppliersList.value[index]
    kept.edited = index - saved.value.length
    if (isNew(index)) return openEditor('update', { index, ...entry, bbZyNo: undefined })
    const info = JSON.stringify({ bbId: entry.bbId || orderId, supplierId: entry.supplierId, supplierTblId: entry.id })
    openPage('/recycle/pages/ReportOrder/reportOrderMore', { info })
  }

  const savedIds = () => saved.value.map(entry => String(entry.id))

  /** Entries that have arrived stand among the saved ones now, and must not go out as new again. */
  async function allArrived() {
    const { knownIds } = kept
    if (!(await record.read()) || !knownIds || !draft.added.length) return false
    const arrived = saved.value.filter(entry => !knownIds.includes(String(entry.id)))
    draft.added = notAmong(draft.added, arrived)
    kept.knownIds = savedIds()
    return !draft.added.length
  }

  function submit() {
    if (!passes([[!orderSuppliersList.value.length, '请录入供应商']])) return
    const entries = () => [...saved.value.map(sentEntry), ...draft.added]
    const shown = orderSuppliersList.value.length
    void action.run({
      ...fillOrder(order.value, entries, allArrived),
      // A look-up may have found the order closed, or an entry saved that has been corrected or deleted here since.
      async before() {
        kept.knownIds = savedIds()
        const hasGrown = orderSuppliersList.value.length > shown
        return isComplete.value && passes([[hasGrown, '已有供应商提交成功，请核对后再提交']])
      },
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
