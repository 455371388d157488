/*
 * Covers the way from a choice of goods to placed orders, and the ties to the old-battery side. A
 * pre-order groups chosen goods without placing them; submitOrders and affirmOrder then place
 * orders from the cart or from scans. The helpers return a text when they refuse, so handlers tell
 * failure from success by typeof. Other handlers link purchases to an old-battery order and
 * translate ids between the two dealer lists.
 */
import { listField } from '../../oldBatteries/fields'
import { isIn, notYours } from '../../oldBatteries/orders'
import { providerOf } from '../../oldBatteries/partners'
import { signedIn, unitOf } from '../../oldBatteries/units'
import { no, ok, type Area, type Extension, type World } from '../../practice'
import { answer, partsOf, type Fields } from '../../sales/answer'
import { chosenIn, preOrder, type Chosen } from '../../sales/carts'
import { addressesOf, dealerOf, dealerRecord, type Dealer } from '../../sales/dealers'
import { codesProblem } from '../../sales/delivery'
import { goodsFields, goodsOfCode } from '../../sales/goods'
import { chosenOf, noDealer, placeCartOrders, placedRow, placeScannedOrder } from '../../sales/placing'

/**
 * Shares the dealer lookup between the record and address endpoints, so dataOf never meets an
 * unknown dealer.
 */
const aboutDealer = (dataOf: (world: World, dealer: Dealer) => unknown) =>
  answer(({ dealerId }, world) => {
    const dealer = dealerOf(world, dealerId)
    return dealer ? ok(dataOf(world, dealer)) : noDealer
  })

/**
 * The two pre-order endpoints differ just in where the goods come from: the buyer's cart, or a
 * list sent by the page. A choice of undefined means that goods could not be found.
 */
const preOrderOf = (choice: (world: World, buyer: Dealer, fields: Fields) => Chosen[] | undefined) =>
  answer((fields, world) => {
    const buyer = dealerOf(world, fields.userId)
    if (!buyer) return noDealer
    const chosen = choice(world, buyer, fields)
    if (!chosen) return '商品不存在或已下架'
    // The dealer named by psUserId is passed on even when it was not found; the buyer, by
    // contrast, must exist.
    const groups = preOrder(world, buyer, chosen, dealerOf(world, fields.psUserId))
    return typeof groups === 'string' ? groups : ok(groups)
  })

const scannedGoods = answer(({ barcode, sfaUserId, supperId }, world) => {
  if (!dealerOf(world, sfaUserId) || !dealerOf(world, supperId)) return noDealer
  const goods = goodsOfCode(barcode)
  // The problem check runs first, and the goods are taken as known after it. A price of 0 or none
  // is sent as an empty text.
  return codesProblem(world, [barcode]) ?? ok({ ...goodsFields(goods!), zdsPrice: goods!.price || '' })
})

/** Ties purchases to the old-battery order that they are traded for. */
const addPurchases = signedIn(({ orderId, purchaseOrderId }, world, { unit }) => {
  const order = world.outOrders.get(orderId)
  if (!order || isIn(order, 'void')) return no('旧电订单不存在或已作废')
  // Either party of the old-battery order may add purchases; a user without a unit is compared as
  // an empty text.
  if (![order.seller.id, order.buyer.id].includes(unit?.id ?? '')) return no(notYours)
  const ids = partsOf(purchaseOrderId)
  // All or nothing: one unknown id refuses the whole request before anything is written.
  if (!ids.length || ids.some(id => !world.salesOrders.has(id))) return no('换新订单不存在')
  // Adds to the earlier ids without repeating any: ['a', 'b'] and ['b', 'c'] become ['a', 'b',
  // 'c']. Sending the same request twice changes nothing.
  order.purchaseIds = [...new Set([...(order.purchaseIds ?? []), ...ids])]
  return ok()
})

/** A shop has no price list of its own: the prices of its city are its provider's. */
const cityPrices: Extension = (request, world, next) => {
  const { fields } = request
  // Just queryType '3' on a unit of platform HSWD is redirected. Everything else, including a unit
  // without a provider, goes on with the request as it came.
  const unit = fields.queryType === '3' ? unitOf(world, fields.recordId) : undefined
  const provider = unit?.platform === 'HSWD' && providerOf(world, unit)
  // Passes on a copy with another recordId, so the incoming request itself is not altered.
  return provider ? next({ ...request, fields: { ...fields, recordId: provider.id } }) : next()
}

export default {
  title: '新电池订单',
  after: ['sales/records', 'oldBatteries'],
  endpoints: {
    'sfa sfaDealer/querySfaDealer': aboutDealer(dealerRecord),
    'sfa sfaDealer/queryAddressList': aboutDealer(addressesOf),
    'sfa actOrder/querySfaPreOrderList': preOrderOf((world, buyer, { actId }) => chosenIn(world, buyer, Number(actId))),
    'sfa actOrder/querySfaPreOrderListV7': preOrderOf((world, _buyer, { dataArray }) =>
      chosenOf(world, 0, listField(dataArray)),
    ),
    'sfa order/submitOrders': answer((fields, world) => {
      const orders = placeCartOrders(world, fields)
      return typeof orders === 'string' ? orders : ok(orders.map(placedRow))
    }),
    'sfa actOrder/addBarcodeGoods': scannedGoods,
    'sfa actOrder/affirmOrder': answer((fields, world) => {
      const order = placeScannedOrder(world, fields)
      return typeof order === 'string' ? order : ok(placedRow(order))
    }),

    'battery appUserService/getSfaDealerId': answer(({ recordId }, world) => {
      // Goes from the old-battery unit through its sfaUserId to the dealer, and answers with the
      // dealerId, which is a field of its own.
      const dealer = dealerOf(world, unitOf(world, recordId)?.sfaUserId)
      return dealer ? ok(dealer.dealerId) : '该单位不销售新电池'
    }),
    'battery outOrderAppController/addPurchaseOrder': addPurchases,
  },
  extends: { 'battery BaseRecordInfoService/queryRecordPriceList': cityPrices },
} satisfies Area
