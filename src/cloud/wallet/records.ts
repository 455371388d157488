import type { Amount } from '@/common/values/numbers'
import type { FullJob } from '@/cloud/jobs/records'

// What the order cloud owes a dealer for its deliveries.

/** The bill of one period. */
export interface MonthBill {
  dedId?: string | number
  /** The id of its total, which a confirmation names. */
  dtId?: string | number
  /** The period, in words. */
  dedTime?: string
  dtMoney?: Amount
  dtStatus?: string | number
  payType?: string | number
  creatDate?: string
  refundCountd?: string | number
  refundMoney?: Amount
  noSettlementDdCount?: string | number
}

/** The orders of a bill taken together. */
export interface MonthOrderCount {
  yearMonth?: string
  orderCount?: string | number
  orderSum?: Amount
}

export interface MonthBillOrderRow {
  distributeId?: string | number
  /** 1 a delivery, 2 a return. */
  ddOrderType?: string | number
  ddOrderNo?: string
  ddOutOrderId?: string
  storeChannel?: string
  ddMoney?: Amount
  orderStartTime?: string
}

export interface SettlementTotals {
  orderTotalSum?: Amount
  orderTotalCount?: string | number
}

export interface SettlementMonthRow {
  /** As it is shown. */
  yearMonth?: string
  /** As it is sent. */
  yearMonthTime?: string
  orderCount?: string | number
  orderSettlementSum?: Amount
}

export interface SettlementOrderRow {
  dId?: string | number
  /** 1 a delivery, 2 a return. */
  dType?: string | number
  orderNo?: string
  orderOutId?: string
  storeChannel?: string
  soActualSettlementPrice?: Amount
  /** 3: settled. */
  soStatus?: string | number
  orderStartTime?: string
}

/** What was settled for one order. */
export interface SettlementDetail {
  so_status?: string | number
  ddStatus?: string | number
  soSettlementPrice?: Amount
  soShipPrice?: Amount
  ssPrice?: Amount
  wmMoney?: Amount
  oldMoney?: Amount
  ddMoney?: Amount
  dedTime?: string
}

/** A delivery order with the prices of its goods. */
export interface DeliveryOrderDetail extends Omit<FullJob, 'orderGoodsList'> {
  orderGoodsList?: {
    goodsMainImage?: string
    goodsName?: string
    skuInfo?: string
    goodsPrice?: Amount
    settlementPrice?: Amount
    orderNeedSendSumCount?: string | number
    refundedGoodsNum?: string | number
  }[]
}
