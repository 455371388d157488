import { exact, sum } from '@/common/values/numbers'
import type { World } from '../practice'
import { types } from './catalogue'
import {
  amountOf,
  isIn,
  purchaseStatusOf,
  repaidBy,
  weightOf,
  type OrderLine,
  type OutOrder,
  type Payee,
  type Payment,
} from './orders'
import { couponWeight } from './receipts'
import { addressOf, unitOf } from './units'

export function headerOf(world: World, order: OutOrder) {
  const { seller, buyer, receipt, purchaseIds } = order
  const actual = isIn(order, 'complete') ? receipt : undefined
  return {
    outId: order.outId,
    outNo: order.outNo,
    outStatus: order.status,
    outAddTime: order.addTime,
    outRemark: order.remark,
    outRecycleId: seller.id,
    outRecycleName: seller.name,
    outRecycleAddress: addressOf(seller),
    outRecycleMobile: seller.mobile,
    outRecycleType: seller.platform,
    outRecycleNetworkId: buyer.id,
    outRecycleNetworkName: buyer.name,
    outRecycleNetworkAddress: addressOf(buyer),
    outRecycleNetworkMobile: buyer.mobile,
    outPurchaseType: purchaseIds ? '2' : '1',
    purchaseOrderId: purchaseIds?.join(',') ?? '',
    purchaseOrderStatus: purchaseStatusOf(world, order) ?? '',
    sfaUserId: seller.sfaUserId ?? '',
    outTotalWeight: weightOf(order.lines),
    outTotalPrice: amountOf(order.lines),
    outTotalActualWeight: actual ? weightOf(actual.lines) : '',
    outTotalActualPrice: actual?.amount ?? '',
    isKR: order.isKR ?? '',
    krqPrice: order.krqPrice ?? '',
    hkAmount: repaidBy(order),
    ...(receipt?.checkIn ?? order.checkIn),
  }
}

export const monthOf = (order: OutOrder) => order.addTime.slice(0, 7)

/** @param all the list's orders in every state, for the month's totals */
export function listRow(world: World, order: OutOrder, all: OutOrder[]) {
  const totalIn = (...names: ('open' | 'received' | 'complete')[]) =>
    sum(
      ...all
        .filter(other => monthOf(other) === monthOf(order) && isIn(other, ...names))
        .map(other => other.receipt?.amount ?? amountOf(other.lines)),
    ).toNumber()
  return {
    ...headerOf(world, order),
    receivingOrderStatus: order.payment?.status ?? '',
    outAddMonth: monthOf(order),
    monthTotalActualPrice: totalIn('complete'),
    monthTotalPrice: totalIn('open', 'received'),
    sysPlatform: order.seller.platform,
    outRecycleNetworkType: order.buyer.platform,
    wxCodeImgId: order.payment?.codeImgId ?? '',
  }
}

/** Whom a seller makes out its invoice to. */
export function invoiceOf(world: World, factoryId: string) {
  const factory = unitOf(world, factoryId)!
  return {
    invoiceName: factory.name,
    taxNumber: `91420625MA4K${factoryId}`,
    bankName: '汉江商业银行谷城支行',
    bankAccount: `4205016400120${factoryId}`,
    invoiceAddress: addressOf(factory),
    invoiceTel: factory.mobile,
  }
}

export const accountFields = ({ payCompany, payUser, payBank, payBankNo }: Payee) => ({
  pay_company: payCompany,
  pay_user: payUser,
  pay_bank: payBank,
  pay_bank_no: payBankNo,
})

function paymentRecord(world: World, payment: Payment) {
  const invoice = invoiceOf(world, payment.factoryId)
  return {
    order_status: payment.status,
    amount: payment.amount,
    gcName: invoice.invoiceName,
    img_id: payment.vouchers ?? '',
    receipt_order_type: payment.type,
    wx_code_img_id: payment.codeImgId ?? '',
    // A car owner writes no invoice.
    ...(payment.payee && {
      ...accountFields(payment.payee),
      invoice_name: invoice.invoiceName,
      tax_number: invoice.taxNumber,
      bank_name: invoice.bankName,
      bank_account: invoice.bankAccount,
      invoice_address: invoice.invoiceAddress,
    }),
  }
}

/** Its lines are those received, once there are any. */
export function detailOf(world: World, order: OutOrder) {
  const { payment, cards } = order
  return {
    order: headerOf(world, order),
    goodsList: order.receipt?.lines ?? order.lines,
    ...(payment && { receivingOrder: paymentRecord(world, payment) }),
    ...(payment?.payee && { recordInvoice: invoiceOf(world, payment.factoryId) }),
    ...(cards.length && { warrantyList: cards }),
  }
}

/** A transfer point's view: the lines as expected, and beside them those received. */
export function weighedDetailOf(world: World, order: OutOrder) {
  const received = order.receipt?.lines ?? []
  const occWeight = couponWeight(order.lines)
  return {
    ...detailOf(world, order),
    goodsList: order.lines.map(line => ({ ...line, recycleName: order.seller.name })),
    goodsListInfo: received.map(line => ({
      goodsModel: line.og_goods_type,
      goodsWeight: line.og_goods_weight,
      goodsCount: line.og_goods_num,
      opgCityPrice: parseFloat(line.og_price),
      txjWeight: line.occ_weight ?? 0,
    })),
    ...(occWeight && { cashCoupon: { occWeight, usedWeight: couponWeight(received) || '' } }),
  }
}

/** Yuan for each tonne of coupons. */
const couponCash = { [types.above80]: 150, [types.below80]: 120 }

export const goodsRow = ({ og_goods_num, occ_weight = 0, divide_ratio = 0, ...line }: OrderLine) => ({
  ...line,
  og_goods_count: og_goods_num,
  occ_weight,
  divide_ratio,
  price: exact(couponCash[line.og_goods_type]).times(occ_weight).times(divide_ratio).toNumber(),
})
