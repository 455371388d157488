import { orderList } from '../confirm/result'
import type { Change } from '@/common/records/action'
import { Changed, setsOnly } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { unlessRefused } from '@/common/requests/quietly'
import { isOneOf } from '@/common/values/codes'
import { rowsOf } from '@/common/requests/reply'
import { ownDealerId } from '../cart/buyer'
import { actingIds } from '../orders/acting'
import { readOrder } from '../orders/calls'
import { newOrder, type ListedOrder } from '../orders/newOrders'
import { isIn, type OrderKind, type PlacedOrder } from '../orders/records'
import { piecesIn } from './goodsLines'
import type { RepOrder } from './order'

/** The orders that the rep has taken for a customer. */
async function readTaken(dealerId: string) {
  const fields = { managerId: needed(ownDealerId()), dealerId }
  return rowsOf(await requests.sfa<(ListedOrder & OrderKind)[]>('order/orderListVLM', fields))
}

/** Whether one of them is to be delivered. */
export const hasDeliveryOrder = async (dealerId: string) =>
  (await readTaken(dealerId)).some(order => isOneOf(order.orderType, 'MOBILE', 'VISIT_DELI'))

/** An order can be edited until a supplier has taken it. */
async function checkIsOpen(orderId: string) {
  const order = (await unlessRefused(readOrder(orderId)))?.order
  if (order && !isIn(order, 'toConfirm', 'toTake')) throw new Changed()
}

/** Makes a new order, or replaces the one that `orderId` names. `found` gives a new one whose answer was lost. */
export function submitOrder(order: RepOrder): { change: Change<PlacedOrder>; found?(): PlacedOrder | undefined } {
  const { orderId, dealerId, visitId, orderType } = order
  const goodsArray = JSON.stringify(order.goods.map(({ goodsSku, num }) => ({ goodsSku, goodsCount: String(num) })))
  const send = () =>
    requests.sfa<PlacedOrder>('order/submitOrder', {
      orderId,
      dealerId,
      addrId: order.deliverId,
      visitId,
      orderType,
      supperIds: order.suppliers.map(({ id }) => id).join(','),
      orderRemark: order.orderRemark,
      goodsArray,
      ...actingIds(),
    })
  if (orderId)
    return { change: { record: setsOnly(`order ${orderId}`, 'forms'), before: () => checkIsOpen(orderId), send } }

  const { record, found } = newOrder({
    name: `new order for ${dealerId}`,
    listedOn: orderList,
    readList: () => readTaken(dealerId),
    pieces: piecesIn(order.goods),
  })
  return { change: { record, send }, found: () => found().at(0) }
}
