import { sameCode } from '@/common/values/codes'
import { serverTime } from '@/common/values/dates'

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

export type PointsOrderChange = 'cancel' | 'pay' | 'receive'
export type PointsOrderStep = PointsOrderChange | 'submit' | 'trace'

/** Where a sent order is. */
export interface LogisticsInfo {
  orderOutId?: string
  address?: string
  /** The tracking number. */
  nu?: string
  companyName?: string
  data?: { context?: string; time?: string }[] | null
}

const month = 30 * 86_400_000

export const wasSentLately = (sendTime: string | undefined, now = Date.now()) => serverTime(sendTime) + month > now

/** What its own page offers for an order. */
export function changesOf(state: Code | undefined): PointsOrderChange[] {
  if (sameCode(state, 10)) return ['cancel', 'pay']
  return sameCode(state, 30) ? ['receive'] : []
}

/** What can be done with an order of a list, in the order of its buttons. */
export function stepsOf({ orderStatus, integralDealerOrderDistribution: sent }: PointsOrderRow): PointsOrderStep[] {
  if (sameCode(orderStatus, 15)) return ['submit']
  const changes = changesOf(orderStatus)
  return !sameCode(orderStatus, 10) && wasSentLately(sent?.sendTime) ? ['trace', ...changes] : changes
}
