/*
 * Enters the orders of the batch forms and keeps the warranty cards that earn a reward on them.
 * addBatchOrder reads the lines, runs its checks one after the other, and only then adds the
 * order, pays and repays credit. A refusal comes back as a text, an accepted order as an object.
 * Cards collect per company through earnCampaignCard and stay free until an order holds them.
 */
import { exact, fixed } from '@/common/values/numbers'
import type { PricingMode } from '@/common/values/prices'
import type { OutOrderPriceLine } from '@/recycle/orders/records'
import { carBatteries, rewardOf, usedCards } from '@/recycle/orders/reward'
import { timeText, type World } from '../practice'
import { typeRows } from './catalogue'
import { creditLineOf, repayCredit } from './credit'
import { isFigure, listField } from './fields'
import {
  addOrder,
  amountOf,
  holdWeight,
  isIn,
  ordersOf,
  type OrderLine,
  type OutOrder,
  type WarrantyCard,
} from './orders'
import { badLines, canRepay, checkInOf, factoryPaymentOf, noCheckIn, pay, tooMuchRepaid } from './receipts'

declare module '../practice' {
  interface World {
    /** The warranty cards of the campaign by company, those on orders included. */
    campaignCards: Map<string, WarrantyCard[]>
  }
}

/** A company's cards that no order holds. */
export function freeCards(world: World, unitId: string) {
  // A void order does not count, so its cards become free again.
  const held = ordersOf(world, 'seller', unitId)
    .filter(order => !isIn(order, 'void'))
    .flatMap(order => order.cards.map(card => card.warranty_no))
  return (world.campaignCards.get(unitId) ?? []).filter(card => !held.includes(card.warranty_no))
}

/** Each card that a company issues counts in the campaign, by the size of its battery. */
export function earnCampaignCard({ campaignCards }: World, unitId: string, code: string, ah = 0) {
  // Below 80 Ah a card brings 5, from 80 on 8. Without a size ah is 0, so it brings 5.
  const card = { warranty_no: code, warranty_time: timeText(), reward_price: ah < 80 ? 5 : 8 }
  campaignCards.set(unitId, [...(campaignCards.get(unitId) ?? []), card])
}

function lineOf(sent: Partial<OutOrderPriceLine>): OrderLine | undefined {
  // payTypeCount means what payType says: it goes to og_goods_ah for AH, to og_goods_jbs for JB,
  // and is otherwise dropped.
  const { goodsType, payType, goodsWeigth, goodsCount, payTypeCount, payCityPrice, goodsPayPrice } = sent
  const isType = typeRows.some(row => row.typeName === goodsType)
  if (!isType || !payType || !payCityPrice || ![goodsWeigth, goodsPayPrice].every(isFigure)) return undefined
  return {
    og_goods_type: goodsType!,
    og_pay_type: payType as PricingMode,
    og_price: payCityPrice,
    og_goods_weight: exact(goodsWeigth).toNumber(),
    og_goods_num: Number(goodsCount) || '',
    og_goods_ah: payType === 'AH' ? Number(payTypeCount) : undefined,
    og_goods_jbs: payType === 'JB' ? Number(payTypeCount) : undefined,
    og_goods_price: fixed(goodsPayPrice),
  }
}

/** Enters the order of one of the two batch forms. Gives it, or the reason of a refusal, which changes nothing. */
export function addBatchOrder(
  world: World,
  parties: Pick<OutOrder, 'seller' | 'buyer' | 'madeBy'>,
  fields: Record<string, string>,
): OutOrder | string {
  const { seller, buyer, madeBy } = parties
  const { goodsInfo, outRemark = '', purchaseType, purchaseOrderId = '', edInfo, hkAmount } = fields
  const sent = listField<OutOrderPriceLine>(goodsInfo) ?? []
  const lines = sent.flatMap(row => lineOf(row) ?? [])
  // Unusable rows were left out above, so a shorter list means at least one was bad. The whole
  // order is then refused, not just that row.
  if (!sent.length || lines.length < sent.length) return badLines
  // Splitting an empty text gives one empty id, which the filter removes.
  const purchaseIds = purchaseOrderId.split(',').filter(Boolean)
  if (purchaseIds.some(id => !world.salesOrders.has(id))) return '换新订单不存在'

  const isKR = ([1, 2] as const).find(brand => String(brand) === fields.isKR)
  const checkIn = checkInOf(fields)
  // Only an order with isKR 1 or 2 that the buyer makes needs the check-in.
  if (isKR && madeBy === 'buyer' && !checkIn) return noCheckIn
  // Only worked out here; pay runs once the order exists. A text instead of a payment is the
  // reason of a refusal.
  const payment = edInfo ? factoryPaymentOf(world, buyer, edInfo, amountOf(lines)) : undefined
  if (typeof payment === 'string') return payment
  const debt = creditLineOf(world, buyer.id, seller.id)
  if (!canRepay(debt, hkAmount, amountOf(lines))) return tooMuchRepaid
  // The last step that can refuse. New checks belong above it, since the steps below already
  // change the world.
  const shortage = holdWeight(world, seller, lines)
  if (shortage) return shortage

  // Read before addOrder, while this order does not hold any cards yet. The reward counts the
  // smaller number: 6 car batteries with 4 free cards count as 4.
  const cards = buyer.platform === 'JZZYD' ? [] : freeCards(world, seller.id)
  const order = addOrder(world, {
    ...parties,
    lines,
    remark: outRemark,
    purchaseIds: purchaseType === '2' ? purchaseIds : undefined,
    isKR,
    cards: usedCards(cards, lines) as WarrantyCard[],
    krqPrice: rewardOf(lines, Math.min(carBatteries(lines), cards.length), isKR) || undefined,
    hkAmount: hkAmount ? Number(hkAmount) : undefined,
    checkIn,
  })
  if (payment) pay(world, order, payment)
  if (debt) repayCredit(debt, hkAmount)
  return order
}
