/*
 * Turns a stored order into the shapes that replies need: a list row, a row in a customer's
 * profile, the full detail and the start of an after-sales application. The order names its
 * parties, goods and campaign by id, and these are resolved against the world at each call.
 * commonFields and lineFields hold the parts that several replies share, while after-sales counts
 * come from figuresOf, line by line. The same value can be a number in one reply and text in
 * another, so its type has to be kept per reply.
 */
import { exact, sum } from '@/common/values/numbers'
import type { World } from '../practice'
import { allowsAfterSale, figuresOf, hasClaimable } from './afterSales'
import { total } from './answer'
import { dealerOf } from './dealers'
import { goodsFields, goodsOf } from './goods'
import { orderedCount, sentCount, type OrderLine, type SalesOrder } from './orders'

/**
 * The first user with the role YWJL stands for every order; without one the text is empty.
 */
const managerMobile = ({ users }: World) =>
  [...users.values()].find(user => user.role === 'YWJL')?.record.userContactPhone ?? ''

function commonFields(world: World, order: SalesOrder) {
  const { orderId, orderNo, orderType, submitTime } = order
  // An order that is up for grabs or waits to be assigned has no supplierId, so the supplier can
  // be missing and its fields fall back to empty texts.
  const [buyer, supplier] = [order.buyerId, order.supplierId].map(id => dealerOf(world, id))
  return {
    orderId,
    orderNo,
    orderType,
    submitTime,
    dealerId: buyer?.dealerId ?? '',
    dealerName: buyer?.name ?? '',
    supperId: supplier?.dealerId ?? '',
    supperName: supplier?.name ?? '',
    supperContactName: supplier?.contact ?? '',
    supperContactMobile: supplier?.mobile ?? '',
    afterSaleStatus: allowsAfterSale(order) && hasClaimable(world, order) ? 1 : 0,
    managerMobile: managerMobile(world),
  }
}

/** A list gives its codes as texts, the look-up as numbers. */
export function listRow(world: World, order: SalesOrder) {
  // Worked out once per line and used for both after-sales totals. The amount below covers the
  // ordered pieces, delivered or not: 4 at 335 and 2 at 1199.9 give 3739.8.
  const figures = order.lines.map(line => figuresOf(world, line))
  return {
    ...commonFields(world, order),
    orderStatus: String(order.orderStatus),
    actId: String(order.actId),
    orderCount: orderedCount(order),
    deliveryCount: sentCount(order),
    supperNum: order.offeredTo.length,
    afterCentreCount: total(figures, ({ open }) => open.count),
    afterCount: total(figures, ({ passed }) => passed.count),
    orderAmount: sum(...order.lines.map(line => exact(line.price).times(line.count))).toNumber(),
    saleOrderId: order.saleOrderId ?? '',
  }
}

/** As a customer's profile lists it. */
export function purchaseRow(world: World, order: SalesOrder) {
  // Here actId stays a number, unlike in listRow, and supperName is undefined while no supplier is
  // fixed.
  const { orderId, orderNo, orderType, actId, submitTime, visitId = '' } = order
  return {
    orderId,
    orderNo,
    orderType,
    actId,
    submitTime,
    visitId,
    orderStatus: String(order.orderStatus),
    supperName: dealerOf(world, order.supplierId)?.name,
    supperScope: order.offeredTo.join(','),
    goodsCount: orderedCount(order),
    sendCount: sentCount(order),
  }
}

/**
 * The SKU must be in the goods list, since goodsOf does not check. A battery that was delivered
 * twice counts twice in sendCount.
 */
const lineFields = (line: OrderLine) => ({
  orderGoodsId: line.orderGoodsId,
  ...goodsFields(goodsOf(line.sku)),
  goodsCount: line.count,
  sendCount: line.codes.length,
})

function lineRow(world: World, line: OrderLine) {
  // Codes under audit appear in afterSaleBarcode, behind the passed ones, and again by themselves
  // in afterSaleCountAuditBarcode.
  const { open, passed, free } = figuresOf(world, line)
  return {
    ...lineFields(line),
    goodsPrice: line.price,
    isShowPrice: line.certificate ? 1 : 0,
    goodsCertificate: line.certificate ?? '',
    freeCount: free,
    barcode: line.codes.join(','),
    afterSaleCount: passed.count,
    afterSaleCountAudit: open.count,
    notSendASAuditNum: open.undelivered,
    afterSaleBarcode: [...passed.codes, ...open.codes].join(','),
    afterSaleCountAuditBarcode: open.codes.join(','),
  }
}

export function detailOf(world: World, order: SalesOrder) {
  const { orderStatus, actId, distributeTime, firstReceiveTime, sendTime, finishTime, receivePics } = order
  // The link is kept on the out order, so it is searched for from there; the first one with this
  // order among its purchaseIds counts.
  const tradeIn = [...world.outOrders.values()].find(({ purchaseIds }) => purchaseIds?.includes(order.orderId))
  // Ids that match no dealer drop out, as flatMap flattens the empty array. With nobody left, the
  // reply has no robDealers key at all.
  const robDealers = order.offeredTo
    .flatMap(id => dealerOf(world, id) ?? [])
    .map(({ dealerId, name, contact, mobile }) => ({
      dealerId,
      dealerName: name,
      dealerContactName: contact,
      dealerContactMobile: mobile,
    }))
  return {
    order: {
      ...commonFields(world, order),
      ...order.receiver,
      orderStatus,
      actId,
      actName: world.salesCampaigns.get(order.campaignId ?? '')?.name ?? '',
      orderRemark: order.remark,
      visitId: order.visitId ?? '',
      outNo: tradeIn?.outNo ?? '',
      sendCount: sentCount(order),
      distributeTime,
      firstReceiveTime,
      sendTime,
      finishTime,
      receivePics,
    },
    orderGoods: order.lines.map(line => lineRow(world, line)),
    ...(robDealers.length > 0 && { robDealers }),
  }
}

/** The order as an after-sales application starts from it; without lines when nothing is left to name. */
export function applicationOf(world: World, order: SalesOrder) {
  const rowOf = (line: OrderLine) => {
    // With one battery passed and one undelivered under audit, afterSaleCount below is 2.
    const { open, passed, kept } = figuresOf(world, line)
    return {
      ...lineFields(line),
      zbcardCount: 0,
      // Undelivered batteries under audit have no field of their own, and must not be offered again.
      afterSaleCount: passed.count + open.undelivered,
      barcodeAfterSale: passed.codes.join(','),
      barcodeAfterSaleAudit: open.codes.join(','),
      barcodeNotAFT: kept.join(','),
    }
  }
  // One claimable line is enough for all lines to be listed. isShowPrice is a text for the whole
  // order here, but a number for each line in lineRow.
  return {
    order: {
      ...commonFields(world, order),
      orderStatus: String(order.orderStatus),
      actId: String(order.actId),
      isShowPrice: order.lines.some(line => line.certificate) ? '1' : '0',
    },
    orderGoods: hasClaimable(world, order) ? order.lines.map(rowOf) : [],
  }
}
