import { usePage } from '@/app/page'
import { useAction } from '@/common/records/action'
import type { BarAction } from '@/components/bars/ActionBar.vue'
import { changePointsOrder } from './calls'
import type { PointsOrderStep } from './records'

/** The buttons of points orders, in a list or on an order's own page. `changed` runs after each change. */
export function useOrderSteps(changed: () => unknown) {
  const { openPage } = usePage()
  const { run, running } = useAction()

  function actionsOf(orderId: string | number, steps: PointsOrderStep[]): BarAction[] {
    const change = (step: 'cancel' | 'pay' | 'receive') => () =>
      run({ ...changePointsOrder(orderId, step), then: changed })
    const actions: Record<PointsOrderStep, BarAction> = {
      cancel: { text: '取消订单', look: 'grey', run: change('cancel') },
      pay: { text: '确认支付', run: change('pay') },
      submit: { text: '提交订单', run: () => openPage('/jsIndex/pages/integral/confirm', { orderId }) },
      trace: { text: '查看物流', look: 'plain', run: () => openPage('/jsIndex/pages/logistics', { orderId }) },
      receive: { text: '确认收货', run: change('receive') },
    }
    return steps.map(step => actions[step])
  }

  return { running, actionsOf }
}
