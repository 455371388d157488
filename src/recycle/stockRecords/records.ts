import { isOneOf, sameCode } from '@/common/values/codes'
import { fixed, sum } from '@/common/values/numbers'
import { listIn, type Maybe } from '@/common/requests/reply'
import type { Figure } from '../orders/records'

/** The stock of one battery type. */
export interface StockTotalRow {
  goods_type?: string
  /** Kilograms. */
  totalWeight?: Figure
  /** Tonnes. */
  totalInvenotryWeight?: Figure
}

export const StockBillType = { in: '1', out: '2', addition: '3' } as const
export const StockPurchaseType = { tradeIn: '2', plain: '1' } as const

/** One movement into or out of stock. */
export interface StockBillRow {
  /** Whom the batteries came from, or went to. */
  invbHsName?: string
  invArrivalDate?: string
  invbType?: number | string
  /** Tonnes. */
  invbGoodsWeight?: Figure
  invbGoodsType?: string
  invPurchaseType?: number | string
}

interface MonthTotals {
  date?: string
  totalWeightIn?: Figure
  totalWeightOut?: Figure
}

export interface StockBillMonth {
  totalByMonth?: Maybe<MonthTotals>
  goodsManagerBillList?: Maybe<StockBillRow[]>
}

/** A row without `totalWeight` shows its tonnes, but adds none. */
export const grandTotal = (rows: StockTotalRow[]) =>
  fixed(sum(...rows.filter(row => row.totalWeight).map(row => row.totalInvenotryWeight)))

const recordCap = 400

/** The months up to the one that passes the cap, and one more. */
export function cappedMonths(months: StockBillMonth[]) {
  let count = 0
  const passed = months.findIndex(month => (count += listIn(month.goodsManagerBillList).length) > recordCap)
  return passed < 0 ? months : months.slice(0, passed + 2)
}

export type BillLine = { month: MonthTotals } | { bill: StockBillRow }

/** Headings and records in one run, as a virtual list needs them. */
export const linesOf = (months: StockBillMonth[]) =>
  months.flatMap((month): BillLine[] => [
    { month: month.totalByMonth || {} },
    ...listIn(month.goodsManagerBillList).map(bill => ({ bill })),
  ])

/** An addition has a sign only among the records of all types. */
export function signOf({ invbType }: StockBillRow, allTypes: boolean) {
  if (sameCode(invbType, StockBillType.out)) return '-'
  return isOneOf(invbType, StockBillType.in, ...(allTypes ? [StockBillType.addition] : [])) ? '+' : ''
}
