import { computed, ref } from 'vue'
import { usePage } from '@/app/page'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { useDraft, useKept } from '@/common/forms/draft'
import { useRecord } from '@/common/records/record'
import { photoIds } from '../parts/records'
import { readMatchingOrder, submitMatchingOrder } from './calls'
import {
  openedOrder,
  orderTypes,
  savedParts,
  type EnteredParts,
  type EntryBasis,
  type OpenedOrder,
  type OrderForm,
  type OrderReply,
} from './records'
import {
  codeOnBothSides,
  isEditable,
  isPrefilled,
  isReturned,
  partsOut,
  partsShown,
  reasonsOf,
  submissionOf,
  versionOf,
} from './rules'

export const orderList = '/afterSale/pages/afterSaleList/index'

/** The order's own page of both types: the order, what was entered on it, and its submission. For `OrderFrame`. */
export function useMatchingOrder(typeNo = orderTypes.smallCycle) {
  const { query, onShow, leaveTo } = usePage<{ orderId: string }>()
  const orderId = query.orderId ?? ''
  const entered = useDraft<EnteredParts>('order', {})
  onShow(() => void Object.assign(entered, savedParts.take()))
  const basis = useKept<EntryBasis>('basis', {})

  const record = useRecord(async () => {
    const found = await readMatchingOrder(orderId)
    if (found) basis.seen ??= versionOf(found.qualityOrderMap)
    // Only the list's rows are sure to carry the id and the type.
    return found && { ...found, qualityOrderMap: { ...found.qualityOrderMap, orderId, typeNo } }
  })
  /** Stands within the record's view only, where the order has come. */
  const reply = computed(() => record.data.value as OrderReply)
  const order = computed(() => reply.value.qualityOrderMap)
  /** The order is shown as it is stored, without the entries that lie over it. */
  const showsStored = ref(false)
  const canEdit = computed(() => isEditable(order.value) && !showsStored.value)
  const parts = computed(() => partsShown(reply.value, showsStored.value ? {} : entered))

  const form = computed<OrderForm>(() => {
    const { realTime, fileId, remark } = order.value
    const isTaken = !canEdit.value || isPrefilled(order.value)
    const stored: OrderForm = {
      realTime: (isTaken && realTime) || '',
      photos: isTaken ? photoIds(fileId) : [],
      remark: remark ?? '',
    }
    if (isPrefilled(order.value)) stored.hasOld = parts.value.old.length > 0
    return canEdit.value ? { ...stored, ...entered.form } : stored
  })

  const action = useAction()

  /** @param submitStatus 1 submits, 2 saves a draft */
  function submit(submitStatus: 1 | 2) {
    const { photos, realTime } = form.value
    const isReady = passes([
      [codeOnBothSides(partsOut(reply.value, entered, form.value)), '新件和旧件编码，在同一个订单不可重复'],
      [submitStatus === 1 && !photos.length, '请上传收条总表'],
    ])
    if (!isReady) return
    return action.run({
      ...submitMatchingOrder(submissionOf(reply.value, entered, form.value, submitStatus), basis, realTime),
      overlay: '提交中',
      // The entries stay, and go out with the next tap at the earliest.
      async changed() {
        const latest = await record.reload()
        if (latest) Object.assign(basis, { seen: versionOf(latest.qualityOrderMap), isChanged: true })
      },
      done: submitStatus === 1 ? '提交成功' : '保存成功',
      leaves: true,
      then: () => leaveTo(orderList, 2000),
    })
  }

  return {
    record,
    reply,
    order,
    canEdit,
    /** The entries lie over an order that somebody else has changed since. */
    isChanged: computed(() => Boolean(basis.isChanged) && isEditable(order.value)),
    showsStored,
    /** Of a returned order. */
    reasons: computed(() => (isReturned(order.value) ? reasonsOf(order.value) : '')),
    /** The batteries on the screen. */
    parts,
    form,
    change: (changed: Partial<OrderForm>) => void (entered.form = { ...entered.form, ...changed }),
    /** Right before an entry page opens: it takes entries, or shows the batteries that were tapped. */
    handOver: (shown?: OpenedOrder['shown']) => openedOrder.set({ order: reply.value, entered: { ...entered }, shown }),
    submit,
    running: action.running,
  }
}

export type ShownOrder = ReturnType<typeof useMatchingOrder>
