/*
 * Serves order lists, order details and the steps that move an order on. Both lists go through
 * listOf, which joins a test of whose order it is with the filters of the request; they differ in
 * that test and in the shape of their rows. Changes of state are left to the functions in steps,
 * each wrapped in onOrder.
 */
import { cutPage, ok, type Area, type World } from '../../practice'
import { allowsAfterSale, noAfterSale } from '../../sales/afterSales'
import { answer, fits, isFound, type Fields } from '../../sales/answer'
import { dealerOf, isManagerId, partyIdOf, providersOf, repIdOf, supplierRow } from '../../sales/dealers'
import { goodsOf } from '../../sales/goods'
import { detailOf, listRow, purchaseRow } from '../../sales/orderReplies'
import { findOrders, isIn, isSuppliedBy, onOrder, steps, type SalesOrder } from '../../sales/orders'
import { noDealer } from '../../sales/placing'

/**
 * The texts a keyword is held against: the order number, the names of both parties, and for each
 * line the sku, the goods name and its battery codes.
 */
const searchedIn = (world: World, { orderNo, buyerId, supplierId, lines }: SalesOrder) => [
  orderNo,
  ...[buyerId, supplierId].map(id => dealerOf(world, id)?.name),
  ...lines.flatMap(({ sku, codes }) => [sku, goodsOf(sku).name, ...codes]),
]

const listOf = (world: World, fields: Fields, isOwn: (order: SalesOrder) => boolean) =>
  findOrders(world, order => {
    // Dates are compared as text, both ends included. That holds as long as bounds and submitTime
    // share a format that sorts by time, such as '2026-11-08 10:20:30'. An empty bound is skipped.
    const { orderStatus, orderKeyWord, submitDateStart, submitDateEnd } = fields
    return (
      isOwn(order) &&
      fits(orderStatus, order.orderStatus) &&
      (!submitDateStart || order.submitTime >= submitDateStart) &&
      (!submitDateEnd || order.submitTime <= submitDateEnd) &&
      (!orderKeyWord || isFound(orderKeyWord, searchedIn(world, order)))
    )
  })

/** A supplier's, a buyer's or the orders that a rep took. The one sample manager is in charge of all. */
const orderList = answer((fields, world) => {
  // When both are sent, supperId wins over dealerId, and isOwn below follows the same choice.
  const id = partyIdOf(world, fields.supperId || fields.dealerId)
  // The manager id matters just when no party was found. Then isOwn lets every order through, so
  // dropping this check would show all orders to a caller without a known id.
  if (!id && !isManagerId(world, fields.ywjlId)) return noDealer
  const isOwn = (order: SalesOrder) =>
    !id || (fields.supperId ? isSuppliedBy(order, id) : [order.buyerId, order.repId].includes(id))
  return ok(listOf(world, fields, isOwn).map(order => listRow(world, order)))
})

/** What a dealer has bought; for a rep only what it took itself, on one visit where that is named. */
const purchases = answer((fields, world) => {
  // The manager field names a rep here, unlike in orderList, where ywjlId is tested as a
  // manager's.
  const [buyerId, repId] = [dealerOf(world, fields.dealerId)?.id, repIdOf(world, fields.managerId)]
  const isOwn = (order: SalesOrder) =>
    order.buyerId === buyerId && fits(repId, order.repId) && fits(fields.visitId, order.visitId)
  return ok(listOf(world, fields, isOwn).map(order => purchaseRow(world, order)))
})

/**
 * Returning undefined means the operation is allowed; a text is the reason it is not. Type '1'
 * asks about delivery by scan, '2' about after-sale.
 */
const checkOperation = onOrder((order, { type }) => {
  if (type === '1') return isIn(order, 'toTake', 'toShip', 'toReceive') ? undefined : '当前订单状态不能扫码送货'
  if (type === '2') return allowsAfterSale(order) ? undefined : noAfterSale
  return '操作类型不正确'
})

const providers = answer((fields, world) => {
  if (!repIdOf(world, fields.managerId)) return '业务员不存在'
  const buyerId = dealerOf(world, fields.dealerId)?.id
  // The buyer is left out, so a shop cannot be assigned to itself. The count in the reply is taken
  // before the page is cut.
  const found = providersOf(world).filter(
    ({ id, name, contact }) => id !== buyerId && isFound(fields.dataKey, [name, contact]),
  )
  return ok(cutPage(found, fields).map(supplierRow), { total: found.length })
})

export default {
  title: '新电池订单',
  after: ['sales/records', 'oldBatteries'],
  endpoints: {
    'sfa order/orderInfo': onOrder((order, _fields, world) => ok(detailOf(world, order))),
    'sfa order/orderListXCX': orderList,
    'sfa order/orderListVLM': purchases,
    'sfa order/confirmOrder': onOrder(steps.confirm),
    'sfa order/robOrder': onOrder(steps.take),
    'sfa order/sendOrder': onOrder(steps.ship),
    'sfa order/receiveOrder': onOrder(steps.receive),
    'sfa order/cancleOrder': onOrder(steps.cancel),
    'sfa actOrder/checkOrderOperate': checkOperation,
    'sfa saleOrder/sfaOrderToSaleOrder': onOrder(steps.sync),
    'sfa order/supplierListForAssign': providers,
    'sfa order/chooseSupplier': onOrder(steps.assign),
  },
} satisfies Area
