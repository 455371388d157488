import { problemOf } from '@/common/forms/checks'
import { exact, fixed, rounded, smallerOf, sum, type Amount } from '@/common/values/numbers'
import { hasDecimals, isDecimal, isEmpty, isNumber } from '../amounts'
import type { Figure, OutOrderLine } from '../orders/records'
import { above80, below80 } from '../orders/reward'
import type { OutOrderGoodsRow, ReceivingLine } from './records'

// A transfer point works in tonnes with five decimals, and sets its own price per tonne.

/** What the receiver can change on a line, and the subtotal that follows. */
export interface Entries {
  goodsWeigth: string
  payCityPrice: string
  goodsPrice: string
  og_goods_count?: Figure
}

export type EnteredLine = OutOrderGoodsRow & Entries

/** A line with its share of the order's coupons: tonnes and yuan. */
export type SplitLine = EnteredLine & { occWeigth: string; occPrice: string }

/** Yuan per coupon tonne, in the order in which the types use the coupons up. */
const couponCash = [
  [above80, 150],
  [below80, 120],
] as const

export const isCarBattery = (line: OutOrderLine) => couponCash.some(([type]) => type === line.og_goods_type)

const subtotalOf = ({ goodsWeigth, payCityPrice }: Omit<Entries, 'goodsPrice'>) =>
  isNumber(goodsWeigth) && isNumber(payCityPrice) ? fixed(exact(payCityPrice).times(exact(goodsWeigth))) : '--'

/** The entries as the seller expects them. */
export function entriesOf(row: OutOrderGoodsRow): Entries {
  const expected = {
    goodsWeigth: String(row.og_goods_weight ?? ''),
    payCityPrice: String(row.og_price ?? '').split('元')[0],
    og_goods_count: row.og_goods_count,
  }
  return { ...expected, goodsPrice: isEmpty(row.og_goods_price) ? subtotalOf(expected) : String(row.og_goods_price) }
}

/** After a weight or a price was typed: priced as typed, then the weight is cut. */
export const repriced = (entries: Entries): Entries => ({
  ...entries,
  goodsPrice: subtotalOf(entries),
  goodsWeigth: entries.goodsWeigth.replace(/^(-?\d+\.\d{5}).+$/, '$1'),
})

/** Spreads the order's coupon weight over its car batteries, the large ones first. */
export function splitCoupons(lines: EnteredLine[]): SplitLine[] {
  const split = lines.map(line => ({ ...line, occWeigth: '0', occPrice: '0' }))
  let left = sum(...lines.map(line => line.occ_weight))
  let ratio = exact(0)
  for (const [type, cash] of couponCash)
    for (const line of split.filter(line => line.og_goods_type === type)) {
      const weight = smallerOf(smallerOf(line.goodsWeigth, line.og_goods_weight), left)
      if (!exact(line.divide_ratio).eq(0)) ratio = exact(line.divide_ratio)
      if (weight.lte(0)) continue
      left = left.minus(weight)
      line.occWeigth = weight.toString()
      line.occPrice = rounded(weight.times(cash).times(ratio))
    }
  return split
}

/** What is no plain decimal does not count. */
export function totalsOf(lines: EnteredLine[], couponWeight: Amount) {
  const weightOf = (lines: EnteredLine[]) => sum(...lines.map(line => line.goodsWeigth).filter(isDecimal))
  return {
    totalWeight: fixed(weightOf(lines), 5),
    totalPrice: rounded(sum(...lines.map(line => line.goodsPrice).filter(isDecimal))),
    couponsUsed: smallerOf(weightOf(lines.filter(isCarBattery)), couponWeight).toString(),
  }
}

function checkLine({ payCityPrice: price, og_goods_count: count, goodsWeigth: weight }: Entries, counted: boolean) {
  return problemOf([
    [!price, '单价不可为空'],
    [!hasDecimals(price, 2), '单价只能是整数或2位小数'],
    [counted && isEmpty(count), '电池只数不可为空'],
    [counted && !/^\d+$/.test(String(count)), '电池只数只能是整数'],
    [isNumber(weight) && exact(weight).eq(0), '电池重量不可为空'],
    [!hasDecimals(weight, 5), '重量只能是整数或5位小数'],
  ])
}

/**
 * All lines are checked; the last failing one speaks.
 *
 * @param counted every line needs a battery count
 */
export function linesProblem(lines: EnteredLine[], counted: boolean) {
  const problems = lines.flatMap(line => {
    const text = checkLine(line, counted)
    return text ? (line.og_goods_type ?? '') + text : []
  })
  return problems.at(-1)
}

/** A line that uses coupons goes out as two: what they cover, then the rest, even when that is nothing. */
export function receivingLines(lines: SplitLine[]) {
  return lines.flatMap(({ og_goods_type, goodsWeigth, occWeigth, goodsPrice, payCityPrice, og_goods_count }) => {
    const part = (weight: Amount, status: ReceivingLine['status']): ReceivingLine => ({
      goodsType: og_goods_type ?? '',
      goodsWeigth: exact(weight).toNumber(),
      goodsPrice,
      payCityPrice,
      goodsCount: og_goods_count,
      status,
    })
    const rest = part(exact(goodsWeigth).minus(occWeigth), 1)
    return exact(occWeigth).gt(0) ? [part(occWeigth, 2), rest] : [rest]
  })
}
