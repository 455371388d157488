import { callSales, type Fields } from '@/common/requests/backend'
import { dataOf, listIn, type SalesBodyReply } from '@/common/requests/reply'
import { sameCode } from '@/common/values/codes'
import { salesText } from '@/sfa/customers/texts'
import type { RepairOrder, RepairOrderLine } from './records'

/** What was measured and photographed. The backend may write a single figure or photo as a number. */
const texts = [
  'goodsVoltage',
  'goodsConductance',
  'goodsVoltage2',
  'goodsConductance2',
  'goodAttachment1',
  'goodAttachment2',
  'goodAttachment3',
  'goodAttachment4',
  'goodAttachment5',
] as const satisfies (keyof RepairOrderLine)[]

const withTexts = (line: RepairOrderLine): RepairOrderLine => ({
  ...line,
  ...Object.fromEntries(texts.map(name => [name, salesText(line[name])])),
})

/** The whole order; nothing when there is none of that number. */
export async function readRepairOrder(orderNo: string): Promise<RepairOrder | undefined> {
  const order = dataOf(await callSales<RepairOrder>('repairOrder/getOrderInfo', { orderNo }, 'GET'))
  return order?.orderNo ? { ...order, goodsList: listIn(order.goodsList).map(withTexts) } : undefined
}

/** What only the backend knows of a battery does not go back to it. */
const lookedUp = ['ckCustomer', 'ckTime', 'scZBK']
export const linesField = (lines: RepairOrderLine[]) =>
  JSON.stringify(lines, (name, value) => (lookedUp.includes(name) ? undefined : value))

/**
 * Changes an order.
 *
 * @param isDone tells a success by its text or code, of which these services use more than one
 */
export async function callRepairs(
  path: string,
  fields: Fields,
  isDone = (_text: string, code: unknown) => !sameCode(code, -1),
) {
  const reply = await callSales(path, fields)
  const { nested } = reply
  const code = isDone(nested.msg ?? '', nested.code) ? 0 : -1
  return { ...reply, nested: { ...nested, code } } satisfies SalesBodyReply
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
