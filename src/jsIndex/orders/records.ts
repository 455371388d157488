type Code = string | number

export interface PointsOrderGoods {
  goodsMainImage?: string
  goodsName?: string
  skuInfo?: string
  gsSkuInfo?: string
  goodsIntegralPrice?: Code
  goodsCount?: Code
  /** Pieces that came back. */
  refundNum?: Code
}

/** An order in the lists. */
export interface PointsOrderRow {
  orderId: Code
  orderOutId?: string
  orderStatus?: Code
  orderStatusRemark?: string
  integralPrice?: Code
  integralDealerOrderGoodsList?: PointsOrderGoods[] | null
  integralDealerOrderDistribution?: { sendTime?: string } | null
}

/** An order by itself. */
export interface PointsOrderDetail {
  orderdto?: {
    orderOutId?: string
    orderNo?: string
    orderStatus?: Code
    orderStatusRemark?: string
    orderRemark?: string
    freightPrice?: Code
    integralPrice?: Code
    orderStartTime?: string
    orderEndTime?: string
    /** The owner's points account. */
    dealerId?: string
  } | null
  orderGoods?: PointsOrderGoods[] | null
  delivery?: {
    receiverName?: string
    receiverMobile?: string
    receiverState?: string
    receiverCity?: string
    receiverDistrict?: string
    receiverAddress?: string
  } | null
  distribution?: { sendTime?: string } | null
}

export const receiverPlace = ({ delivery }: PointsOrderDetail) =>
  [delivery?.receiverState, delivery?.receiverCity, delivery?.receiverDistrict, delivery?.receiverAddress].join('')

/** Exchanges of the mall, and prizes of the draws. */
export type PointsOrderPlatform = 'SELF' | 'DRAW'

/** The states in which an order waits for its owner. */
export const orderStates = { unpaid: 10, unsubmitted: 15, sent: 30 }

/** Where a sent order is. */
export interface OrderTrace {
  orderOutId?: string
  address?: string
  /** The tracking number. */
  nu?: string
  companyName?: string
  data?: { context?: string; time?: string }[] | null
}
