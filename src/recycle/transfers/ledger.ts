/*
 * Groups an order's goods lines by battery type with their sums, and turns settled lines into
 * labelled rows of text for a settlement. Both add up through `plainSum`, so a value that is not a
 * plain number is left out of a sum.
 */
import { sameCode } from '@/common/values/codes'
import { exact, fixed, rounded, sum, type Amount } from '@/common/values/numbers'
import { listIn } from '@/common/requests/reply'
import { isEmpty } from '../amounts'
import { plainSum } from './figures'
import type { TransferGoodsLine, TransferOrderRecord, TransferSettlementLine } from './records'

export const hasCoupon = (line: TransferGoodsLine) => sameCode(line.hasCashCoupon, 1)

/** An order's lines by type, with the warranty cards and the coupon tonnes on them. */
export function ledgerOf(lines: TransferGoodsLine[], typeNames: string[]) {
  // Groups follow the order of `typeNames`, and a type without lines gives an empty array, which
  // `flatMap` drops. A line of a type not named there is in no group, though its cards and coupon
  // tonnes still count.
  const groups = typeNames.flatMap(typeName => {
    const own = lines.filter(line => line.tgGoodsType === typeName)
    const weight = plainSum(own.map(line => line.tgGoodsWeight))
    return own.length ? { typeName, lines: own, weight, amount: plainSum(own.map(line => line.tgGoodsPrice)) } : []
  })
  const all = lines.flatMap(line => listIn(line.warrantList))
  // Keyed by id, a card found on two lines counts once. A card without an id is its own key, so
  // two such cards stay apart.
  const cards = [
    ...new Map(all.map(card => [isEmpty(card.warranty_id) ? card : String(card.warranty_id), card])).values(),
  ]
  return { groups, cards, couponWeight: plainSum(lines.filter(hasCoupon).map(line => line.tgGoodsWeight)) }
}

export type LedgerGroup = ReturnType<typeof ledgerOf>['groups'][number]

type Figures = Pick<TransferOrderRecord, 'toFines' | 'toAllowance' | 'edhk'>
type Row = [label: string, text: string]

/** What a settlement comes to: the total first, what is left to pay last. */
export function settlementTotals({ toFines, toAllowance, edhk }: Figures, lines: TransferSettlementLine[]): Row[] {
  const goods = rounded(plainSum(lines.map(line => line.tgTotalPrice)))
  const coupons = rounded(plainSum(lines.map(line => line.tgCouponPrice)))
  // Goods 1000, coupons 50 and subsidy 20 less a fine of 30 make 1040; a repayment of 200 leaves
  // 840.00 for the last row.
  const total = rounded(sum(goods, coupons, toAllowance).minus(exact(toFines)))
  const unlessZero = (label: string, amount: Amount, sign = ''): Row[] =>
    exact(amount).eq(0) ? [] : [[label, `${sign}￥${amount}`]]
  return [
    ['合计', `￥${total}`],
    ...unlessZero('旧电金额', goods),
    ...unlessZero('提现金额', coupons),
    ...unlessZero('混装电池罚款', toFines, '-'),
    ...unlessZero('联单补贴', toAllowance),
    ...(isEmpty(edhk) ? [['额度回款金额', '￥0'] as Row] : unlessZero('额度回款金额', edhk)),
    ['需付转运点金额', `￥${fixed(exact(total).minus(exact(edhk)))}`],
  ]
}
