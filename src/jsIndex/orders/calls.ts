import type { Change } from '@/common/records/action'
import { patient, callOrderServer, requests, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dataOf, listIn, type Maybe } from '@/common/requests/reply'
import { pointsAccountId } from '../account/account'
import type {
  LogisticsInfo,
  PointsOrderChange,
  PointsOrderDetail,
  PointsOrderPlatform,
  PointsOrderRow,
} from './records'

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

export const readPointsOrder = async (orderId: string | number) =>
  dataOf(await callOrders<PointsOrderDetail>('queryIntegralDealerOrderByOrderId', { orderId }))

export const readLogistics = async (orderId: string) =>
  dataOf(await requests.recycling<LogisticsInfo>('/integralDealerOrderService/findLogisticsInfo', { orderId }, patient))

/** What is asked, what is sent, and the state by which it shows that it was done. */
const steps: Record<PointsOrderChange, { ask: string; optCode: string; after: number }> = {
  cancel: { ask: '确认取消兑换单？', optCode: 'cancleIntegralOrder', after: -10 },
  pay: { ask: '确认支付兑换单？', optCode: 'exchangeIntegralOrder', after: 20 },
  receive: { ask: '确认收货？', optCode: 'confirmIntegralOrder', after: 40 },
}

/** Cancels, pays or receives an order: the steps of the shared action, with its question. */
export function changePointsOrder(
  orderId: string | number,
  step: PointsOrderChange,
): Change & { ask: object; overlay: string } {
  const { ask, optCode, after } = steps[step]
  return {
    ask: { title: '温馨提示', text: ask },
    overlay: '提交中~',
    key: ['points order', step, orderId],
    send: () => callOrders(optCode, { orderId }),
    async isDone() {
      const state = (await readPointsOrder(orderId))?.orderdto?.orderStatus
      // A paid order may have been sent since.
      return step === 'pay' ? Number(state) >= after : sameCode(state, after)
    },
  }
}
