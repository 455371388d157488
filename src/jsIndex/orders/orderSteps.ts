import { usePage } from '@/app/page'
import type { PagePath } from '@/app/registry'
import type { DialogOptions } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { sameCode } from '@/common/values/codes'
import { serverTime } from '@/common/values/dates'
import type { BarAction } from '@/components/bars/ActionBar.vue'
import { changePointsOrder } from './calls'
import { orderStates, type PointsOrderRow } from './records'

interface OrderPage extends Pick<BarAction, 'text' | 'look'> {
  page: PagePath
}

interface OrderChange extends Pick<BarAction, 'text' | 'look'> {
  /** The only state that allows it. */
  state: number
  ask: DialogOptions
  optCode: string
  /** Said after a success. */
  done: string
}

const changes: OrderChange[] = [
  {
    state: orderStates.unpaid,
    text: '取消订单',
    look: 'grey',
    ask: { text: '确认取消兑换单？', cancelText: '返回' },
    optCode: 'cancleIntegralOrder',
    done: '兑换单已取消',
  },
  {
    state: orderStates.unpaid,
    text: '确认支付',
    ask: { text: '确认支付兑换单？' },
    optCode: 'exchangeIntegralOrder',
    done: '支付成功',
  },
  {
    state: orderStates.sent,
    text: '确认收货',
    ask: { text: '确认收货？' },
    optCode: 'confirmIntegralOrder',
    done: '收货成功',
  },
]
const submit: OrderPage = { text: '提交订单', page: '/jsIndex/pages/integral/confirm' }
const trace: OrderPage = { text: '查看物流', look: 'plain', page: '/jsIndex/pages/logistics' }

type OrderStep = OrderPage | OrderChange
type OrderState = Pick<PointsOrderRow, 'orderId' | 'orderStatus'>

const month = 30 * 86_400_000
const wasSentLately = (sendTime: string | undefined) => serverTime(sendTime) + month > Date.now()

/** What its own page offers for an order. */
export const changesOf = ({ orderStatus }: OrderState): OrderStep[] =>
  changes.filter(({ state }) => sameCode(state, orderStatus))

/** What can be done with an order of a list, in the order of its buttons. */
export function stepsOf(order: PointsOrderRow): OrderStep[] {
  const { orderStatus, integralDealerOrderDistribution: sent } = order
  if (sameCode(orderStatus, orderStates.unsubmitted)) return [submit]
  const hasParcel = !sameCode(orderStatus, orderStates.unpaid) && wasSentLately(sent?.sendTime)
  return [...(hasParcel ? [trace] : []), ...changesOf(order)]
}

/** The buttons of points orders, in a list or on an order's own page, which `reload` reads anew. */
export function useOrderSteps(reload: () => unknown) {
  const { openPage } = usePage()
  const { run, running } = useAction()

  async function change(order: OrderState, { ask, optCode, done }: OrderChange) {
    let isSent = false
    const isMade = await run({
      ...changePointsOrder(order, optCode),
      ask: { title: '温馨提示', ...ask },
      overlay: '提交中~',
      before: async () => void (isSent = true),
      changed: reload,
      done,
      then: () => reload(),
    })
    // Refused, or without an answer: the order's present state tells what has become of it.
    if (isSent && !isMade) void reload()
  }

  const actionsOf = (order: OrderState, steps: OrderStep[]) =>
    steps.map((step): BarAction => {
      const { text, look } = step
      const { orderId } = order
      return { text, look, run: () => ('page' in step ? openPage(step.page, { orderId }) : change(order, step)) }
    })

  return { running, actionsOf }
}
