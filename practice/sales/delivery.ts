import { listField } from '../oldBatteries/fields'
import { timeText, type World } from '../practice'
import { figuresOf, settle } from './afterSales'
import { orderOfCode, recordEvent, unknownCode } from './batteries'
import type { Dealer } from './dealers'
import { goodsOfCode } from './goods'
import { addOrder, states, type SalesOrder } from './orders'

/** The order whose store of unconfirmed scans holds a code. */
export const orderHolding = ({ salesOrders }: World, code: string) =>
  [...salesOrders.values()].find(order => order.savedScans.some(scan => scan.barcode === code))

export function freeCode(world: World, code: string) {
  const order = orderHolding(world, code)
  if (order) order.savedScans = order.savedScans.filter(scan => scan.barcode !== code)
}

/** The codes of a `barcodeList`; nothing when it is no list. */
export const codesIn = (text: string | undefined) =>
  listField<{ barcode: string }>(text)?.map(row => String(row.barcode ?? ''))

/** Why these batteries can't go out, on this order or on a new one. */
export function codesProblem(world: World, codes: string[], order?: SalesOrder) {
  for (const [at, code] of codes.entries()) {
    if (!goodsOfCode(code)) return unknownCode
    if (codes.indexOf(code) < at) return `条码${code}重复`
    const delivered = orderOfCode(world, code)
    if (delivered) return `条码${code}已经在${delivered.orderNo}订单中配送过了`
    const holder = orderHolding(world, code)
    if (holder && holder !== order) return `条码${code}已经保存在订单${holder.orderNo}中`
  }
}

/** Puts each battery on the first open line of its goods: all of them, or with a text to refuse with none. */
export function deliver(world: World, order: SalesOrder, codes: string[], time = timeText()) {
  const problem = codes.length ? codesProblem(world, codes, order) : '请先扫描电池条码'
  if (problem) return problem
  const places = order.lines.map(line => ({ line, free: figuresOf(world, line).free, codes: [] as string[] }))
  for (const code of codes) {
    const { sku, name } = goodsOfCode(code)!
    const place = places.find(each => each.line.sku === sku && each.codes.length < each.free)
    if (!place) return `${name}超过未配送数量`
    place.codes.push(code)
  }
  for (const place of places) place.line.codes.push(...place.codes)
  for (const code of codes)
    Object.assign(recordEvent(world, code, '订单已配送', time), { orderId: order.orderId, returnedBy: undefined })
  order.savedScans = []
  order.firstReceiveTime ??= time
  order.sendTime ??= time
  settle(world, order, time)
}

/** An order of batteries that have changed hands already: complete from the start. */
export function addDeliveredOrder(world: World, buyer: Dealer, codes: string[], more: Partial<SalesOrder>) {
  const problem = codes.length ? codesProblem(world, codes) : '提交商品为空'
  if (problem) return problem
  const batteries = codes.map(code => goodsOfCode(code)!)
  const lines = [...new Set(batteries)].map(({ sku, price }) => ({
    sku,
    price,
    count: batteries.filter(each => each.sku === sku).length,
  }))
  const order = addOrder(world, buyer, lines, { orderStatus: states.toShip, ...more })
  deliver(world, order, codes)
  return order
}
