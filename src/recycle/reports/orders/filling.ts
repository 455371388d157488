import { computed, watch } from 'vue'
import { usePage } from '@/app/page'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { sameCode } from '@/common/values/codes'
import { useDraft, useKept } from '@/common/forms/draft'
import { useRecord } from '@/common/records/record'
import { filledVehicles } from '../form/vehicles'
import { madeEntry } from '../handOvers'
import { driversOf, type ReportSupplierEntry } from '../records'
import { fillOrder, idsOf, readReportOrder } from './calls'
import { notAmong } from './entries'
import { mayChange } from './rights'

/** A "一单一议" order with the entries that the backend holds and, behind them, those made on this visit. */
export function useFilling(orderId: string) {
  const { openPage, onShow } = usePage()
  const record = useRecord(() => readReportOrder(orderId))
  const action = useAction(record.reload)
  const draft = useDraft('entries', { added: [] as ReportSupplierEntry[] })
  const kept = useKept('state', {
    /** The new entry that is in the editor, as it was. */
    edited: '',
    /** The saved entries at the last sending: what has come since may be from here. */
    knownIds: undefined as string[] | undefined,
  })

  const order = computed(() => record.data.value?.reportOrder ?? {})
  const saved = computed(() => record.data.value?.orderSuppliersList ?? [])
  const isComplete = computed(() => Boolean(record.data.value) && mayChange(order.value))
  const entries = computed(() => [...saved.value, ...(isComplete.value ? draft.added : [])])
  const isNew = (entry: ReportSupplierEntry) => draft.added.includes(entry)

  function takeFromEditor() {
    const made = record.data.value && madeEntry.take()
    // After a reload in the editor, another order may be the next to open.
    if (!made?.entry.supplierName || !sameCode(made.orderId, orderId)) return
    const entry = { ...made.entry, bbSupplierDriverInfoJson: filledVehicles(driversOf(made.entry)) }
    const at = draft.added.findIndex(each => JSON.stringify(each) === kept.edited)
    if (at < 0) draft.added.push(entry)
    else draft.added[at] = entry
    kept.edited = ''
  }

  onShow(takeFromEditor)
  watch(record.data, () => {
    takeFromEditor()
    if (!kept.knownIds) return
    draft.added = notAmong(draft.added, saved.value, kept.knownIds)
    kept.knownIds = idsOf(saved.value)
  })

  function openEditor(type: 'add' | 'update', entry?: ReportSupplierEntry) {
    madeEntry.clear()
    kept.edited = entry ? JSON.stringify(entry) : ''
    const { bbFactoryId: factoryId, bbReportId: reportId, bbAddTime } = order.value
    const ids = { factoryId, reportId, bbAddTime: String(bbAddTime ?? '').slice(0, 10), bbId: orderId }
    const info = JSON.stringify({ ...entry, bbZyNo: undefined, ...ids })
    openPage('/recycle/pages/ReportOrder/addMoreReport', { type, info })
  }

  function open(entry: ReportSupplierEntry) {
    if (isNew(entry)) return openEditor('update', entry)
    const info = JSON.stringify({ bbId: entry.bbId || orderId, supplierId: entry.supplierId, supplierTblId: entry.id })
    openPage('/recycle/pages/ReportOrder/reportOrderMore', { info })
  }

  function submit() {
    if (!passes([[!entries.value.length, '请录入供应商']])) return
    kept.knownIds = idsOf(saved.value)
    return action.run({
      ...fillOrder(record.data.value!, [...draft.added]),
      overlay: '提交中',
      done: '提交成功',
      leaves: 300,
    })
  }

  return {
    record,
    order,
    entries,
    /** Whether entries can still be added and submitted. */
    isComplete,
    running: action.running,
    isNew,
    add: () => openEditor('add'),
    open,
    remove: (entry: ReportSupplierEntry) => void (draft.added = draft.added.filter(each => each !== entry)),
    submit,
  }
}
