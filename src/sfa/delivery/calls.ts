import type { Change } from '@/common/records/action'
import { changedRecord, setsOnly } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { accepted, codeOf, messageOf, payloadOf, Refusal, rowsOf, type Maybe } from '@/common/requests/reply'
import { hasBarcode } from '@/common/trade/batteryCode'
import { actingIds } from '../orders/acting'
import { readOrder } from '../orders/calls'
import { isIn, orderedCount, type OrderDetail, type SfaOrderLine, type SfaOrderRecord } from '../orders/records'
import {
  freeCountOf,
  restorable,
  sentCodes,
  withEdits,
  type Battery,
  type HeldBy,
  type PendingRow,
  type ScanEdits,
} from './rules'

/** The scans that the backend keeps for an order between two visits. */
export const readSavedRows = async (orderId: string) =>
  rowsOf(await requests.sfa<PendingRow[]>('order/orderBarcodeTempInfo', { orderId }))

interface BarcodeReply {
  barcode?: string
  goodsSku?: string
  goodsInfo?: Maybe<{ goodsName?: string; goodsModel?: string }>
  message?: string
  /** The order that has the code already. */
  orderNo?: string
}

export type CheckedCode =
  | { kind: 'unknown' }
  | { kind: 'refused'; text: string }
  | { kind: 'battery'; battery: Battery; heldBy: HeldBy; orderNo: string }

/** What the backend knows of a scanned code. */
export async function checkBarcode(order: SfaOrderRecord, scanned: string): Promise<CheckedCode> {
  const fields = { barcode: scanned, actId: order.actId, orderId: order.orderId }
  const reply = await requests.sfa<BarcodeReply>('actOrder/queryGoodsBarcode', fields)
  const refused = (text: string): CheckedCode => ({ kind: 'refused', text })
  if (sameCode(codeOf(reply), 500)) return messageOf(reply) ? refused(messageOf(reply)) : { kind: 'unknown' }

  // This service tells of a battery under other codes too.
  const data = payloadOf(reply)
  if (!data && !accepted(reply)) throw new Refusal(reply)
  if (!data?.goodsInfo) return refused('订单中不存在此型号的电池，请确认后重试！')
  const [barcode, orderNo] = [String(data.barcode || scanned), String(data.orderNo ?? '')]
  if (data.message === '条码已存在') return refused(`${barcode}条码已经在${orderNo}订单中已配送过了!`)
  const isHeld = data.message === '该条码已经保存在其他订单中'
  if (data.message && !isHeld) return refused(messageOf(reply) || data.message)

  const { goodsName, goodsModel } = data.goodsInfo
  const holder = sameCode(orderNo, order.orderNo) ? 'thisOrder' : 'otherOrder'
  const battery = { barcode, goodsSku: data.goodsSku ?? '', goodsName, goodsModel }
  return { kind: 'battery', battery, heldBy: isHeld ? holder : 'nobody', orderNo }
}

/** Frees a code from whichever order holds it. */
export const releaseBarcode = (barcode: string): Change => ({
  record: setsOnly(`holder of battery ${barcode}`, 'nothing'),
  send: () => requests.sfa('actOrder/deleteBarcodeTemp', { barcode }),
})

const listText = (rows: PendingRow[], more = {}) =>
  JSON.stringify(rows.map(({ orderGoodsId, barcode, goodsSku }) => ({ orderGoodsId, barcode, goodsSku, ...more })))

/**
 * Keeps scans for the next visit. The list replaces the stored one, which a colleague may have changed since this phone
 * read it.
 */
export const saveScans = (orderId: string, lines: SfaOrderLine[], edits: ScanEdits): Change => ({
  record: setsOnly(`scans for order ${orderId}`, edits),
  async send() {
    const stored = restorable(lines, await readSavedRows(orderId))
    const barcodeList = listText(withEdits(stored, edits), { goodsName: '' })
    return requests.sfa('actOrder/saveBarcode', { orderId, barcodeList })
  },
})

interface DeliveryFigures {
  orderNo?: string
  goodsCount?: number | string
  sendCount?: number | string
}

const stateOf = ({ order, orderGoods }: OrderDetail) => ({
  orderStatus: order.orderStatus,
  free: freeCountOf(orderGoods),
  sent: sentCodes(orderGoods),
})

/**
 * `result` gives what the result page shows: the reply's data, or after a lost answer the order as it was read.
 *
 * @param shown the order as the user sees it
 */
export function deliverRows(shown: OrderDetail, rows: PendingRow[]) {
  const { orderId } = shown.order
  const { orderStatus, free } = stateOf(shown)
  let found: DeliveryFigures = {}
  const change: Change<DeliveryFigures> = {
    record: changedRecord({
      name: `delivery of order ${orderId}`,
      entered: { codes: rows.map(({ barcode }) => barcode) },
      async read() {
        const detail = await readOrder(orderId)
        if (!detail) return undefined
        const { orderNo, sendCount } = detail.order
        found = { orderNo, goodsCount: orderedCount(detail.orderGoods), sendCount }
        return stateOf(detail)
      },
      // An order that was taken a moment ago may have been read before it showed that.
      shown: { orderStatus: isIn(shown.order, 'toTake') ? undefined : orderStatus, free },
      // A battery that goes out a second time stood among the codes before: the open quantity must have fallen too.
      isDone: (now, before) =>
        rows.every(row => hasBarcode(now.sent, row.barcode)) && now.free <= before.free - rows.length,
    }),
    send: () =>
      requests.sfa<DeliveryFigures>('actOrder/sendOrder', {
        orderId,
        barcodeList: listText(rows),
        ...actingIds(),
      }),
  }
  return { change, result: (data?: DeliveryFigures) => data ?? found }
}
