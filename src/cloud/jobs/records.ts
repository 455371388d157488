/** The jobs of the order cloud, as its distribute service sends them. Ids, states and amounts come as text. */

interface JobGoods {
  orderGoodsName?: string
  orderGoodsSpec?: string
  /** The count to deliver; the count ordered holds when it is empty. */
  sdSkuCount?: string | number
  orderNeedSendSumCount?: string | number
  orderGoodsMainPhoto?: string
  orderGoodsCount?: string | number
}

/** The customer and where the service is due. */
export interface JobReceiver {
  receiverName?: string
  receiverMobile?: string
  receiverState?: string
  receiverCity?: string
  receiverDistrict?: string
  receiverTown?: string
  receiverAddress?: string
  receiverLat?: string | number
  receiverLng?: string | number
}

/** Who holds a job, and how far it is. */
export interface JobHolder {
  dStatus?: string
  /** "2": an after-sales process holds the job. */
  dProcessStatus?: string
  /** "1": handed to a sub-provider. "2": assigned to a person. */
  dTransferStatus?: string
  dSubDealerId?: string
  subDealerContactMobile?: string
  dDistributeUserId?: string
  dDistributeUserMobile?: string
  dServiceTime?: string
  dAddTime?: string
  dAcceptTime?: string
  dDistributeTime?: string
  dArriveTime?: string
  dInstallTime?: string
  dInstallFinishTime?: string
}

/** One job of a list. */
export interface ListedJob extends JobReceiver, JobHolder {
  dId: string
  dOrderId?: string
  dOrderNo?: string
  dOrderOutId?: string
  dOrderRefundNo?: string
  storeChannel?: string
  orderSource?: string
  orderPlatform?: string
  /** "0" and "50": the trade is closed. */
  orderStatus?: string
  orderGoods?: JobGoods[]
  storeRemark?: string
  orderRemark?: string
  orderAddTime?: string
  contactTime?: string | null
  payType?: string | number
  deliveryType?: string
  refundAmount?: string | number
  adapterGoodsName?: string
  vehicleNo?: string
  vin?: string
  rescueName?: string
  rescueVehicleNo?: string
  cancleReson?: string
  completeType?: string | number
}

export interface JobOrder {
  orderId?: string
  lpOrderId?: string
  orderNo?: string
  orderOutId?: string
  orderPlatform?: string
  storeChannel?: string
  orderSource?: string
  orderStatus?: string
  orderTimeType?: string | number
  payType?: string | number
  orderPayment?: string | number
  orderStartTime?: string
  contactTime?: string | null
  deliveryType?: string
  dStatus?: string
  dServiceTime?: string
  orderRemark?: string
  storeRemark?: string
}

export interface OrderRescue {
  orderId?: string
  adapterGoodsName?: string
  adapterGoodsPrice?: string | number
  vehicleNo?: string
  vin?: string
  rescueName?: string
  rescueVehicleNo?: string
  completeType?: string | number
  payStatus?: string
  reporterName?: string
  reporterPhone?: string
  changeBatteryStartTime?: string
  changeBatteryFinishTime?: string
  /** File ids of the photos. */
  imgBill?: string
  imgVehicle?: string
  imgVin?: string
  imgPart?: string
  imgWhole?: string
  imgBoard?: string
  imgCard?: string
  imgPayment?: string
  imgBattery?: string
  imgOther?: string
  [field: string]: string | number | null | undefined
}

/** One job in full. */
export interface FullJob {
  orderInfo?: JobOrder
  tradeDistributeInfo?: JobHolder & {
    dShipPrice?: string | number
    dExt1?: string | number
    dExt6?: string
    dHhJxsId?: string
    soSettlementPrice?: string | number
    terminalSettlementPrice?: string | number
    distributeSettlementTotalprice?: string | number
    adjustSettlementPrice?: string | number
  }
  orderDeliveryInfo?: JobReceiver
  /** The service address once it was changed, in one text. */
  TradeDistributeDelivery?: {
    deliveryId?: string
    receiverAddress?: string
    receiverLat?: string | number
    receiverLng?: string | number
  } | null
  orderGoodsList?: {
    goodsName?: string
    gsSkuInfo?: string
    orderNeedSendSumCount?: string | number
    refundedGoodsNum?: string | number
    sdSkuCount?: string | number
  }[]
  orderRefundPayment?: string | number
  hhdOrder?: Record<string, string | number | null> | null
  hhdGoods?: { fgk_goods_sku?: string; fgk_goods_name?: string }[]
  settlementOrder?: { soShipType?: string | number; soShipPrice?: string | number; sxbtPrice?: string | number } | null
  tradeOrderDistribution?: { shopName?: string; shopPhone?: string; installPhoto?: string[] } | null
  totalOldPrice?: string | number
  orderRescue?: OrderRescue | null
}

/** Why a rescue is refused or cancelled, by who asks and how far it is. */
export type RescueReasons = Partial<
  Record<
    'RESCUE_REFUSE_OPT1' | 'RESCUE_REFUSE_OPT2' | 'RESCUE_CANCLE_OPT2' | 'RESCUE_CANCLE_OPT3' | 'RESCUE_CANCLE_OPT4',
    { d_name: string }[]
  >
>
