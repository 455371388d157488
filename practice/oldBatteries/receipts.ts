/*
 * Turns the form fields of a receipt into order lines, checks them against the order, and then
 * books the payment, the repayment and the new status. The ordinary receipt and the transfer
 * point's receipt read different line formats but end in the same settlement. A returned text is a
 * refusal and `undefined` means success. The checks come before the bookings, so a refused receipt
 * can be sent again.
 */
import { exact, fixed, smallerOf, sum, type Amount } from '@/common/values/numbers'
import type { PricingMode } from '@/common/values/prices'
import { rewardOf, usedCards } from '@/recycle/orders/reward'
import { timeText, type World } from '../practice'
import { creditLineOf, owed, repayCredit, spendCredit, toCarOwner, usableCredit, type CreditLine } from './credit'
import { isFigure, isPositive, listField } from './fields'
import {
  amountOf,
  completeOrder,
  holdWeight,
  isOfBatteries,
  pricedLine,
  states,
  type CheckIn,
  type OrderLine,
  type OutOrder,
  type Payee,
  type Payment,
} from './orders'
import type { Caller, Unit } from './units'

type Fields = Record<string, string>

/** A line of `priceInfo`. The per-line settlement sends the last three in place of weight, counts and amount. */
interface PriceLine {
  goodsType: string
  payType: PricingMode
  goodsCount: Amount
  /**
   * Ampere-hours in mode `AH` and plates in mode `JB`; other modes don't use it.
   */
  payTypeCount: Amount
  goodsWeigth: number
  payCityPrice: string
  goodsPayPrice: Amount
  /**
   * The quantity that the line's mode counts: tonnes for `ZL`, ampere-hours for `AH`, plates for
   * `JB`.
   */
  totalGoodsCount: Amount
  goodsPrice: Amount
  payPrice: Amount
}

/**
 * The presence of the key decides, even when its value is empty; `lineOf` then refuses a value
 * that isn't positive.
 */
const isSettlement = (sent: Partial<PriceLine>) => 'totalGoodsCount' in sent

function lineOf(sent: Partial<PriceLine>, expected?: OrderLine): OrderLine | undefined {
  const { goodsType: type, payType: mode } = sent
  if (!type || !mode) return undefined
  const quantity = Number(isSettlement(sent) ? sent.totalGoodsCount : sent.payTypeCount)
  const counted = { ah: mode === 'AH' ? quantity : undefined, plates: mode === 'JB' ? quantity : undefined }
  // A count that is missing, zero or no number falls back to the ordered one.
  const count = Number(sent.goodsCount) || expected?.og_goods_num || undefined
  if (isSettlement(sent)) {
    if (!isPositive(sent.totalGoodsCount) || !isFigure(sent.payPrice)) return undefined
    // A settlement sends no weight of its own, so modes other than `ZL` keep the ordered weight.
    const tonnes = mode === 'ZL' ? quantity : expected?.og_goods_weight
    const line = pricedLine({ type, mode, price: Number(sent.goodsPrice) }, { tonnes, count, ...counted })
    // The amount sent replaces the calculated one, so the two may differ.
    return { ...line, og_goods_price: fixed(sent.payPrice) }
  }
  if (!isPositive(sent.goodsWeigth) || !isFigure(sent.goodsPayPrice)) return undefined
  // The price of 0 is only a filler: the unit price and the amount are both overwritten below with
  // what was sent.
  const line = pricedLine({ type, mode, price: 0 }, { tonnes: sent.goodsWeigth, count, ...counted })
  return { ...line, og_price: sent.payCityPrice ?? '', og_goods_price: fixed(sent.goodsPayPrice) }
}

/** A line of a transfer point's `goodsInfo`. */
interface WeighedLine {
  goodsType: string
  goodsWeigth: Amount
  goodsPrice: Amount
  payCityPrice: Amount
  goodsCount: Amount
  status: Amount
}

/** The part that coupons cover (`status` 2) comes before the rest of its line; both carry the whole subtotal. */
function weighedLines(sent: Partial<WeighedLine>[]) {
  const isCovered = (row?: Partial<WeighedLine>) => Number(row?.status) === 2
  // A covered row must be followed directly by an uncovered row of the same type, because the two
  // are merged into one line.
  const isSound = (row: Partial<WeighedLine>, at: number) =>
    row.goodsType &&
    [row.goodsWeigth, row.goodsPrice, row.payCityPrice].every(isFigure) &&
    (!isCovered(row) || (sent[at + 1]?.goodsType === row.goodsType && !isCovered(sent[at + 1])))
  // One unsound row rejects the whole list; the caller answers an empty result with `badLines`.
  if (!sent.every(isSound)) return []
  return sent.flatMap((row, at): OrderLine[] => {
    if (isCovered(row)) return []
    // A covered row of 1.5 tonnes before a rest of 0.5 gives one line of 2 tonnes with
    // `occ_weight` 1.5. The subtotal is read from the rest row alone, as adding both would double
    // it.
    const occ_weight = isCovered(sent[at - 1]) ? Number(sent[at - 1].goodsWeigth) : 0
    const line = pricedLine(
      { type: row.goodsType!, mode: 'ZL', price: Number(row.payCityPrice) },
      { tonnes: sum(row.goodsWeigth, occ_weight), count: Number(row.goodsCount) || undefined },
    )
    return [{ ...line, og_goods_price: fixed(row.goodsPrice), occ_weight }]
  })
}

export function checkInOf({ xsdjImg, zfpzImg, qdLat, qdLng, qdAdder = '' }: Fields): CheckIn | undefined {
  // Both pictures and both coordinates are needed; the address may be empty.
  return xsdjImg && zfpzImg && qdLat && qdLng ? { xsdjImg, zfpzImg, qdLat, qdLng, qdAdder } : undefined
}

/** The payment that `edInfo` asks of the buyer's factory, or why there can be none. Nothing is spent yet. */
export function factoryPaymentOf(world: World, buyer: Unit, edInfo: string, total: Amount): Payment | string {
  // Only the first entry counts.
  const [sent] = listField<Payee & { edGcId: string; edPrice: Amount }>(edInfo) ?? []
  const line = sent && creditLineOf(world, String(sent.edGcId), buyer.id)
  if (!line || line.mode === toCarOwner) return '该工厂未授权代付额度'
  const { edPrice, payCompany, payUser, payBank, payBankNo } = sent
  if (!isPositive(edPrice) || exact(edPrice).gt(exact(total))) return '代付金额不正确'
  if (exact(edPrice).gt(usableCredit(line))) return '工厂可用额度不足'
  if (!payCompany || !payUser || !payBank || !payBankNo) return '收款信息不完整'
  return {
    status: 1,
    amount: Number(edPrice),
    factoryId: line.grantorId,
    type: line.mode,
    creditIds: [line.id],
    addTime: timeText(),
    payee: { payCompany, payUser, payBank, payBankNo },
  }
}

/**
 * Takes the full amount from each credit line named, not a share. A payment of 140 over three
 * lines lowers the usable credit of all three by 140.
 */
export function pay(world: World, order: OutOrder, payment: Payment) {
  order.payment = payment
  for (const line of world.creditLines) if (payment.creditIds.includes(line.id)) spendCredit(line, payment.amount)
}

export const tooMuchRepaid = '回款金额不可大于订单金额或需回款额度'
/**
 * Nothing to repay is fine. Otherwise the limit is the smaller of the two: with a total of 1600
 * and a debt of 200, at most 200 can be repaid.
 */
export const canRepay = (debt: CreditLine | undefined, hkAmount: string | undefined, total: Amount) =>
  !hkAmount || (isFigure(hkAmount) && exact(hkAmount).lte(smallerOf(total, owed(debt))))

/** What both kinds of receipt do. Gives the reason of a refusal, which changes nothing. */
function settle(world: World, order: OutOrder, lines: OrderLine[], amount: number, fields: Fields) {
  const { seller, buyer } = order
  const { edInfo, hkAmount } = fields
  if (edInfo && order.payment) return '订单已生成付款单'
  const payment = edInfo ? factoryPaymentOf(world, buyer, edInfo, amount) : undefined
  // A text is the reason of a refusal, while a payment is an object.
  if (typeof payment === 'string') return payment
  if (hkAmount && order.hkAmount !== undefined) return '订单已回款'
  // The buyer is the grantor here and the seller the holder, so this is what the seller owes the
  // buyer.
  const debt = creditLineOf(world, buyer.id, seller.id)
  if (!canRepay(debt, hkAmount, amount)) return tooMuchRepaid
  // Last of the checks, so that no later one can refuse after `holdWeight` has run. Orders of
  // coded batteries skip it.
  const shortage = isOfBatteries(world, order) ? undefined : holdWeight(world, seller, lines, order.lines)
  if (shortage) return shortage

  // Nothing refuses from here on.
  if (payment) pay(world, order, payment)
  if (debt) repayCredit(debt, hkAmount)
  order.receipt = { lines, amount, hkAmount: hkAmount ? Number(hkAmount) : undefined, checkIn: checkInOf(fields) }
  // A car owner has no account to confirm with.
  if (seller.platform === 'CZ') completeOrder(world, order)
  else order.status = states.received
}

export const badLines = '旧电信息不完整'
export const noCheckIn = '请先打卡签到并上传照片'

/** The ordinary receipt of an open order. Gives the reason of a refusal. */
export function receive(world: World, order: OutOrder, fields: Fields, { userType }: Caller) {
  const sent = listField<PriceLine>(fields.priceInfo) ?? []
  const expected = (type?: string) => order.lines.find(line => line.og_goods_type === type)
  // Bad rows drop out here, which the comparison of lengths below then notices.
  const lines = sent.flatMap(row => lineOf(row, expected(row.goodsType)) ?? [])
  if (!sent.length || lines.length < sent.length) return badLines
  const { goodsPayPrice } = fields
  // Only the per-line settlement names an amount of its own.
  if (!isFigure(goodsPayPrice) || !(sent.some(isSettlement) || exact(goodsPayPrice).eq(amountOf(lines))))
    return '结算金额不正确'
  const cards = usedCards(order.cards, lines)
  if (cards.length && userType === 'FWS' && !checkInOf(fields)) return noCheckIn
  const problem = settle(world, order, lines, Number(goodsPayPrice), fields)
  if (problem || !order.cards.length) return problem
  // The reward is worked out again from what was received and the cards that were used. A reward
  // of 0 is stored as none.
  order.krqPrice = rewardOf(lines, cards.length, order.isKR) || undefined
  order.cards = order.cards.filter(card => cards.includes(card))
}

/** A transfer point's receipt of a centre's open order. Gives the reason of a refusal. */
export function receiveWeighed(world: World, order: OutOrder, fields: Fields) {
  const lines = weighedLines(listField<WeighedLine>(fields.goodsInfo) ?? [])
  if (!lines.length || lines.some(line => !line.og_goods_weight)) return badLines
  // The covered weight may shrink against the order but not grow: an order with 1.5 and 0.5 tonnes
  // covered allows 2 in all.
  if (couponWeight(lines) > couponWeight(order.lines)) return '电子券可用重量不足'
  if (order.krqPrice && !checkInOf(fields)) return noCheckIn
  // The amount is added up from the lines; this receipt takes no total from the form.
  return settle(world, order, lines, amountOf(lines), fields)
}

export const couponWeight = (lines: OrderLine[]) => sum(...lines.map(line => line.occ_weight)).toNumber()
