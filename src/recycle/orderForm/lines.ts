import { problemOf } from '@/common/forms/checks'
import { exact, fixed, rounded, type Amount } from '@/common/values/numbers'
import { priceText, type PriceRuleRow } from '@/common/values/prices'
import { isCount, isDecimal, isEmpty } from '../amounts'
import {
  amountOf,
  cutWeight,
  kilograms,
  needsCount,
  quantityOf,
  tonnes,
  totalsOf as totalsOfOrder,
  type WorkingLine,
} from '../orders/lines'
import { countChecks, lastLineProblem } from '../orders/receipt'
import type { OutOrderPriceLine } from '../orders/records'
import { priceFor } from '../prices/prices'

/** One line of an order form, its figures as typed. */
export interface OldBatteryLine {
  id: number
  goodsType: string
  payType: string
  /** "8350元/吨". */
  payCityPrice: string
  /** Plates or ampere-hours. */
  payTypeCount: string
  goodsCount: string
  /** Kilograms. */
  goodsWeigth: string
  /** The subtotal; empty without a price. */
  goodsPayPrice: string
}

export type LineEntry = Partial<Pick<OldBatteryLine, 'payTypeCount' | 'goodsCount' | 'goodsWeigth'>>

export const emptyLine = (id: number): OldBatteryLine => ({
  id,
  goodsType: '',
  payType: '',
  payCityPrice: '',
  payTypeCount: '',
  goodsCount: '',
  goodsWeigth: '',
  goodsPayPrice: '',
})

/**
 * The line under the names that the arithmetic of stored orders knows.
 *
 * @param countsAll every line needs a battery count, not only those priced by pieces
 */
export const asOrderLine = (line: OldBatteryLine, countsAll = false): WorkingLine => ({
  og_goods_type: line.goodsType,
  og_pay_type: line.payType,
  og_price: line.payCityPrice,
  og_goods_num: needsCount(line.payType, countsAll) ? line.goodsCount : '',
  og_goods_ah: line.payTypeCount,
  og_goods_jbs: line.payTypeCount,
  og_goods_price: line.goodsPayPrice,
  goodsWeigth: line.goodsWeigth,
})

export function priceOf({ goodsType }: OldBatteryLine, prices: PriceRuleRow[]) {
  const row = goodsType ? priceFor(goodsType, prices) : undefined
  if (row && !isEmpty(row.gpPrice)) return { payType: row.gpSaleRuleCode ?? '', payCityPrice: priceText(row) }
}

/** The line at the present price of its type. The subtotal is that of the weight as typed, which is cut afterwards. */
export function workedOut(line: OldBatteryLine, prices: PriceRuleRow[]): OldBatteryLine {
  const price = priceOf(line, prices)
  const priced = { ...line, ...price }
  // Plates are no ampere-hours.
  if (priced.payType !== line.payType) priced.payTypeCount = ''
  return {
    ...priced,
    goodsPayPrice: price ? amountOf(asOrderLine(priced)) : '',
    goodsWeigth: cutWeight(line.goodsWeigth),
  }
}

/** How the subtotal comes about, "2.1 × 60安时": ampere-hours and plates are those of all batteries together. */
export function subtotalText(line: OldBatteryLine) {
  const [price, unit = ''] = line.payCityPrice.split('元/')
  return `${price} × ${quantityOf(asOrderLine(line)).toString()}${unit}`
}

export function withType(line: OldBatteryLine, goodsType: string, prices: PriceRuleRow[]) {
  const typed = { ...line, goodsType }
  return workedOut(priceOf(typed, prices) ? typed : { ...typed, payType: '', payCityPrice: '' }, prices)
}

/** Kilograms and yuan. */
export function totalsOf(lines: OldBatteryLine[]) {
  const { weight, amount } = totalsOfOrder(lines.map(line => asOrderLine(line)))
  return { allWeight: kilograms(weight).toString(), allPrice: amount.toString() }
}

export type Totals = ReturnType<typeof totalsOf>

/** The kilograms of a type that the seller has; nothing where it keeps no stock. */
export type StockOf = (type: string) => Amount

function checkLine(line: OldBatteryLine, countsAll: boolean, stock: Amount) {
  const { payType, goodsCount, goodsWeigth } = line
  const counted = needsCount(payType, countsAll)
  return problemOf([
    [!line.goodsType, '数据中未选择电池类型'],
    [!line.payCityPrice, '数据中电池类型暂未维护价格，请选择其他有价格的类型'],
    ...countChecks(asOrderLine(line, countsAll), countsAll),
    [counted && !isCount(goodsCount), '只数只能是整数'],
    [!isDecimal(goodsWeigth), '数据中未填写重量'],
    [stock !== undefined && exact(goodsWeigth).gt(exact(stock)), '重量大于可用库存'],
    [!line.goodsPayPrice, '数据中暂无小计金额'],
  ])
}

export const linesProblem = (lines: OldBatteryLine[], countsAll: boolean, stockOf?: StockOf) =>
  lastLineProblem(lines, line => checkLine(line, countsAll, stockOf?.(line.goodsType)))

/** The backend reads the keys in this order. */
function sentLine(line: OldBatteryLine, countsAll: boolean): OutOrderPriceLine {
  const { goodsType, payType, payTypeCount, goodsCount, payCityPrice, goodsPayPrice } = line
  const goodsWeigth = tonnes(line.goodsWeigth).toNumber()
  return {
    goodsCount: needsCount(line.payType, countsAll) ? goodsCount : 0,
    payTypeCount: { JB: payTypeCount, AH: payTypeCount, ZS: goodsCount, ZL: goodsWeigth }[payType] ?? 0,
    goodsType,
    payType,
    goodsWeigth,
    payCityPrice,
    goodsPayPrice,
  }
}

export const goodsInfoOf = (lines: OldBatteryLine[], countsAll: boolean) =>
  JSON.stringify(lines.map(line => sentLine(line, countsAll)))

/** @param usesCards the form whose order uses campaign cards: each of the two has words of its own for that */
export function questionOf({ allWeight, allPrice }: Totals, usesCards?: 'sale' | 'collection') {
  const ends = {
    none: `合计￥${rounded(allPrice)}确认提交？`,
    sale: `合计￥${fixed(allPrice)}，确定提交?`,
    collection: `合￥${fixed(allPrice)}?`,
  }
  return `旧电共${allWeight}千克（${rounded(tonnes(allWeight), 5)}吨），${ends[usesCards ?? 'none']}`
}
