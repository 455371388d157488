import { exact, fixed, rounded, sum, type Amount } from '@/common/values/numbers'
import { isDecimal } from '../amounts'
import type { Figure, OutOrderLine } from './records'

/** A line as a page works on it: weights are shown and typed in kilograms. */
export interface WorkingLine extends OutOrderLine {
  goodsWeigth: string
  /** The kilograms of this type that the seller may still sell; unset where no stock is kept. */
  goodsCanuse?: string
}

export const kilograms = (tonnes: Amount) => exact(tonnes).times(1000)
export const tonnes = (kilograms: Amount) => exact(kilograms).div(1000)

/** Tonnes as a question tells them. */
export const bothUnits = (weight: Amount) => `${kilograms(weight).toString()}千克（${rounded(weight, 5)}吨）`

export function workingLine(line: OutOrderLine): WorkingLine {
  const weight = kilograms(line.og_goods_weight)
  return { ...line, goodsWeigth: weight.eq(0) ? '' : fixed(weight) }
}

/** Cuts a typed weight after two decimals; any other text stays as it is. */
export const cutWeight = (text: string) => text.replace(/^(-?\d+\.\d\d).+$/, '$1')

/** @param countsAll every line needs a battery count, not only those priced by pieces */
export const needsCount = (mode: string | undefined, countsAll: boolean) => countsAll || mode === 'ZS'

/** What the pricing mode counts: tonnes, ampere-hours, plates or pieces. */
export function quantityOf(line: WorkingLine) {
  const counts: Record<string, Figure | undefined> = {
    AH: line.og_goods_ah,
    JB: line.og_goods_jbs,
    ZS: line.og_goods_num,
  }
  return line.og_pay_type === 'ZL' ? tonnes(line.goodsWeigth) : exact(counts[line.og_pay_type ?? ''])
}

/** The amount with two decimals at the line's own price text; empty without one. */
export const amountOf = (line: WorkingLine) =>
  line.og_price ? fixed(exact(String(line.og_price).split('元')[0]).times(quantityOf(line))) : ''

/** The line after an input on a receipt: the weight is cut first, then priced. */
export function reworked(line: WorkingLine): WorkingLine {
  const cut = { ...line, goodsWeigth: cutWeight(line.goodsWeigth) }
  return { ...cut, og_goods_price: amountOf(cut) }
}

/** The total weight in tonnes and the total amount; what is no plain decimal does not count. */
export function totalsOf(lines: WorkingLine[]) {
  return {
    weight: tonnes(sum(...lines.map(line => line.goodsWeigth).filter(isDecimal))),
    amount: sum(...lines.map(line => line.og_goods_price).filter(isDecimal)),
  }
}

export interface StockRow {
  goods_type?: string
  /** Tonnes that no order holds. */
  goods_canuse_weight?: Figure
}

/**
 * The kilograms of a type that a seller may still sell. The lines of the order at hand count too, since it holds its
 * weight already. Nothing when there is no stock row at all: then no weight is checked.
 */
export function usableStock(type: string | undefined, stock: StockRow[], held: OutOrderLine[] = []) {
  if (!stock.length) return undefined
  const row = stock.filter(row => row.goods_type === type).at(-1)
  if (!row) return '0'
  const own = held.filter(line => line.og_goods_type === type).map(line => line.og_goods_weight)
  return kilograms(sum(row.goods_canuse_weight, ...own)).toString()
}
