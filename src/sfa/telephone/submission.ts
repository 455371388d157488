import { computed, ref } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { showRefusal, useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { accepted, payloadOf, type Reply } from '@/common/requests/reply'
import { lateSuccess, slowAnswerText, unlessSlow } from '../confirm/slowAnswer'
import { submitOrder, type PlacedOrder } from './calls'
import { checksOf, type RepOrder } from './order'

/** No look-up can tell this order from an equal one: without an answer, the rep decides whether to send it again. */
export function useSubmission(order: RepOrder) {
  const { page, later, leave, replacePage } = usePage()
  const action = useAction()
  const isPlaced = ref(false)
  const late = lateSuccess<Reply<PlacedOrder>>()

  /** A late answer and a second submission may both bring the news. */
  function placed({ orderNo, submitTime, orderId }: PlacedOrder = {}) {
    if (isPlaced.value) return
    isPlaced.value = page.finished = true
    showToast('提交成功', { mask: true })
    if (order.mode !== 'telephone') leave(2000)
    else later(2000, () => replacePage('/sfa/pages/telephoneOrder/orderSubmit', { orderNo, submitTime, orderId }))
  }

  function answeredLate(reply: Reply<PlacedOrder>) {
    if (accepted(reply)) {
      placed(payloadOf(reply))
      late.tell(reply)
    } else if (!isPlaced.value) showRefusal(reply)
  }

  async function submit() {
    if (!passes(checksOf(order))) return
    await action.run({
      send: () => Promise.race([unlessSlow(submitOrder(order), answeredLate), late.came]),
      maybeDone: slowAnswerText,
      overlay: '订单提交中~',
      leaves: true,
      then: placed,
    })
  }

  return { submit, isBusy: computed(() => action.running.value || isPlaced.value) }
}
