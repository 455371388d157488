import { requests } from '@/common/requests/backend'
import { isOneOf } from '@/common/values/codes'
import { rowsOf } from '@/common/requests/reply'
import { ownDealerId } from '../cart/buyer'
import { actingIds } from '../orders/acting'
import type { OrderKind } from '../orders/records'
import type { RepOrder } from './order'

/** Whether the rep has taken an order for this customer that is to be delivered. */
export async function hasDeliveryOrder(dealerId: string) {
  const reply = await requests.doPostSfa<OrderKind[]>('order/orderListVLM', { managerId: ownDealerId(), dealerId })
  return rowsOf(reply).some(order => isOneOf(order.orderType, 'MOBILE', 'VISIT_DELI'))
}

export interface PlacedOrder {
  orderId?: string | number
  orderNo?: string
  submitTime?: string
}

/** Makes a new order, or replaces the one that `orderId` names. */
export const submitOrder = (order: RepOrder) =>
  requests.doPostSfa<PlacedOrder>('order/submitOrder', {
    orderId: order.orderId,
    dealerId: order.dealerId,
    addrId: order.deliverId,
    visitId: order.visitId,
    orderType: order.orderType,
    supperIds: order.suppliers.map(({ id }) => id).join(','),
    orderRemark: order.orderRemark,
    goodsArray: JSON.stringify(order.goods.map(({ goodsSku, num }) => ({ goodsSku, goodsCount: String(num) }))),
    ...actingIds(),
  })
