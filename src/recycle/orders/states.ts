import { isOneOf, isSet, sameCode } from '@/common/values/codes'
import { isEmpty } from '../amounts'
import type { Figure, OutOrderHeader } from './records'

export const outStatus = { open: 10, received: 15, complete: 30, refused: 5, void: -10 } as const

export const isIn = (order: Pick<OutOrderHeader, 'outStatus'>, ...states: (keyof typeof outStatus)[]) =>
  states.some(state => sameCode(order.outStatus, outStatus[state]))

export type OrderSide = 'buyer' | 'seller'
export type Viewer = OrderSide | 'manager'

const stateTexts: Record<string, Record<Viewer, string>> = {
  10: { buyer: '待入库', seller: '待接收', manager: '待入库' },
  15: { buyer: '待确认', seller: '待确认', manager: '待入库' },
  30: { buyer: '已完成', seller: '已完成', manager: '已完成' },
  5: { buyer: '已拒单', seller: '已拒单', manager: '已作废' },
  '-10': { buyer: '已作废', seller: '已作废', manager: '已作废' },
}

export const stateText = (state: Figure | undefined, viewer: Viewer) => stateTexts[String(state)]?.[viewer] ?? ''

const paymentTexts: Record<string, string> = { '-1': '取消', 1: '待付款', 2: '待开票' }

/** "/待付款": what follows the state, unless the payment has come just as far as the order. */
export function paymentSuffix(state: Figure | undefined, payment: Figure | undefined, place: 'list' | 'detail') {
  if (isEmpty(payment) || sameCode(state, `${payment}0`)) return ''
  const paid = place === 'list' ? '完成' : '已完成'
  return '/' + (sameCode(payment, 3) ? paid : (paymentTexts[String(payment)] ?? ''))
}

export const isTradeIn = (order: OutOrderHeader) => sameCode(order.outPurchaseType, 2)

/** A trade-in whose new batteries are still to be ordered. */
export const awaitsPurchase = (order: OutOrderHeader) =>
  isTradeIn(order) && !isSet(order.purchaseOrderId) && !isIn(order, 'void')

/** A seller can't take back what it has got new batteries for. */
export const isPurchaseDelivered = (order: OutOrderHeader) => isOneOf(order.purchaseOrderStatus, 30, 40)

/** A car owner who has not claimed the money yet: the code can be shown, and either side can void the order. */
export const awaitsCarOwner = (order: OutOrderHeader, payment: Figure | undefined) =>
  sameCode(payment, 1) && order.outRecycleType === 'CZ' && !isIn(order, 'void')

/** Centres and transfer points sell from a stock that is kept in the books. */
export const sellsFromStock = (sellerType?: string) => sellerType === 'SCZX' || sellerType === 'JZZYD'
