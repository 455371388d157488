import { sameCode } from '@/common/values/codes'
import { exact, fixed, rounded, smallerOf, sum } from '@/common/values/numbers'
import type { Figure } from '../orders/records'
import { above80, below80 } from '../orders/reward'
import { totalsOf, weightDecimals, type BatteryTypeGroup, type TransferStockLine } from './lines'

/** A seller's coupon tonnes with one buyer, and the seller's share of their cash. */
export interface CouponBalance {
  useWeight?: Figure
  freezeWeight?: Figure
  divide_ratio?: Figure
}

export interface CashCouponRow {
  goodsType: string
  /** Tonnes. */
  goodsWeigth: string | number
  divide_ratio: Figure
  /** Yuan. */
  dzqPrice: string | number
}

const yuanPerTonne = 120

export function usableTonnes({ useWeight, freezeWeight }: CouponBalance) {
  const left = exact(useWeight).minus(exact(freezeWeight))
  return left.gt(0) ? rounded(left, weightDecimals) : '0'
}

/** Shares the coupon tonnes between the two car battery types, the larger batteries first. */
export function couponShare(
  tonnes: Figure,
  divide_ratio: Figure,
  groups: Pick<BatteryTypeGroup, 'typeName' | 'weight'>[],
): CashCouponRow[] {
  let left = exact(tonnes)
  if (left.lte(0)) return []
  return [above80, below80].flatMap(goodsType => {
    const group = groups.find(({ typeName }) => typeName === goodsType)
    if (!group) return []
    const share = smallerOf(group.weight, left)
    left = left.minus(share)
    const cash = share.times(yuanPerTonne).times(exact(divide_ratio))
    return { goodsType, goodsWeigth: fixed(share, weightDecimals), divide_ratio, dzqPrice: fixed(cash, 5) }
  })
}

/** The rows of an order that uses no coupons although it could. */
export const unused = (rows: CashCouponRow[]) => rows.map(row => ({ ...row, goodsWeigth: 0, dzqPrice: 0 }))

export const sharedTonnes = (rows: CashCouponRow[]) => sum(...rows.map(row => row.goodsWeigth)).toString()

export const carriesCoupons = (line: TransferStockLine) => sameCode(line.hasCashCoupon, 1)

/** A transfer point's coupons came with its stock, and leave with it. */
export const carriedTonnes = (lines: TransferStockLine[]) =>
  rounded(totalsOf(lines.filter(carriesCoupons)).weight, weightDecimals)
