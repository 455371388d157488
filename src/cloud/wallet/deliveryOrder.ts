import { listIn } from '@/common/requests/reply'
import { piecesOf } from '@/cloud/deliveries/orderText'
import type { DeliveryOrderDetail } from './records'

const payWays: Record<string, string> = { 1: '货到付款', 2: '在线支付', 3: '汇款' }
/** The order cloud's own orders count the first two the other way round. */
const ownPayWays: Record<string, string> = { ...payWays, 1: '在线支付', 2: '货到付款' }

export const isOwnOrder = ({ orderInfo }: DeliveryOrderDetail) => orderInfo?.orderPlatform === 'orderCloud'

export const payWayText = (order: DeliveryOrderDetail) =>
  (isOwnOrder(order) ? ownPayWays : payWays)[order.orderInfo?.payType ?? ''] ?? ''

/** Without what was taken back after the sale. */
export const goodsCountOf = ({ orderGoodsList }: DeliveryOrderDetail) =>
  listIn(orderGoodsList).reduce((count, goods) => count + Math.trunc(piecesOf(goods)), 0)
