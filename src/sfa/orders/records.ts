import { sameCode } from '@/common/values/codes'
import { defineHandOver } from '@/common/navigation/handOver'
import { sum } from '@/common/values/numbers'

/** The sales backend sends numbers as numbers or as their digits. */
type Figure = number | string

export const orderStates = {
  toConfirm: 0,
  toAssign: 5,
  toTake: 10,
  toShip: 20,
  toReceive: 30,
  complete: 40,
  cancelled: -10,
  closed: 99,
} as const
export type OrderState = keyof typeof orderStates

/** Where an order comes from; the backend may know further sources. */
type SfaOrderType = 'ZD_DELI' | 'MOBILE' | 'VISIT_DELI' | 'VISIT_STAT' | (string & {})

/** An order's campaign: 0 the catalogue, 2 the promotion page, 6 the coupon purchase. */
type OrderActId = Figure

/** The buyer, the supplier, or the rep or manager who follows the order. */
export type OrderRole = 'dealer' | 'supplier' | 'manager'

/** The orders that the user delivers, or those that it buys. */
export type ListType = 'ps' | 'cg'

/** What a form is told of the order that it has made. */
export interface PlacedOrder {
  orderId?: Figure
  orderNo?: string
  submitTime?: string
}

/** An order of new batteries. The look-up and the lists each give a part of its fields. */
export interface SfaOrderRecord {
  orderId: string
  orderNo?: string
  orderStatus?: Figure
  orderType?: SfaOrderType
  actId?: OrderActId
  actName?: string
  dealerId?: string
  dealerName?: string
  receiveName?: string
  receiveMobile?: string
  receiveAddr?: string
  supperId?: string
  /** Empty while no supplier is fixed. */
  supperName?: string
  supperContactName?: string
  supperContactMobile?: string
  orderRemark?: string
  submitTime?: string
  /** When a supplier took it. */
  distributeTime?: string
  /** When the delivery began. */
  firstReceiveTime?: string
  sendTime?: string
  /** When it was completed or cancelled. */
  finishTime?: string
  /** The old-battery order that it is tied to. */
  outNo?: string
  /** File ids on the order server, joined by ",". */
  receivePics?: string
  /** 1 while after-sales can be applied for. */
  afterSaleStatus?: Figure
  managerMobile?: string
  visitId?: string
  sendCount?: Figure

  // In lists only
  orderCount?: Figure
  deliveryCount?: Figure
  /** In after-sales cases that are open, and in those that are done. */
  afterCentreCount?: Figure
  afterCount?: Figure
  orderAmount?: Figure
  /** Its id in the trading system, once it is synced. */
  saleOrderId?: Figure
}

export interface SfaOrderLine {
  orderGoodsId?: Figure
  goodsName?: string
  /** One, or several joined by ",". */
  goodsSku?: string
  goodsBrand?: string
  goodsModel?: string
  goodsPrice?: Figure
  /** 1: a promotion order shows `goodsCertificate` as the price. */
  isShowPrice?: Figure
  goodsCertificate?: Figure
  goodsCount?: Figure
  sendCount?: Figure
  afterSaleCountAudit?: Figure
  afterSaleCount?: Figure
  /** Still to deliver, and how many of these are held by after-sales cases. */
  freeCount?: Figure
  notSendASAuditNum?: Figure
  /** Codes joined by ",": delivered, named in after-sales cases, and in those still under audit. */
  barcode?: string
  afterSaleBarcode?: string
  afterSaleCountAuditBarcode?: string
}

/** A supplier who may grab the order. */
interface OfferedSupplier {
  dealerId?: string
  dealerName?: string
  dealerContactName?: string
  dealerContactMobile?: string
}

export interface OrderDetail {
  order: SfaOrderRecord
  orderGoods: SfaOrderLine[]
  robDealers: OfferedSupplier[]
}

type SaleChannel = 'PF' | 'JXS' | 'LS' | (string & {})

/** A provider that an order can be assigned to. */
export interface Provider {
  dealer_id: string
  dealer_name?: string
  dealer_type?: SaleChannel
  dealer_address?: string
  dealer_contact_name?: string
  dealer_contact_mobile?: string
}

export type OrderKind = Pick<SfaOrderRecord, 'orderStatus' | 'orderType'>

export const stateOf = ({ orderStatus }: OrderKind) =>
  (Object.keys(orderStates) as OrderState[]).find(state => sameCode(orderStatus, orderStates[state]))

export const isIn = ({ orderStatus }: OrderKind, ...states: OrderState[]) =>
  states.some(state => sameCode(orderStatus, orderStates[state]))

/** Placed by the buyer in this app, and addressed to its supplier. Any other order was taken by a rep. */
export const isDirect = ({ orderType }: OrderKind) => orderType === 'ZD_DELI'

/** Noted on a visit for the figures only: nobody delivers it. */
export const isStatistical = ({ orderType }: OrderKind) => orderType === 'VISIT_STAT'

export const orderedCount = (lines: SfaOrderLine[]) => sum(...lines.map(line => line.goodsCount)).toNumber()
export const deliveredCount = (lines: SfaOrderLine[]) => sum(...lines.map(line => line.sendCount)).toNumber()

/** The order to reopen in the telephone order form. */
export const orderToReopen = defineHandOver<{ orderId: string }>('editOrderInfo', { taken: true })
