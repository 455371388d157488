import { isOneOf } from '@/common/values/codes'
import { exact } from '@/common/values/numbers'
import type { RecyclerOrder, Yuan } from './records'

const RecyclerOrderStatus = { toReview: 1, toPay: 2, done: 3, cancelled: -1, refused: -2 } as const
type State = keyof typeof RecyclerOrderStatus

/** What the lists ask for: one state, or a group that has a code of its own. */
export const RecyclerOrderFilter = {
  ...RecyclerOrderStatus,
  allOfRecycler: 0,
  allOfDealer: 2123,
  refusedOrCancelled: 12,
} as const

/** The backend spells "cancle" this way. */
export type RecyclerOrderAction = 'cancle' | 'pass' | 'nopass'

/** Who looks at an order: the recycler that placed it, or the dealer in charge. */
export type Viewer = 'recycler' | 'dealer'

type InState = Pick<RecyclerOrder, 'brStatus'>

const texts: Record<State, string> = {
  toReview: '待审核',
  toPay: '待支付',
  done: '已完成',
  cancelled: '已取消',
  refused: '审核不通过',
}

export const isIn = ({ brStatus }: InState, ...states: State[]) =>
  isOneOf(brStatus, ...states.map(state => RecyclerOrderStatus[state]))

const stateOf = (order: InState) => (Object.keys(texts) as State[]).find(state => isIn(order, state))

export function stateText(order: InState) {
  const state = stateOf(order)
  return state ? texts[state] : ''
}

/** It came to nothing: its state is drawn in grey. */
export const isDropped = (order: InState) => isIn(order, 'cancelled', 'refused')

export const mayCancel = (order: InState, viewer: Viewer) => viewer === 'recycler' && isIn(order, 'toReview', 'toPay')
export const mayReview = (order: InState, viewer: Viewer) => viewer === 'dealer' && isIn(order, 'toReview')

/** Whether the factory, or the recycler, has a part to pay. None comes as nothing, 0 or "0.00". */
export const hasPart = (amount: Yuan) => !exact(amount).eq(0)

/** The lines that tell a viewer where an order stands. */
export function stateLines(order: Pick<RecyclerOrder, 'brStatus' | 'brReason'>, viewer: Viewer): string[] {
  const reason = order.brReason ?? ''
  const isDealer = viewer === 'dealer'
  switch (stateOf(order)) {
    case 'toReview':
      return [isDealer ? '订单已提交，等待您的审核!' : '订单提交后，待授权公司审核中']
    case 'toPay':
      return [isDealer ? '待工厂支付中' : '待工厂支付中，支付后会给您和终端商发送短信通知']
    case 'done':
      return ['订单已完成']
    case 'cancelled':
      return [`您已取消订单，取消原因：${reason}`]
    case 'refused':
      return isDealer
        ? ['您已审核，审核结果为审核不通过', `审核不通过原因：${reason}`]
        : [`抱歉审核未通过，原因：${reason}`]
    default:
      return []
  }
}
