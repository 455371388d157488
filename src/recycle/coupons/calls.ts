import { dataOf, listIn, rowsOf, type Maybe } from '@/common/requests/reply'
import { companyId } from '@/common/session/recyclingAccount'
import { callOrders } from '../orders/calls'
import type { Figure } from '../orders/records'

// Weights are tonnes. Every row repeats the figures of its month, under the names in camel case.

interface TransferPointTotals {
  allWeight?: Figure
  canuseWeight?: Figure
  occWeight?: Figure
}

/** Coupons that a transfer point got with an out-order. */
export interface ObtainedRow {
  addMonth?: string
  goodsWeight?: Figure
  canuseWeight?: Figure
  add_time?: string
  goods_type?: string
  goods_weight?: Figure
  canuse_weight?: Figure
  record_name?: string
  out_id?: string
}

/** Coupons that a transfer point cashed with a transfer order. */
export interface UsedRow {
  addMonth?: string
  couponWeigth?: Figure
  couponPrice?: Figure
  to_add_time?: string
  tg_coupon_weigth?: Figure
  tg_coupon_price?: Figure
  to_factory_name?: string
  to_id?: string
}

interface ProviderTotals {
  canUseWeight?: Figure
  usedWeight?: Figure
  occWeight?: Figure
  /** Expires within seven days. */
  gqWeight?: Figure
}

/** Coupons that a provider cashed with an out-order. */
export interface ProviderRow {
  goodsWeight?: Figure
  goodsPrice?: Figure
  add_time?: string
  goods_weight?: Figure
  goods_price?: Figure
  record_name?: string
  out_id?: string
}

const ask = <Data>(operation: string) => callOrders<Data>(operation, { recordId: companyId() })

export const readTransferPointTotals = async () => dataOf(await ask<TransferPointTotals>('queryCashCoupon')) ?? {}
export const readObtained = async () => rowsOf(await ask<ObtainedRow[]>('queryCashCouponHJ'))
export const readUsed = async () => rowsOf(await ask<UsedRow[]>('queryCashCouponSY'))

export async function readProviderCoupons() {
  const data = dataOf(
    await ask<{ fwsCashCoupon?: Maybe<ProviderTotals>; list?: Maybe<ProviderRow[]> }>('queryCashCouponFWSSY'),
  )
  return { totals: data?.fwsCashCoupon || {}, list: listIn(data?.list) }
}
