/*
 * Takes a supplier's battery scans from the first check to the delivery. A scanned code is checked
 * without changing the order, a list can be parked in order.savedScans, and sendOrder hands a list
 * to deliver. Steps signal a refusal by returning a text or no(...), and an order in the wrong
 * state is refused before scans are stored.
 */
import { no, ok, type Area } from '../../practice'
import { answer } from '../../sales/answer'
import { orderOfCode } from '../../sales/batteries'
import { codesIn, codesProblem, deliver, freeCode, orderHolding } from '../../sales/delivery'
import { goodsFields, goodsOf, goodsOfCode } from '../../sales/goods'
import { isIn, onOrder, only, orderedCount, sentCount, wrongState } from '../../sales/orders'

const unreadable = '条码列表不正确'

const checkCode = onOrder((order, { barcode }, world) => {
  const goods = goodsOfCode(barcode)
  // An unknown code is refused without a word: the page has its own for it.
  if (!goods) return no('')
  // A delivered code takes precedence over one saved in an order, both for the message and for the
  // order number shown.
  const [delivered, holder] = [orderOfCode(world, barcode), orderHolding(world, barcode)]
  // Compares models, not skus, so goods of another sku count as ordered if the model is the same.
  // Otherwise goodsInfo is null.
  const isOrdered = order.lines.some(line => goodsOf(line.sku).model === goods.model)
  return ok({
    barcode,
    goodsSku: goods.sku,
    goodsInfo: isOrdered ? goodsFields(goods) : null,
    message: delivered ? '条码已存在' : holder ? '该条码已经保存在其他订单中' : '',
    orderNo: (delivered ?? holder)?.orderNo ?? '',
  })
})

/** The list replaces what the store held. */
const saveScans = onOrder((order, { barcodeList }, world) => {
  const codes = codesIn(barcodeList)
  if (!codes) return unreadable
  if (!isIn(order, 'toShip', 'toReceive')) return wrongState
  // Checked before the assignment, so a refused list leaves the earlier scans as they were. The
  // lookup below also relies on it, since it takes for granted that each code has goods.
  const problem = codesProblem(world, codes, order)
  if (problem) return problem
  order.savedScans = codes.map(barcode => {
    const goodsSku = goodsOfCode(barcode)!.sku
    return { barcode, goodsSku, orderGoodsId: order.lines.find(line => line.sku === goodsSku)?.orderGoodsId ?? '' }
  })
})

/**
 * Restricted to the order's supplier and to two states. Unlike the other steps it is wrapped in
 * onOrder in the table below. The counts are read after deliver has run, and deliver returns
 * nothing when all went well.
 */
const confirmDelivery = only(['supplierId'], ['toShip', 'toReceive'], (order, { barcodeList }, world) => {
  const codes = codesIn(barcodeList)
  const problem = codes ? deliver(world, order, codes) : unreadable
  return problem ?? ok({ orderNo: order.orderNo, goodsCount: orderedCount(order), sendCount: sentCount(order) })
})

export default {
  title: '新电池订单',
  after: ['sales/records'],
  endpoints: {
    'sfa actOrder/queryGoodsBarcode': checkCode,
    'sfa order/orderBarcodeTempInfo': onOrder(order => ok(order.savedScans)),
    'sfa actOrder/saveBarcode': saveScans,
    'sfa actOrder/deleteBarcodeTemp': answer(({ barcode }, world) => freeCode(world, barcode)),
    'sfa actOrder/sendOrder': onOrder(confirmDelivery),
  },
} satisfies Area
