import { cutTo, exact, fixed, sum } from '@/common/values/numbers'
import type { PriceRuleRow } from '@/common/values/prices'
import type { Maybe } from '@/common/requests/reply'
import { hasDecimals, isEmpty, isNumber, isPlainNumber } from '../amounts'
import type { CampaignWarrantyCard, Figure } from '../orders/records'
import { priceFor } from '../prices/prices'
import { plainSum } from '../transfers/figures'
import type { TransferGoodsLine } from '../transfers/records'

/** Batteries of one type from one recycling channel, as the stock lists them. */
export interface StockLineRow {
  goodsId?: string
  goodsType?: string
  goodsSaleRecordName?: string
  /** Tonnes. */
  goodsCanuseWeight?: Figure
  goodsReceiverTime?: string
  /** 3: from a trade-in. */
  goodsSource?: Figure
  hasCashCoupon?: Figure
  cashCouponId?: Figure
  /** The reward that the provider advanced to the shop. Such a line is sold whole. */
  ltqPrice?: Figure
  warrantList?: Maybe<CampaignWarrantyCard[]>
}

/** A stock line with what an order takes of it. */
export interface TransferStockLine extends StockLineRow {
  /** Tonnes, as typed. */
  outBat: string
  /** Yuan for a tonne. */
  gpPrice?: Figure
  /** The amount; "--" without a price, empty when the weight is no number. */
  priceBat: string
  /** Absent on a stored order's line until one is typed. */
  goodsCount?: string
  /** The warranty cards that it takes. */
  usewarr: CampaignWarrantyCard[]
  /** Whose price, and of which day, it carries. */
  pricedFor?: string
}

export interface LineRules {
  /** The short form and its list: three decimals, which are not cut, and an amount also without a price. */
  short?: boolean
  /** Every line needs a count. */
  needsCount?: boolean
  /** A provider sells to a transfer point: the count follows from the weight. */
  countFollowsWeight?: boolean
}

export const noPrice = '--'
export const weightDecimals = 5
const batteriesPerTonne = 50

export const cutWeight = (text: string) => text.replace(/^(\d*\.\d{5})\d+$/, '$1')
export const hasAdvance = (line: StockLineRow) => !exact(line.ltqPrice).eq(0)

/** All that can be taken of a line. */
export const wholeStock = (line: StockLineRow) => cutTo(line.goodsCanuseWeight, weightDecimals)

function amountOf({ gpPrice, outBat }: TransferStockLine, { short }: LineRules) {
  if (!short && exact(gpPrice).eq(0)) return noPrice
  return isNumber(outBat) ? fixed(exact(gpPrice).times(exact(outBat))) : ''
}

const countOf = (tonnes: string) =>
  exact(tonnes).gt(0) ? String(Math.ceil(exact(tonnes).times(batteriesPerTonne).toNumber())) : ''

/** The line with another weight, and all that follows from it. */
export function withWeight(line: TransferStockLine, outBat: string, rules: LineRules): TransferStockLine {
  const weighed = { ...line, outBat }
  return {
    ...weighed,
    priceBat: amountOf(weighed, rules),
    ...(rules.countFollowsWeight && { goodsCount: countOf(outBat) }),
  }
}

export function withPrice(line: TransferStockLine, prices: PriceRuleRow[], rules: LineRules): TransferStockLine {
  const priced = { ...line, gpPrice: priceFor(line.goodsType, prices)?.gpPrice || 0 }
  return { ...priced, priceBat: amountOf(priced, rules) }
}

/** "1." and "01" pass the checks but enter no sum: they are written out before the totals are confirmed. */
export const withPlainWeight = (line: TransferStockLine): TransferStockLine =>
  isPlainNumber(line.outBat) || !hasDecimals(line.outBat, weightDecimals)
    ? line
    : { ...line, outBat: exact(line.outBat).toString() }

export const storedLine = (line: TransferGoodsLine): TransferStockLine => ({
  goodsId: line.tgGoodsId,
  goodsType: line.tgGoodsType,
  goodsSaleRecordName: line.goodsSaleRecordName,
  goodsCanuseWeight: line.goodsCanuseWeight,
  outBat: String(line.tgGoodsWeight ?? ''),
  priceBat: isEmpty(line.tgGoodsPrice) ? noPrice : String(line.tgGoodsPrice),
  usewarr: [],
})

/** Lines that stand on the form already keep what was entered there. */
export const newAmong = (picked: TransferStockLine[], lines: TransferStockLine[]) =>
  picked.filter(({ goodsId, goodsType }) =>
    lines.every(line => line.goodsType !== goodsType || String(line.goodsId) !== String(goodsId)),
  )

/** Tonnes and yuan; what is no plain number stays out. */
export function totalsOf(lines: TransferStockLine[], { short }: LineRules = {}) {
  const weights = lines.map(line => line.outBat).filter(text => (short ? hasDecimals(text, 3) : isPlainNumber(text)))
  return {
    weight: sum(...weights).toString(),
    amount: plainSum(lines.map(line => line.priceBat)).toString(),
  }
}

export interface BatteryTypeGroup extends ReturnType<typeof totalsOf> {
  typeName: string
  lines: TransferStockLine[]
}

/** One group for each battery type, empty ones too. A line of an unknown type is in none. */
export const groupsOf = (types: string[], lines: TransferStockLine[], rules: LineRules = {}): BatteryTypeGroup[] =>
  types.map(typeName => {
    const own = lines.filter(line => line.goodsType === typeName)
    return { typeName, lines: own, ...totalsOf(own, rules) }
  })
