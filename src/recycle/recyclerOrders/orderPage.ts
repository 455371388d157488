import { ref, watch } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useDraft } from '@/common/forms/draft'
import { useRecord } from '@/common/records/record'
import { cancelOrder, passOrder, readCredit, readOrder, refuseOrder, type ShownOrder } from './calls'
import type { RecyclerOrderAction } from './states'
import { useOrderStep } from './steps'

const pages = '/recycle/pages/tabBar/recycleOrder'

/** An order on its own page, with the steps that the pop-ups confirm. */
export function useOrderPage(orderId: string) {
  const { leaveTo, restartAt } = usePage()
  const record = useRecord(() => readOrder(orderId))
  const credit = useRecord(() => readCredit('dealer'))

  /** The step that was chosen last, and which of the two pop-ups is open for it. */
  const operation = ref<RecyclerOrderAction>('cancle')
  const asksReason = ref(false)
  const asksCode = ref(false)
  const typed = useDraft('reason', { reason: '' })
  const verifyCode = ref('')
  watch(
    () => typed.reason,
    reason => reason.length > 50 && showToast('最多输入50个字符'),
  )

  function begin(step: RecyclerOrderAction) {
    operation.value = step
    asksCode.value = step === 'pass'
    asksReason.value = step !== 'pass'
  }

  const step = useOrderStep({
    reload: record.reload,
    changed: () => void (asksReason.value = asksCode.value = false),
    leaves: true,
  })

  function confirm(order: ShownOrder) {
    const { reason } = typed
    if (operation.value === 'cancle')
      return step.take(cancelOrder(order, reason), '订单取消成功', () => leaveTo(`${pages}/recycleOrder`))
    const change = operation.value === 'pass' ? passOrder(order, reason, verifyCode.value) : refuseOrder(order, reason)
    // The dealer's home begins anew, on the orders that wait for a review.
    return step.take(change, '操作成功', () => restartAt(`${pages}/recycleOrderJxs`, { fromAudit: 'true' }))
  }

  return { record, credit, operation, asksReason, asksCode, typed, verifyCode, busy: step.running, begin, confirm }
}
