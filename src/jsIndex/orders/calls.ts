import type { Change } from '@/common/records/action'
import { changedRecord, type ChangedRecord } from '@/common/records/recordChange'
import { patient, callOrderServer, requests, type Fields } from '@/common/requests/backend'
import { anyDataOf, dataOf, listIn, type Maybe } from '@/common/requests/reply'
import { isKnown } from '@/common/values/figures'
import { pointsAccountId } from '../account/account'
import type { OrderTrace, PointsOrderDetail, PointsOrderPlatform, PointsOrderRow } from './records'

export const callOrders = <Data = unknown>(optCode: string, fields: Fields) =>
  callOrderServer<Data>('integral.dealerorder.service', optCode, fields)

export async function readPointsOrders(platform: PointsOrderPlatform, pageNo: number, pageSize: number) {
  const reply = await callOrders<{ dataKey?: Maybe<PointsOrderRow[]>; totalCountKey?: Maybe<number | string> }>(
    'queryIntegralOrderListPageForAppByParam',
    { pageNo, pageSize, dealerId: pointsAccountId(), orderStatus: '', platform },
  )
  const { dataKey, totalCountKey } = dataOf(reply) ?? {}
  return { rows: listIn(dataKey), total: totalCountKey }
}

const askPointsOrder = (orderId: string | number) =>
  callOrders<PointsOrderDetail>('queryIntegralDealerOrderByOrderId', { orderId })

/** The order counts under any code. */
export const readPointsOrder = async (orderId: string | number) => anyDataOf(await askPointsOrder(orderId))

/** The order behind a result, which tells nothing of one that was refused. */
export const readPlacedOrder = async (orderId: string) => dataOf(await askPointsOrder(orderId))

export const readOrderTrace = async (orderId: string) =>
  dataOf(await requests.recycling<OrderTrace>('/integralDealerOrderService/findLogisticsInfo', { orderId }, patient))

type OrderState = Pick<PointsOrderRow, 'orderId' | 'orderStatus'>

interface StoredState extends Pick<PointsOrderRow, 'orderStatus'> {
  /** Whether it knows where it goes. */
  isAddressed: boolean
}

/** An order that is changed in the state in which it is shown. */
export const orderInState = ({ orderId, orderStatus }: OrderState): ChangedRecord<StoredState> =>
  changedRecord({
    name: `points order ${orderId}`,
    entered: 'nothing',
    async read() {
      const { orderdto, delivery } = (await readPointsOrder(orderId)) ?? {}
      if (!isKnown(orderdto?.orderStatus)) return undefined
      return { orderStatus: orderdto?.orderStatus, isAddressed: Boolean(delivery?.receiverName) }
    },
    shown: { orderStatus },
    // Whoever has taken it out of that state may have done something else.
    isDone: () => false,
  })

/** Cancels, pays or receives an order. */
export const changePointsOrder = (order: OrderState, optCode: string): Change => ({
  record: orderInState(order),
  send: () => callOrders(optCode, { orderId: order.orderId }),
  maybeDone: '网络异常，请核对订单状态',
})
