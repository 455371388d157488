import { callSales, type Fields } from '@/common/requests/backend'
import { dataOf, listIn, type SalesBodyReply } from '@/common/requests/reply'
import type { RepairOrder } from './records'

/** The whole order; nothing when there is none of that number. */
export async function readRepairOrder(orderNo: string): Promise<RepairOrder | undefined> {
  const order = dataOf(await callSales<RepairOrder>('repairOrder/getOrderInfo', { orderNo }, 'GET'))
  return order?.orderNo ? order : undefined
}

/** Changes whose success is told by the text alone. */
export async function callRepairs(path: string, fields: Fields, isDone: (text: string) => boolean) {
  const reply = await callSales(path, fields)
  const { nested } = reply
  return isDone(nested.msg ?? '') ? reply : ({ ...reply, nested: { ...nested, code: -1 } } satisfies SalesBodyReply)
}

/** One page of orders and the number of all. */
export async function readRepairOrders(path: 'getOrderList' | 'fwGcsGetUnAuditOrderList', fields: Fields) {
  const body = dataOf(
    await callSales<{ list?: RepairOrder[] | '' | null; total?: number | string }>(
      `repairOrder/${path}`,
      fields,
      'GET',
    ),
  )
  return { rows: listIn(body?.list), total: body?.total }
}
