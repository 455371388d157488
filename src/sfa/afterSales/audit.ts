import { computed, reactive, ref } from 'vue'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import type { BarAction } from '@/components/bars/ActionBar.vue'
import { cancelAfterSale, passAfterSale, rejectAfterSale, type AuditPlace } from './calls'
import { mayAudit, mayCancel, type AfterSaleOrder } from './records'

const cancelQuestion = { text: '是否取消申请', confirmText: '取消申请', cancelText: '返回' }

/** Passing, rejecting and cancelling, for the list and the detail. `reload` reads anew what they show. */
export function useAudit(place: AuditPlace, reload: () => Promise<unknown>) {
  const action = useAction(reload)
  const overlay = '提交中'

  const pass = (id: string) =>
    action.run({ ...passAfterSale(id, place), ask: '确认审核通过', overlay, done: '操作成功', then: reload })

  const cancel = (id: string) =>
    action.run({ ...cancelAfterSale(id), ask: cancelQuestion, overlay, done: '取消成功', then: reload })

  const rejectedId = ref<string>()
  const remark = ref('')
  function close() {
    rejectedId.value = undefined
    remark.value = ''
  }

  // Without an answer the pop-up stays, so that the reason need not be typed again.
  const reject = () =>
    rejectedId.value &&
    action.run({
      ...rejectAfterSale(rejectedId.value, place, remark.value),
      overlay,
      done: '提交成功',
      then() {
        close()
        return reload()
      },
      refused({ message }) {
        close()
        showToast(message)
      },
    })

  function actionsOf(order: AfterSaleOrder): BarAction[] {
    const id = order.sfaAfterSaleOrderId
    if (mayCancel(order)) return [{ text: '取消', look: 'grey', run: () => cancel(id) }]
    if (!mayAudit(order)) return []
    return [
      { text: '审核不通过', look: 'grey', run: () => (rejectedId.value = id) },
      { text: '审核通过', run: () => pass(id) },
    ]
  }

  return {
    actionsOf,
    running: action.running,
    /** Properties and listeners of the `ReasonSheet` that asks why. */
    rejectSheet: reactive({
      title: '审核不通过原因',
      placeholder: '不通过原因，非必填',
      maxlength: 200,
      show: computed(() => rejectedId.value !== undefined),
      remark,
      'onUpdate:show': close,
      'onUpdate:remark': (text: string) => (remark.value = text),
      onConfirm: reject,
    }),
  }
}
