/*
 * Handles after-sales orders, by which a buyer or supplier gives back delivered batteries or gives
 * up ones still to be delivered. Nothing is written to the order lines here: `figuresOf` works out
 * from the stored claims what is held and what is left. An application is checked against that
 * remainder and stored as open; passing it checks again, marks the batteries as returned and lets
 * `settle` end the order if nothing remains to deliver.
 */
import { listField } from '../oldBatteries/fields'
import { timeText, type World } from '../practice'
import { isCount, partsOf, total, type Fields } from './answer'
import { recordEvent } from './batteries'
import { dealerOf, partyIdOf } from './dealers'
import { goodsOf } from './goods'
import { isIn, moveOrder, notYours, sentCount, type OrderLine, type SalesOrder } from './orders'

/**
 * `figuresOf` counts open and passed claims, so a rejected or cancelled one frees its batteries
 * through the change of status alone.
 */
export const afterSaleStates = { open: 0, passed: 1, rejected: -1, cancelled: -2 }

/** Of an order line: `count` batteries, of which the delivered ones are named by their codes. */
interface Claim {
  orderGoodsId: string
  count: number
  codes: string[]
}

export interface AfterSale {
  id: string
  no: string
  orderId: string
  status: number
  applicantId: string
  remark: string
  claims: Claim[]
  addTime: string
  auditTime?: string
  cancelTime?: string
  refuseReason?: string
}

declare module '../practice' {
  interface World {
    afterSales: Map<string, AfterSale>
  }
}

/** Each of `taken` strikes out one of `codes`. */
function without(codes: string[], taken: string[]) {
  // Works on a copy, so the callers' lists stay as they are. A code listed twice needs two
  // strikes: `['a', 'a']` without `['a']` leaves `['a']`.
  const left = [...codes]
  for (const code of taken) if (left.includes(code)) left.splice(left.indexOf(code), 1)
  return left
}

/** What after-sales orders hold of an order line, and what is left of it. */
export function figuresOf({ afterSales }: World, line: OrderLine) {
  const [open, passed] = [afterSaleStates.open, afterSaleStates.passed].map(status => {
    const claims = [...afterSales.values()]
      .flatMap(each => (each.status === status ? each.claims : []))
      .filter(claim => claim.orderGoodsId === line.orderGoodsId)
    const [count, codes] = [total(claims, claim => claim.count), claims.flatMap(claim => claim.codes)]
    return { count, codes, undelivered: count - codes.length }
  })
  // With 10 ordered, 4 delivered and a passed claim for 3 that names 1 code, 2 undelivered ones
  // are given up: `free` is 10 − 4 − 2 = 4 and `kept` has 3 codes. Open claims do not lower either
  // figure.
  return {
    open,
    passed,
    /** Still to deliver. */
    free: line.count - line.codes.length - passed.undelivered,
    /** Delivered and not taken back. */
    kept: without(line.codes, passed.codes),
  }
}

/** What a new application may name. */
function claimable(world: World, line: OrderLine) {
  const { open, free, kept } = figuresOf(world, line)
  // Takes off what open claims hold already. Deliveries may go on while a claim is open, so `free`
  // can fall below it; the result then stays at 0.
  return { undelivered: Math.max(0, free - open.undelivered), codes: without(kept, open.codes) }
}

export const allowsAfterSale = (order: SalesOrder) => isIn(order, 'toShip', 'toReceive', 'complete')
export const noAfterSale = '当前订单状态不能申请售后'

export const hasClaimable = (world: World, { lines }: SalesOrder) =>
  lines.map(line => claimable(world, line)).some(({ undelivered, codes }) => undelivered || codes.length)

/** An order with nothing left to deliver is complete, or closed when nothing was ever delivered. */
export function settle(world: World, order: SalesOrder, time = timeText()) {
  // Given up entirely before any delivery, an order is closed; with something sent, it is
  // complete.
  if (isIn(order, 'toShip', 'toReceive') && order.lines.every(line => figuresOf(world, line).free <= 0))
    moveOrder(order, sentCount(order) ? 'complete' : 'closed', time)
}

export function addAfterSale({ afterSales }: World, record: Omit<AfterSale, 'id' | 'no' | 'status'>) {
  // Counted from the size of the map, so ended after-sales orders must stay in it: after a
  // removal, a new id could overwrite a standing record.
  const id = String(940001 + afterSales.size)
  const afterSale: AfterSale = { id, no: `SH20260000${id}`, status: afterSaleStates.open, ...record }
  afterSales.set(id, afterSale)
  return afterSale
}

/** The new after-sales order, or a text to refuse with. */
export function applyForAfterSale(world: World, order: SalesOrder, fields: Fields) {
  const applicantId = partyIdOf(world, fields.dealerId)
  if (!applicantId || ![order.buyerId, order.supplierId].includes(applicantId)) return notYours
  if (!allowsAfterSale(order)) return noAfterSale
  const counts = listField<{ orderGoodsId: unknown; goodsCount: unknown }>(fields.goodsArray)
  const named = listField<{ orderGoodsId: unknown; barcode: unknown }>(fields.barcodeArray)
  // The list of codes may be empty, for batteries not yet delivered, but it has to be there.
  if (!counts?.length || !named) return '请选择申请产品'

  const claims: Claim[] = []
  for (const row of counts) {
    const orderGoodsId = String(row.orderGoodsId)
    const line = order.lines.find(each => each.orderGoodsId === orderGoodsId)
    // A line may appear once: two rows would each be measured against the same remainder and could
    // claim it twice.
    if (!line || claims.some(claim => claim.orderGoodsId === orderGoodsId)) return '订单中没有该商品'
    const codes = named.flatMap(each => (String(each.orderGoodsId) === orderGoodsId ? partsOf(each.barcode) : []))
    const count = Number(row.goodsCount)
    if (!isCount(row.goodsCount) || count < codes.length) return '售后数量不正确'
    const left = claimable(world, line)
    // What is left after striking out the claimable codes is refused. That covers foreign codes,
    // ones claimed already and a code named twice.
    const [wrong] = without(codes, left.codes)
    if (wrong) return `条码${wrong}不可申请售后`
    // `count` includes the named codes: 5 with 2 codes asks for 3 undelivered ones.
    if (count - codes.length > left.undelivered) return `${goodsOf(line.sku).name}超过可售后数量`
    claims.push({ orderGoodsId, count, codes })
  }
  const { orderId } = order
  return addAfterSale(world, { orderId, applicantId, remark: fields.remark ?? '', claims, addTime: timeText() })
}

const orderOfAfterSale = ({ salesOrders }: World, { orderId }: AfterSale) => salesOrders.get(orderId)!

const lineOf = (order: SalesOrder, claim: Claim) => order.lines.find(line => line.orderGoodsId === claim.orderGoodsId)!

/** "-1" for the applicant, "1" for the other party, "0" for anybody else. */
export function canAudit(world: World, afterSale: AfterSale, askerId: string | undefined) {
  const { buyerId, supplierId } = orderOfAfterSale(world, afterSale)
  // Comes first because the applicant is also one of the order's two parties.
  if (askerId === afterSale.applicantId) return '-1'
  return askerId && [buyerId, supplierId].includes(askerId) ? '1' : '0'
}

/** Gives a text when it refuses. */
export function passAfterSale(world: World, afterSale: AfterSale, time = timeText()) {
  const order = orderOfAfterSale(world, afterSale)
  // Measured against `free`, not `claimable`, which would count this still open claim against
  // itself. It has to happen before the status changes, since a passed claim lowers `free`.
  if (afterSale.claims.some(claim => claim.count - claim.codes.length > figuresOf(world, lineOf(order, claim)).free))
    return '申请售后的电池已经配送，不能审核通过'
  // Set before `settle`, which would otherwise still count these batteries as due.
  Object.assign(afterSale, { status: afterSaleStates.passed, auditTime: time })
  for (const code of afterSale.claims.flatMap(claim => claim.codes)) {
    const battery = recordEvent(world, code, '售后已退回', time)
    // Cuts the battery's ties to order and holder, and notes which after-sales order brought it
    // back.
    Object.assign(battery, { orderId: undefined, holderId: undefined, returnedBy: afterSale.id })
  }
  settle(world, order, time)
}

export function afterSaleRow(world: World, afterSale: AfterSale, askerId?: string) {
  const { id, no, status, applicantId, remark, claims, addTime, auditTime, cancelTime, refuseReason } = afterSale
  const { orderId, orderNo, buyerId, supplierId } = orderOfAfterSale(world, afterSale)
  const nameOf = (dealerId?: string) => dealerOf(world, dealerId)?.name ?? ''
  return {
    sfaAfterSaleOrderId: id,
    sfaAfterSaleOrderNo: no,
    status,
    canAudit: canAudit(world, afterSale, askerId),
    orderId,
    orderNo,
    dealerName: nameOf(applicantId),
    custName: nameOf(buyerId),
    supperName: nameOf(supplierId),
    goodsCount: total(claims, claim => claim.count),
    remark,
    addTime,
    auditTime: auditTime ?? '',
    cancelTime: cancelTime ?? '',
    refuseReason: refuseReason ?? '',
  }
}

/**
 * A claim for undelivered batteries alone has an empty `barcode`.
 */
export const claimRows = (world: World, afterSale: AfterSale) =>
  afterSale.claims.map(claim => ({
    goodsName: goodsOf(lineOf(orderOfAfterSale(world, afterSale), claim).sku).name,
    goodsCount: claim.count,
    barcode: claim.codes.join(','),
  }))
