/*
 * Checks the raw fields of a submission and turns them into stored orders, by three routes: a cart
 * or series pre-order, goods handed over by scan, and an order that a rep writes or edits. Each
 * resolves the parties and the address and returns a text at the first failure. The cart and rep
 * routes store no order until their last check has passed. Cart orders take the prices and limits
 * of campaign offers, whereas a rep's order takes list prices.
 */
import { listField } from '../oldBatteries/fields'
import { timeText, type World } from '../practice'
import { isCount, partsOf, total, type Fields } from './answer'
import { findOffer } from './campaigns'
import { cartOf, type Chosen } from './carts'
import { addressesOf, dealerOf, noSupplier, partyIdOf, repIdOf, type Dealer } from './dealers'
import { addDeliveredOrder } from './delivery'
import { findGoods } from './goods'
import {
  addOrder,
  boughtIn,
  isIn,
  noOrder,
  notYours,
  numberLines,
  ownAddress,
  states,
  wrongState,
  type Receiver,
  type SalesOrder,
} from './orders'

// Each way to an order gives what it made, or a text to refuse with.

export const noDealer = '客户不存在'
const noAddress = '收货地址不存在，请重新选择'
const noSuchSupplier = '供货商不存在'
const wrongGoods = '商品信息不正确，请重新选择'

interface ChosenRow {
  actGoodsId: unknown
  goodsSku: unknown
  goodsCount: unknown
}

/** Nothing when a row names no offer of the campaign, or no whole number. */
export function chosenOf(world: World, actId: number, rows: Partial<ChosenRow>[] | undefined) {
  // Rows that fail drop out here, and the length comparison at the end notices it. An empty list
  // gives an empty array and a missing one gives undefined, so a caller must test the length as
  // well.
  const chosen = (Array.isArray(rows) ? rows : []).flatMap((row): Chosen[] => {
    const offer = findOffer(world, actId, row)
    return offer && isCount(row.goodsCount) ? [{ offer, count: Number(row.goodsCount) }] : []
  })
  return chosen.length === rows?.length ? chosen : undefined
}

function receiverOf(world: World, buyer: Dealer, addrId: string | undefined): Receiver | undefined {
  // No id means the buyer's own address, but an id that is not among this buyer's addresses gives
  // undefined, which the callers refuse.
  if (!addrId) return ownAddress(buyer)
  const saved = addressesOf(world, buyer).find(address => address.deliverId === addrId)
  if (!saved) return undefined
  const { dealerContactName, dealerContactMobile, dealerAddress } = saved
  return { receiveName: dealerContactName, receiveMobile: dealerContactMobile, receiveAddr: dealerAddress }
}

function campaignProblem(world: World, buyer: Dealer, chosen: Chosen[]) {
  for (const { id, startTime, endTime, minimum = 0, quota, stock } of world.salesCampaigns.values()) {
    // Gifts count towards no limit. A campaign without a paid piece in the choice is skipped,
    // dates included.
    const count = total(chosen, ({ offer, count }) => (offer.campaignId === id && !offer.gift ? count : 0))
    if (!count) continue
    // Times are compared as text, so startTime and endTime must be in the format of timeText.
    if (timeText() < startTime) return '活动尚未开始'
    if (timeText() > endTime) return '活动已结束'
    if (count < minimum) return `活动商品${minimum}只起订`
    // Earlier orders count too: with a quota of 10 and 8 bought, 2 more pass and 3 are refused. A
    // quota or stock that is 0 or unset sets no limit.
    if (quota && boughtIn(world, id, buyer.id) + count > quota) return `每个终端限购${quota}只`
    if (stock && boughtIn(world, id) + count > stock) return '活动商品已抢完'
  }
}

const seriesOrder = '3'

/** One order for each group of a pre-order. */
export function placeCartOrders(world: World, fields: Fields) {
  const buyer = dealerOf(world, fields.dealerId)
  if (!buyer || !partyIdOf(world, fields.userId)) return noDealer
  if (fields.orderId) return '订单已存在，不能重复提交'
  const receiver = receiverOf(world, buyer, fields.addrId)
  if (!receiver) return noAddress
  const actId = Number(fields.actId)
  const groups: { supplierId: string; chosen: Chosen[] }[] = []
  for (const { distId, data } of listField<{ distId: string; data: ChosenRow[] }>(fields.dataArray) ?? []) {
    // A supplier named for the whole submission outranks the one of each group.
    const supplier = dealerOf(world, fields.supperIds || distId)
    if (!supplier || supplier.id === buyer.id) return noSupplier
    const chosen = chosenOf(world, actId, data)
    if (!chosen?.length) return wrongGoods
    groups.push({ supplierId: supplier.id, chosen })
  }
  const all = groups.flatMap(group => group.chosen)
  // Checked over all groups together, so a purchase split between suppliers is measured as one
  // against minimum and quota. It must run before addOrder, or boughtIn would count the new pieces
  // a second time.
  const problem = all.length ? campaignProblem(world, buyer, all) : '请选择商品'
  if (problem) return problem

  // A series order comes from no cart.
  if (fields.actType !== seriesOrder) cartOf(world, buyer.id, actId).clear()
  return groups.map(({ supplierId, chosen }) => {
    const lines = chosen.map(({ offer: { sku, price, certificate }, count }) => ({ sku, price, certificate, count }))
    const { campaignId } = chosen[0].offer
    // The orders share one receiver object, so replace it rather than change its fields.
    return addOrder(world, buyer, lines, { supplierId, actId, campaignId, receiver, remark: fields.orderRemark ?? '' })
  })
}

/** The seller has scanned what it hands over. */
export function placeScannedOrder(world: World, fields: Fields) {
  const [buyer, supplier] = [fields.dealerId, fields.supperId].map(id => dealerOf(world, id))
  if (!buyer) return noDealer
  if (!supplier || supplier.id === buyer.id) return noSuchSupplier
  const receiver = receiverOf(world, buyer, fields.addrId)
  if (!receiver) return noAddress
  // Only the codes of a row are read; whatever else it says about the goods is ignored.
  const codes = (listField<{ barcodes: string }>(fields.goodsArray) ?? []).flatMap(row => partsOf(row.barcodes))
  return addDeliveredOrder(world, buyer, codes, { supplierId: supplier.id, receiver, remark: fields.orderRemark ?? '' })
}

function editProblem(order: SalesOrder | undefined, repId: string) {
  if (!order) return noOrder
  if (order.repId !== repId) return notYours
  // Once a supplier has confirmed or taken the order, it stands at toShip and can't be edited any
  // more.
  return isIn(order, 'toConfirm', 'toTake') ? undefined : wrongState
}

/** A rep's order, new or edited: one supplier is asked to confirm it, several may grab it. */
export function saveRepOrder(world: World, fields: Fields) {
  const { orderId, addrId, visitId } = fields
  const repId = repIdOf(world, fields.userId)
  if (!repId) return notYours
  const edited = world.salesOrders.get(orderId)
  const problem = orderId && editProblem(edited, repId)
  if (problem) return problem
  const buyer = dealerOf(world, fields.dealerId)
  if (!buyer) return noDealer
  // An edit that names no address keeps the receiver the order has, unless the buyer changed.
  const receiver = !addrId && edited?.buyerId === buyer.id ? edited.receiver : receiverOf(world, buyer, addrId)
  if (!receiver) return noAddress

  const named = partsOf(fields.supperIds)
  const suppliers = named.flatMap(id => dealerOf(world, id)?.id ?? [])
  // An unknown id drops out of suppliers, so a shorter list means that one was wrong.
  if (!named.length || suppliers.length < named.length) return noSuchSupplier
  const isOffered = suppliers.length > 1
  const orderType = !visitId ? 'MOBILE' : fields.orderType === '2' ? 'VISIT_STAT' : 'VISIT_DELI'
  if (isOffered && orderType === 'VISIT_STAT') return '统计订单只能选择一家供货商'

  const rows = listField<ChosenRow>(fields.goodsArray) ?? []
  const lines = rows.flatMap(({ goodsSku, goodsCount }) => {
    const goods = findGoods(goodsSku)
    // The price comes from the goods list, not from the request.
    return goods && isCount(goodsCount) ? [{ sku: goods.sku, price: goods.price, count: Number(goodsCount) }] : []
  })
  if (!rows.length || lines.length < rows.length) return wrongGoods

  // The explicit undefined in supplierId matters on an edit: Object.assign copies it and so clears
  // the former supplier when several are now asked.
  const record: Partial<SalesOrder> = {
    orderType,
    orderStatus: isOffered ? states.toTake : states.toConfirm,
    buyerId: buyer.id,
    receiver,
    supplierId: isOffered ? undefined : suppliers[0],
    offeredTo: isOffered ? suppliers : [],
    repId,
    visitId,
    remark: fields.orderRemark ?? '',
  }
  // An edit keeps the order's id, number and submit time but replaces all lines. Line ids are the
  // order id plus the position, such as 9200211 for the first line of 920021. The codes start
  // empty, which fits, as both editable states come before delivery.
  return edited
    ? Object.assign(edited, record, { lines: numberLines(orderId, lines) })
    : addOrder(world, buyer, lines, record)
}

/** What a submission is answered with. */
export const placedRow = ({ orderId, orderNo, orderStatus, submitTime }: SalesOrder) => ({
  orderId,
  orderNo,
  orderStatus,
  submitTime,
})
