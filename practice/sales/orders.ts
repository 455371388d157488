import { timeText, type World } from '../practice'
import { answer, partsOf, total, type Fields } from './answer'
import { dealerOf, partyIdOf, type Dealer } from './dealers'

export const states = {
  toConfirm: 0,
  toAssign: 5,
  toTake: 10,
  toShip: 20,
  toReceive: 30,
  complete: 40,
  void: -10,
  closed: 99,
}
export type State = keyof typeof states

export interface OrderLine {
  orderGoodsId: string
  sku: string
  price: number
  /** The trade-in reward, shown in place of the price. */
  certificate?: number
  count: number
  /** As delivered. A battery that came back and went out again stands in it twice. */
  codes: string[]
}

type NewLine = Omit<OrderLine, 'orderGoodsId' | 'codes'>

export interface Receiver {
  receiveName: string
  receiveMobile: string
  receiveAddr: string
}

/** An order of new batteries. It names dealers and reps by their sales user ids. */
export interface SalesOrder {
  orderId: string
  orderNo: string
  orderStatus: number
  orderType: 'ZD_DELI' | 'MOBILE' | 'VISIT_DELI' | 'VISIT_STAT'
  actId: number
  campaignId?: string
  buyerId: string
  receiver: Receiver
  /** Unset while none is fixed. */
  supplierId?: string
  /** The suppliers who may grab it. */
  offeredTo: string[]
  /** The rep who took it. */
  repId?: string
  visitId?: string
  remark: string
  lines: OrderLine[]
  /** Scanned for a delivery that is not confirmed yet. */
  savedScans: { orderGoodsId: string; barcode: string; goodsSku: string }[]
  submitTime: string
  distributeTime?: string
  firstReceiveTime?: string
  sendTime?: string
  finishTime?: string
  receivePics?: string
  cancelReason?: string
  /** Its id in the trading system. */
  saleOrderId?: string
}

declare module '../practice' {
  interface World {
    salesOrders: Map<string, SalesOrder>
  }
}

export const noOrder = '订单不存在'
export const wrongState = '订单状态已变更，请刷新后查看'
export const notYours = '无权操作该订单'

export const isIn = (order: SalesOrder, ...names: State[]) => names.some(name => states[name] === order.orderStatus)

export const orderedCount = ({ lines }: SalesOrder) => total(lines, line => line.count)
export const sentCount = ({ lines }: SalesOrder) => total(lines, line => line.codes.length)

export const ownAddress = ({ contact, mobile, address }: Dealer): Receiver => ({
  receiveName: contact,
  receiveMobile: mobile,
  receiveAddr: address,
})

export const numberLines = (orderId: string, lines: NewLine[]) =>
  lines.map((line, at): OrderLine => ({ ...line, orderGoodsId: `${orderId}${at + 1}`, codes: [] }))

/** A shop's own order that waits for its supplier, unless `more` says otherwise. */
export function addOrder({ salesOrders }: World, buyer: Dealer, lines: NewLine[], more: Partial<SalesOrder>) {
  const orderId = more.orderId ?? String(Math.max(920000, ...[...salesOrders.keys()].map(Number)) + 1)
  const order: SalesOrder = {
    orderId,
    orderNo: `XD20260000${orderId}`,
    orderStatus: states.toTake,
    orderType: 'ZD_DELI',
    actId: 0,
    buyerId: buyer.id,
    receiver: ownAddress(buyer),
    offeredTo: [],
    remark: '',
    lines: numberLines(orderId, lines),
    savedScans: [],
    submitTime: timeText(),
    ...more,
  }
  salesOrders.set(orderId, order)
  return order
}

/** Puts an order into a state and stamps the time of that step. */
export function moveOrder(order: SalesOrder, state: State, time = timeText()) {
  order.orderStatus = states[state]
  if (isIn(order, 'toShip', 'toReceive', 'complete')) order.distributeTime ??= time
  if (isIn(order, 'toReceive', 'complete')) order.sendTime ??= time
  if (isIn(order, 'complete', 'void', 'closed')) Object.assign(order, { finishTime: time, savedScans: [] })
}

/** The newest first. */
export const findOrders = ({ salesOrders }: World, isWanted: (order: SalesOrder) => boolean) =>
  [...salesOrders.values()]
    .filter(isWanted)
    .sort((one, other) => other.submitTime.localeCompare(one.submitTime) || Number(other.orderId) - Number(one.orderId))

/** An order that is up for grabs is every invited supplier's until one has it. */
export const isSuppliedBy = (order: SalesOrder, id: string) =>
  order.supplierId ? order.supplierId === id : order.offeredTo.includes(id)

/** The orders of a campaign that count. */
export const ordersIn = (world: World, campaignId: string) =>
  findOrders(world, order => order.campaignId === campaignId && !isIn(order, 'void', 'closed'))

/** The pieces that one buyer, or all of them, bought in a campaign. Gifts don't count. */
export function boughtIn(world: World, campaignId: string, buyerId?: string) {
  const gifts = world.salesCampaigns.get(campaignId)?.offers.filter(offer => offer.gift) ?? []
  const bought = ({ lines }: SalesOrder) => lines.filter(line => !gifts.some(gift => gift.sku === line.sku))
  return total(ordersIn(world, campaignId), order =>
    !buyerId || order.buyerId === buyerId ? total(bought(order), line => line.count) : 0,
  )
}

/** Gives its reply, a text to refuse with, or nothing when it is done. */
type OrderStep = (order: SalesOrder, fields: Fields, world: World) => unknown

/** An endpoint about the order `orderId`. */
export const onOrder = (step: OrderStep) =>
  answer((fields, world) => {
    const order = world.salesOrders.get(fields.orderId)
    return order ? step(order, fields, world) : noOrder
  })

type Side = 'buyerId' | 'supplierId' | 'repId'

/** A step that the named sides take in the named states. */
export const only =
  (sides: Side[], from: State[], step: OrderStep): OrderStep =>
  (order, fields, world) => {
    const actor = partyIdOf(world, fields.userId)
    if (!actor || !sides.some(side => order[side] === actor)) return notYours
    return isIn(order, ...from) ? step(order, fields, world) : wrongState
  }

const completeWithPhotos: OrderStep = (order, { pics }, { files }) => {
  const ids = partsOf(pics)
  if (!ids.length || ids.length > 3 || ids.some(id => !files.has(`order ${id}`))) return '请上传1至3张签收照片'
  order.receivePics = pics
  moveOrder(order, 'complete')
}

const confirm = only(['supplierId'], ['toConfirm'], order => moveOrder(order, 'toShip'))
const complete = only(['repId'], ['toConfirm'], completeWithPhotos)

const take: OrderStep = (order, { supperId }, world) => {
  const id = partyIdOf(world, supperId) ?? ''
  if (!isSuppliedBy(order, id)) return order.offeredTo.includes(id) ? '订单已被其他供货商抢走' : notYours
  if (!isIn(order, 'toTake')) return isIn(order, 'toShip', 'toReceive', 'complete') ? '订单已接单' : wrongState
  order.supplierId = id
  moveOrder(order, 'toShip')
}

const cancel: OrderStep = (order, { cancleReson }) => {
  if (!cancleReson) return '请选择作废原因'
  order.cancelReason = cancleReson
  moveOrder(order, 'void')
}

const assign: OrderStep = (order, { supperId }, world) => {
  const supplier = dealerOf(world, supperId)
  if (!supplier || supplier.id === order.buyerId) return '服务商不存在'
  order.supplierId = supplier.id
  moveOrder(order, 'toTake')
}

const sync: OrderStep = order => {
  if (!isIn(order, 'complete')) return '订单未完成，不能同步'
  if (order.saleOrderId) return '订单已同步到交易系统'
  order.saleOrderId = `77${order.orderId}`
}

export const steps = {
  confirm: (order, fields, world) => ('pics' in fields ? complete : confirm)(order, fields, world),
  take,
  ship: only(['supplierId', 'repId'], ['toShip'], order => moveOrder(order, 'toReceive')),
  receive: only(['buyerId', 'repId'], ['toReceive'], completeWithPhotos),
  cancel: only(['repId'], ['toConfirm', 'toAssign', 'toTake', 'toShip', 'toReceive', 'closed'], cancel),
  assign: only(['repId'], ['toAssign'], assign),
  sync,
} satisfies Record<string, OrderStep>
