import type { Change } from '@/common/records/action'
import { requests, type Fields } from '@/common/requests/backend'
import { defineHandOver } from '@/common/navigation/handOver'
import { exact, sum, type Amount } from '@/common/values/numbers'
import { dataOf, listIn, rowsOf } from '@/common/requests/reply'
import { recyclingUserId } from '../account'
import type { StockRow } from './lines'
import type { AsSent, OutOrderDetail, OutOrderReceipt, ReceiptResult } from './records'
import { isIn, type outStatus } from './states'

/** One operation on out-orders. */
export const callOrders = <Data = unknown>(operation: string, fields: Fields) =>
  requests.doPostRecycle<Data>(`outOrderAppController/${operation}`, fields)

/** A reply without its header is no order. */
export function detailOf(sent: AsSent<OutOrderDetail> | undefined): OutOrderDetail | undefined {
  if (!sent?.order) return undefined
  return {
    order: sent.order,
    goodsList: listIn(sent.goodsList),
    receivingOrder: sent.receivingOrder || {},
    warrantyList: listIn(sent.warrantyList),
    recordInvoice: sent.recordInvoice || {},
  }
}

/** @param scan the reader is the buyer, or has scanned the order's code */
export const readOrder = async (outId: string, scan = false) =>
  detailOf(dataOf(await callOrders<AsSent<OutOrderDetail>>('queryOutOrderInfo', { outId, scan: scan ? 1 : '' })))

/** What a seller has in stock, by type. */
export const readUsableStock = async (recordId: string) =>
  rowsOf(await requests.doPostRecycle<StockRow[]>('goodsAppController/queryGoodsList', { recordId }))

/** A step that takes an order to one state. The same step is the same change, whichever page sends it. */
function step(outId: string, state: keyof typeof outStatus, operation: string, fields: Fields = {}): Change {
  return {
    key: ['out-order', outId, state],
    send: () => callOrders(operation, { outId, ...fields }),
    async isDone() {
      const detail = await readOrder(outId)
      return Boolean(detail && isIn(detail.order, state))
    },
  }
}

/** The seller agrees with what the buyer received. */
export const confirmOrder = (outId: string) => step(outId, 'complete', 'confirmOutOrderInfo')

/** Refusing and voiding have a second endpoint, which a transfer point's pages and the seller's list use. */
export type Via = 'ordinary' | 'transferPoint'

export const refuseOrder = (outId: string, via: Via) =>
  via === 'transferPoint'
    ? step(outId, 'refused', 'delectOutOrderJZZYD', { userId: recyclingUserId(), type: '1' })
    : step(outId, 'refused', 'cancleOutOrderStatus', { type: '3' })

export function voidOrder(outId: string, via: Via | 'manager') {
  if (via === 'manager') return step(outId, 'void', 'managerCancleOutOrder', { managerId: recyclingUserId() })
  return via === 'transferPoint'
    ? step(outId, 'void', 'delectOutOrderJZZYD', { userId: recyclingUserId(), type: '-1' })
    : step(outId, 'void', 'cancleOutOrderStatus', { type: '-1' })
}

/** What the receipt's result page shows. */
export const sucessInfo = defineHandOver<ReceiptResult>('sucessInfo', { kept: true })

/** Whether an order holds the repayment and the factory's part that a receipt sent, if it sent any. */
export function isPaidAs(
  { order, receivingOrder }: OutOrderDetail,
  { edInfo, hkAmount }: Pick<OutOrderReceipt, 'edInfo' | 'hkAmount'>,
) {
  const [factory] = JSON.parse(edInfo ?? '[]') as { edPrice: Amount }[]
  return (
    (!hkAmount || exact(order.hkAmount).eq(exact(hkAmount))) &&
    (!factory || exact(receivingOrder.amount).eq(exact(factory.edPrice)))
  )
}

/**
 * The buyer's receipt. `result` gives what the result page shows: the reply's data, or after a lost answer the order
 * as it was read. `wasClosed` tells that such a read found the order no longer open.
 *
 * @param checkIn the photos and the place, which are no part of what makes it this receipt
 * @param linesAmount what the lines come to, where another amount is settled
 */
export function receiveOrder(
  receipt: OutOrderReceipt,
  checkIn: Fields = {},
  linesAmount: Amount = receipt.goodsPayPrice,
) {
  const { outId } = receipt
  let found: ReceiptResult = { orderId: outId }
  let closed = false
  const change: Change<ReceiptResult> = {
    key: ['receipt', receipt],
    send: () => callOrders('confirmReceiverOutOrder', { ...receipt, ...checkIn }),
    async isDone() {
      const detail = await readOrder(outId, true)
      closed = Boolean(detail && !isIn(detail.order, 'open'))
      if (!detail || !isIn(detail.order, 'received', 'complete')) return false
      const { order, goodsList } = detail
      const weight = sum(...goodsList.map(line => line.og_goods_weight))
      found = { orderId: outId, outNo: order.outNo, outInTime: order.outAddTime, count_zl: weight.toNumber() }
      // A colleague may have received it with other weights, or paid in another way.
      return sum(...goodsList.map(line => line.og_goods_price)).eq(exact(linesAmount)) && isPaidAs(detail, receipt)
    },
  }
  return { change, result: (data?: ReceiptResult) => data ?? found, wasClosed: () => closed }
}
