import type { Maybe } from '@/common/requests/reply'

/** Backends send a number, its digits, or nothing. */
export type Figure = number | string | null

/** An out-order: old batteries on their way from a seller unit to a buyer unit. Weights are tonnes, amounts yuan. */
export interface OutOrderHeader {
  outId: string
  outNo?: string
  outStatus?: Figure
  outAddTime?: string
  outRemark?: string
  /** The seller. Its type is a platform code, or "CZ" for a car owner. */
  outRecycleId?: string
  outRecycleName?: string
  outRecycleAddress?: string
  outRecycleMobile?: string
  outRecycleType?: string
  /** The buyer. */
  outRecycleNetworkId?: string
  outRecycleNetworkName?: string
  outRecycleNetworkAddress?: string
  outRecycleNetworkMobile?: string
  /** 2: handed in against a purchase of new batteries. */
  outPurchaseType?: Figure
  /** These purchases, joined by ",". */
  purchaseOrderId?: Figure
  purchaseOrderStatus?: Figure
  /** The seller's account on the sales backend. */
  sfaUserId?: string
  outTotalWeight?: Figure
  outTotalPrice?: Figure
  outTotalActualWeight?: Figure
  outTotalActualPrice?: Figure
  /** The brand of the campaign cards: 1 the maker's own, 2 another. */
  isKR?: Figure
  /** The trade-in reward as the backend recorded it. */
  krqPrice?: Figure
  /** The part of the amount that repaid the seller's credit. */
  hkAmount?: Figure
  /** The check-in: its address, and the ids of its two kinds of photos, joined by ",". */
  qdAdder?: string
  xsdjImg?: string
  zfpzImg?: string
}

/** A row of the order lists. */
export interface OutOrderRow extends OutOrderHeader {
  receivingOrderStatus?: Figure
  /** "YYYY-MM", and that month's settled and unsettled amounts. */
  outAddMonth?: string
  monthTotalActualPrice?: Figure
  monthTotalPrice?: Figure
  /** The seller's platform, and the buyer's. */
  sysPlatform?: string
  outRecycleNetworkType?: string
  /** The picture of a car owner's payment code. */
  wxCodeImgId?: Figure
}

export interface OutOrderLine {
  og_goods_type?: string
  og_pay_type?: string
  /** The unit price with its unit, "8350元/吨"; empty when none was published. */
  og_price?: string | null
  /** Tonnes. */
  og_goods_weight?: Figure
  og_goods_num?: Figure
  og_goods_ah?: Figure
  og_goods_jbs?: Figure
  /** The line's amount. */
  og_goods_price?: Figure
  /** The unit that the batteries came from; only a transfer point's view has it. */
  recycleName?: string
}

/** The payment record of an order: what a credit line pays, on the buyer's behalf or to a car owner. */
export interface ReceivingOrder {
  order_status?: Figure
  amount?: Figure
  gcName?: string
  /** The factory's vouchers, joined by ",". */
  img_id?: string
  receipt_order_type?: string
  wx_code_img_id?: Figure
  /** The seller's account, where a factory pays it. */
  pay_company?: string
  pay_user?: string
  pay_bank?: string
  pay_bank_no?: string
  invoice_name?: string
  tax_number?: string
  bank_name?: string
  bank_account?: string
  invoice_address?: string
}

export interface CampaignWarrantyCard {
  warranty_id?: Figure
  warranty_no?: string
  warranty_time?: string
  reward_price?: Figure
}

export interface RecordInvoice {
  invoiceName?: string
  taxNumber?: string
  bankName?: string
  bankAccount?: string
  invoiceAddress?: string
  invoiceTel?: string
}

/** An order with its parts; those that the reply lacks are empty. */
export interface OutOrderDetail {
  order: OutOrderHeader
  goodsList: OutOrderLine[]
  receivingOrder: ReceivingOrder
  warrantyList: CampaignWarrantyCard[]
  recordInvoice: RecordInvoice
}

export type AsSent<Record> = { [Part in keyof Record]?: Maybe<Record[Part]> }

/** One line as a receipt or a new order sends it. */
export interface OutOrderPriceLine {
  goodsCount: Figure
  payTypeCount: Figure
  goodsType: string
  payType?: string
  /** Tonnes. */
  goodsWeigth: number
  payCityPrice?: string | null
  goodsPayPrice: Figure
}

/** One line as a settlement sends it. */
export interface SettlementLine {
  totalGoodsCount: string
  goodsPrice: Figure
  payPrice: string
  goodsType?: string
  payType?: string
}

/** The form fields of a receipt. */
export type OutOrderReceipt = {
  outId: string
  /** The sum of the lines; on the settlement page the amount as typed. */
  goodsPayPrice: number | string
  /** JSON of the `OutOrderPriceLine`s; on the settlement page of the `SettlementLine`s. */
  priceInfo: string
  /** JSON of what a factory pays. */
  edInfo?: string
  hkAmount?: string
}

export interface ReceiptResult {
  orderId?: string
  outNo?: string
  outInTime?: string
  /** Tonnes received. */
  count_zl?: Figure
}

/** What every creation of an order answers. */
export interface CreatedOrder {
  orderId?: string
  orderNo?: string
  addTime?: string
}
