import type { Maybe } from '@/common/requests/reply'
import type { CampaignWarrantyCard, Figure } from '../orders/records'

/** A load of old batteries on its way from a shipping unit to a factory. Weights are tonnes, amounts yuan. */
export interface TransferOrderRow {
  toId: string
  toNo?: string
  toStatsu?: Figure
  toAddTime?: string
  /** The shipper. */
  toRecycleName?: string
  toRecycleAddress?: string
  toFactoryName?: string
  toFactoryAddress?: string
  toTransportDriverName?: string
  /** The vehicle's plate. */
  toTransportDriverNo?: string
  /** As expected. */
  toTotalWeight?: Figure
  toTotalPrice?: Figure
  /** As settled. */
  toTotalActualWeight?: Figure
  toTotalActualPrice?: Figure
  toTransportDeliverStartTime?: string
  /** Minutes, once the transport is over. */
  toTransportDeliverLength?: Figure
}

/** The order as it is read alone. */
export interface TransferOrderRecord extends TransferOrderRow {
  /** The day on which the shipper reported the delivery to the factory. */
  toExceptDate?: string
  /** The factory's kind; see `selfOperated`. */
  recordEnterpriseProperties?: string
  /** The delivery slips: files of the order server, joined by ",". */
  toWbImg?: string
  /** The payee. */
  toReceiverName?: string
  toRemark?: string
  toZyNo?: string
  toFactoryId?: string
  toFactoryMobile?: string
  toRecycleMobile?: string
  /** The subsidy for the manifest, and the fine for mixed batteries. */
  toAllowance?: Figure
  toFines?: Figure
  /** The repayment of credit that the settlement covers. */
  edhk?: Figure
  /** What the coupons brought the transfer point and the provider. */
  newCashCouponZyd?: Maybe<{ usedPriceZyd?: Figure; usedPriceFws?: Figure }>
}

/** What an order takes of one stock line. */
export interface TransferGoodsLine {
  /** The stock line, and the tonnes of it that this order could take. */
  tgGoodsId?: string
  goodsCanuseWeight?: Figure
  tgGoodsType?: string
  tgGoodsWeight?: Figure
  tgGoodsCount?: Figure
  /** The line's amount. */
  tgGoodsPrice?: Figure
  /** Whom the batteries were collected from. */
  goodsSaleRecordName?: string
  hasCashCoupon?: Figure
  warrantList?: Maybe<CampaignWarrantyCard[]>
  tgGoodsNo?: string
  tgGoodsBrand?: string
  tgGoodsModel?: string
  goodsBrandImgId?: string
}

export interface TransferGoodsTypeCount {
  tgGoodsType?: string
  goodsNum?: Figure
}

/** One battery type as the factory settled it. */
export interface TransferSettlementLine {
  tgGoodsType?: string
  tgGoodsWeight?: Figure
  tgActuleCount?: Figure
  /** Per cent taken off for water. */
  tgWaterWeight?: Figure
  /** Yuan for a tonne. */
  tgGoodsActulePrice?: Figure
  tgTotalPrice?: Figure
  tgCouponPrice?: Figure
}
