import type { PagePath } from '@/app/registry'
import type { QueryValues } from '@/app/stack'
import { rounded, type Amount } from '@/common/values/numbers'
import { dayOf } from '../orderList/rules'
import type { ObtainedRow, ProviderRow, UsedRow } from './calls'

export const tonnes = (weight: Amount) => rounded(weight, 5)

/** One movement of coupons, as its row reads. */
interface CouponEntry {
  day: string
  /** The battery type, of obtained coupons. */
  type?: string
  weight: string
  /** What is left of obtained coupons, or what used ones brought. */
  outcome: string
  unit?: string
  target: [page: PagePath, query: QueryValues]
}

export interface CouponMonth {
  month: string
  summary: string
  entries: CouponEntry[]
}

/** A month stands where its first row does, takes its figures from that row, and gathers the later ones. */
function byMonth<Row>(rows: Row[], read: (row: Row) => CouponEntry & Omit<CouponMonth, 'entries'>) {
  const months = new Map<string, CouponMonth>()
  for (const { month, summary, ...entry } of rows.map(read)) {
    if (!months.has(month)) months.set(month, { month, summary, entries: [] })
    months.get(month)!.entries.push(entry)
  }
  return [...months.values()]
}

const outOrder = '/recycle/pages/JZZYDSale/orderDet'

export const obtainedMonths = (rows: ObtainedRow[]) =>
  byMonth(rows, row => ({
    month: row.addMonth ?? '',
    summary: `共获券${tonnes(row.goodsWeight)}吨，可用吨位${tonnes(row.canuseWeight)}吨`,
    day: dayOf(row.add_time),
    type: row.goods_type,
    weight: `获券${tonnes(row.goods_weight)}吨`,
    outcome: `剩余可用${tonnes(row.canuse_weight)}吨`,
    unit: row.record_name,
    target: [outOrder, { outId: row.out_id }],
  }))

export const usedMonths = (rows: UsedRow[]) =>
  byMonth(rows, row => ({
    month: row.addMonth ?? '',
    summary: `已使用${tonnes(row.couponWeigth)}吨，共兑现￥${rounded(row.couponPrice)}`,
    day: dayOf(row.to_add_time),
    weight: tonnes(row.tg_coupon_weigth),
    outcome: `￥${rounded(row.tg_coupon_price)}`,
    unit: row.to_factory_name,
    target: ['/recycle/pages/transAcc/transAccDet', { toId: row.to_id }],
  }))

export const providerMonths = (rows: ProviderRow[]) =>
  byMonth(rows, row => ({
    month: row.add_time?.slice(0, 7) ?? '',
    summary: `已使用${row.goodsWeight || 0}吨，共兑现￥${row.goodsPrice || 0}`,
    day: dayOf(row.add_time),
    weight: tonnes(row.goods_weight),
    outcome: `￥${rounded(row.goods_price)}`,
    unit: row.record_name,
    target: [outOrder, { outId: row.out_id }],
  }))
