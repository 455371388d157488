import type { Figure, OutOrderDetail, OutOrderLine } from '../orders/records'

/** One battery type of an order to a transfer point. */
export interface OutOrderGoodsRow extends OutOrderLine {
  /** Pieces; the detail's lines call them `og_goods_num`. */
  og_goods_count?: Figure
  /** The tonnes that electronic coupons cover, and the share of the coupon cash that is paid out. */
  occ_weight?: Figure
  divide_ratio?: Figure
}

/** A line as it was received. */
export interface ActualLine {
  /** The battery type. */
  goodsModel?: string
  goodsWeight?: Figure
  goodsCount?: Figure
  opgCityPrice?: Figure
  /** Coupon tonnes. */
  txjWeight?: Figure
}

/** An order to a transfer point. */
export interface TransferPointOrderDetail extends OutOrderDetail {
  goodsListInfo: ActualLine[]
  /** The coupon tonnes that the order is expected to use, and those it used. */
  cashCoupon: { occWeight?: Figure; usedWeight?: Figure }
}

/** One entry of a transfer point's `goodsInfo`. */
export interface ReceivingLine {
  goodsType: string
  /** Tonnes. */
  goodsWeigth: number
  /** The whole subtotal of the type, also where its weight is split over two entries. */
  goodsPrice: string
  /** Yuan per tonne. */
  payCityPrice: string
  goodsCount?: Figure
  /** 1 ordinary, 2 covered by coupons. */
  status: 1 | 2
}
