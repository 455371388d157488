/*
 * Runs the life of an old battery order: sale, receipt, confirmation, refusal and voiding, plus
 * the lists and totals around it. Orders live in `world.outOrders` and move from 'open' by the
 * buyer's confirmation and from 'received' by the seller's. Most endpoints about one order are a
 * step wrapped in `onOrder`, and `only` adds the check of side and state. A step refuses by
 * returning a text, which makes steps easy to chain with `??`.
 */
import { sum } from '@/common/values/numbers'
import { listField } from '../../oldBatteries/fields'
import { accountFields, detailOf, goodsRow, listRow, monthOf, weighedDetailOf } from '../../oldBatteries/orderReplies'
import {
  completeOrder,
  isIn,
  isOfBatteries,
  notYours,
  ordersOf,
  states,
  voidOrder,
  voidProblem,
  weightOf,
  wrongState,
  type OutOrder,
} from '../../oldBatteries/orders'
import { dayText, ownPriceRows } from '../../oldBatteries/prices'
import { receive, receiveWeighed } from '../../oldBatteries/receipts'
import { sellBatteries } from '../../oldBatteries/sales'
import { addSampleOrders } from '../../oldBatteries/samples'
import { batteriesOf, batteriesOn, isInStock } from '../../oldBatteries/stock'
import { signedIn, unitOf, type Caller } from '../../oldBatteries/units'
import { cutPage, no, ok, type Area, type Handler, type World } from '../../practice'

/**
 * A text as result always means a refusal, so a step must wrap a text it wants to send as data in
 * `ok`.
 */
type Step = (order: OutOrder, fields: Record<string, string>, world: World, caller: Caller) => unknown

/** An endpoint about the order `outId`. A step gives its reply, a text to refuse with, or nothing when it is done. */
const onOrder = (step: Step) =>
  signedIn((fields, world, caller) => {
    // An unknown id gives a text too, so it takes the same way to `no` as a refusal by the step.
    const order = world.outOrders.get(fields.outId)
    const result = order ? step(order, fields, world, caller) : '订单不存在'
    return typeof result === 'string' ? no(result) : (result ?? ok())
  })

/** A step that one side takes in one state. */
const only =
  (side: 'seller' | 'buyer', state: keyof typeof states, step: Step): Step =>
  (order, fields, world, caller) => {
    // The side is checked before the state, so a stranger learns nothing about how far the order
    // is. A caller without a unit fails here too, as undefined equals no id.
    if (order[side].id !== caller.unit?.id) return notYours
    return isIn(order, state) ? step(order, fields, world, caller) : wrongState
  }

/**
 * `void` matters: without it the new status would be the result, and `onOrder` would send that as
 * the reply.
 */
const refuse = only('buyer', 'open', order => void (order.status = states.refused))
/**
 * `voidOrder` runs only if `voidProblem` finds nothing to object to.
 */
const annul: Step = (order, _fields, world, caller) => voidProblem(world, order, caller) ?? voidOrder(world, order)

/** The two endpoints have different codes for a refusal. */
const refuseOrVoid = (refusal: string) =>
  onOrder((order, fields, ...rest) => {
    // `refusal` is '3' at one endpoint and '1' at the other, while '-1' voids at both. Refusing is
    // for the buyer of an open order; voiding has its own check in `annul`.
    if (fields.type === refusal) return refuse(order, fields, ...rest)
    return fields.type === '-1' ? annul(order, fields, ...rest) : '操作类型不正确'
  })

/**
 * `receive` returns something only when it has a reply of its own, such as a problem. Otherwise
 * the order has its receipt by the time the `ok` part is built, which the `!` relies on.
 */
const receipt = only(
  'buyer',
  'open',
  (order, fields, world, caller) =>
    receive(world, order, fields, caller) ??
    ok({
      orderId: order.outId,
      outNo: order.outNo,
      outInTime: order.addTime,
      count_zl: weightOf(order.receipt!.lines),
    }),
)

/** The caller's own orders, or those of the company that `recycleRecordId` names; `recordUserId` is who sold. */
const orderList = signedIn((fields, world, { unit }) => {
  // The default applies only if the field is missing; an empty text is taken as it is.
  const { recordUserId, recycleRecordId = unit?.id } = fields
  // Orders know companies, not users, so the user is first turned into the company of its battery
  // account. An unknown user gives undefined, and then no order matches.
  const sellerId = world.users.get(recordUserId)?.accounts.battery?.userCompanyId
  const all = ordersOf(world, fields.type === '1' ? 'seller' : 'buyer', recycleRecordId).filter(
    order => !recordUserId || order.seller.id === sellerId,
  )
  // A missing status gives NaN and '0' gives 0; both are falsy and so mean every state.
  const status = Number(fields.outStatus)
  // States are filtered before the page is cut, so pages stay full. `listRow` still gets `all`,
  // with the orders in other states.
  return ok(
    cutPage(
      all.filter(order => !status || order.status === status),
      fields,
    ).map(order => listRow(world, order, all)),
  )
})

/**
 * Makes a new order or, with an `orderId`, changes the batteries of an old one. All checks come
 * before `sellBatteries`, so a refusal here leaves stock and orders alone.
 */
const sell = signedIn(({ buyRecordId, yjTotalNum, orderId, goodsInfo }, world, { unit }) => {
  const buyer = unitOf(world, buyRecordId)
  if (!unit || !buyer || buyer.id === unit.id) return no('购买单位不正确')
  const edited = world.outOrders.get(orderId)
  // An unknown `orderId` is caught here as well: `edited` is undefined then, and its seller can't
  // equal the caller's unit. Orders without single batteries can't be edited this way.
  if (orderId && (edited?.seller.id !== unit.id || !isOfBatteries(world, edited))) return no('该订单不能修改')
  if (edited && !isIn(edited, 'open', 'refused')) return no(wrongState)
  const ids = (listField<{ goodsId: string }>(goodsInfo) ?? []).map(row => String(row.goodsId))
  // The announced number guards against a cut-off list: two rows sent with '3' are refused, as is
  // an empty list.
  if (!ids.length || ids.length !== Number(yjTotalNum)) return no('电池数量不正确')
  // Batteries on the edited order count as available besides those in stock; otherwise an edit
  // could not keep any that the order already holds.
  const batteries = batteriesOf(world, unit.id).filter(
    battery => ids.includes(battery.goodsId) && (isInStock(battery) || (edited && battery.outId === edited.outId)),
  )
  // Catches batteries that are sold or belong to another unit. An id sent twice is refused too,
  // since two ids then find one battery.
  if (batteries.length < ids.length) return no('部分电池已不在库中，请重新选择')
  const order = sellBatteries(world, unit, buyer, batteries, edited)
  return typeof order === 'string'
    ? no(order)
    : ok({ orderId: order.outId, orderNo: order.outNo, addTime: order.addTime })
})

const batteriesByType: Step = ({ outId }, { goodsType }, world) => {
  const byType: Record<string, object[]> = {}
  for (const battery of batteriesOn(world, outId)) {
    // Without a `goodsType` all types are returned, grouped; with one, the reply has that group
    // alone.
    if (goodsType && battery.goodsType !== goodsType) continue
    const { goodsHsNo: ogGoodsNo, goodsModel: ogGoodsModel, goodsBrandImgId: ogGoodsBrandImgId } = battery
    ;(byType[battery.goodsType] ??= []).push({ ogGoodsNo, ogGoodsModel, ogGoodsBrandImgId })
  }
  return ok(byType)
}

const lastPayee: Handler = ({ fields }, world) => {
  // Payments without a payee are dropped before sorting, so the newest one that names an account
  // is found. The times are compared as text, newest first.
  const [last] = ordersOf(world, 'seller', fields.recordId)
    .flatMap(({ payment }) => (payment?.payee ? [payment] : []))
    .sort((one, other) => other.addTime.localeCompare(one.addTime))
  // A seller who was never paid to an account gets an empty text as data, not a refusal.
  return ok(last ? accountFields(last.payee!) : '')
}

/** Every place counts as near the seller, so that a check-in can be tried anywhere. */
const checkIn: Handler = ({ fields: { recordId, qdLat, qdLng } }, world) => {
  if (!unitOf(world, recordId)) return no('单位不存在')
  // A missing, unreadable or zero coordinate counts as no position. Nothing is stored.
  return Number(qdLat) && Number(qdLng) ? ok() : no('未获取到打卡位置')
}

/**
 * Takes complete orders of the current month and weighs what was received, not what was announced.
 * An order without a receipt adds nothing.
 */
const tonnesThisMonth = (orders: OutOrder[]) =>
  weightOf(
    orders
      .filter(order => isIn(order, 'complete') && dayText().startsWith(monthOf(order)))
      .flatMap(order => order.receipt?.lines ?? []),
  )

/**
 * Open and received orders both still wait for somebody; refused, void and complete ones don't
 * count.
 */
const unfinished = (orders: OutOrder[]) => orders.filter(order => isIn(order, 'open', 'received')).length

const recoveryTotals: Handler = ({ fields: { recordId } }, world) => {
  if (!unitOf(world, recordId)) return no('单位不存在')
  const orders = ordersOf(world, 'buyer', recordId)
  const priceList = ownPriceRows(world, recordId)
  // The buyer's weight is split by who made the order. The price type is read from the first price
  // row and is empty when the company has no prices.
  return ok({
    plTotalWeigth: tonnesThisMonth(orders.filter(order => order.madeBy === 'buyer')),
    qtTotalWeigth: tonnesThisMonth(orders.filter(order => order.madeBy === 'seller')),
    qtWwcdd: unfinished(orders),
    priceType: priceList[0]?.gpSaleRuleCode ?? '',
    priceList,
  })
}

const saleTotals: Handler = ({ fields: { recordId } }, world) => {
  if (!unitOf(world, recordId)) return no('单位不存在')
  const orders = ordersOf(world, 'seller', recordId)
  // Batteries already on their way out are left out, so the last total covers only what can still
  // be sold.
  const unsold = batteriesOf(world, recordId).filter(isInStock)
  return ok({
    plTotalWeigth: tonnesThisMonth(orders.filter(order => !isOfBatteries(world, order))),
    qtWwcdd: unfinished(orders),
    totalWeigth: sum(...unsold.map(battery => battery.goodsWeight)).toNumber(),
  })
}

/**
 * The keys are the last part of each address; the prefix is added below. Who may act is decided by
 * the wrappers: `only` for buyer or seller, and for a manager the type 'YWJL' together with the
 * caller's own id in `managerId`.
 */
const operations: Record<string, Handler> = {
  queryOrderList: orderList,
  queryOutOrderInfo: onOrder((order, _fields, world) => ok(detailOf(world, order))),
  queryOutOrderGoodInfo: onOrder((order, _fields, world) => ok(weighedDetailOf(world, order))),
  queryOutOrderGoods: onOrder(order => ok(order.lines.map(goodsRow))),
  queryOutOrderGoodsInfo: onOrder(batteriesByType),
  queryLastReceivingOrder: lastPayee,
  queryRecoveryGoodsTotal: recoveryTotals,
  querySaleGoodsTotal: saleTotals,

  addOutOrder: sell,
  fwsQd: checkIn,
  confirmReceiverOutOrder: onOrder(receipt),
  confirmOutOrderJZZYD: onOrder(only('buyer', 'open', (order, fields, world) => receiveWeighed(world, order, fields))),
  confirmOutOrderInfo: onOrder(only('seller', 'received', (order, _fields, world) => completeOrder(world, order))),
  cancleOutOrderStatus: refuseOrVoid('3'),
  delectOutOrderJZZYD: refuseOrVoid('1'),
  managerCancleOutOrder: onOrder((order, fields, world, caller) =>
    caller.userType === 'YWJL' && caller.userId === fields.managerId ? annul(order, fields, world, caller) : notYours,
  ),
}

export default {
  title: '旧电订单',
  after: ['oldBatteries/accounts', 'oldBatteries/prices', 'oldBatteries/stock', 'oldBatteries/credit'],
  // Orders that exist are kept. The empty map is set before the samples are added, since they need
  // somewhere to go.
  start(world) {
    if (world.outOrders) return
    world.outOrders = new Map()
    addSampleOrders(world)
  },
  endpoints: Object.fromEntries(
    Object.entries(operations).map(([name, handler]) => [`battery outOrderAppController/${name}`, handler]),
  ),
  // Reads the orders when called, so an order that is no longer open drops out of the codes.
  codes: ({ outOrders }) =>
    [...outOrders.values()]
      .filter(order => isIn(order, 'open'))
      .map(({ outId, seller, buyer }) => ({
        text: `卖旧电订单：${seller.name} → ${buyer.name}`,
        code: `hs_outOrder_${outId}`,
      })),
} satisfies Area
