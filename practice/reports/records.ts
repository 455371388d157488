import type { ReportDriverLine, ReportGoodsLine, SupplierSettlementAccount } from '@/recycle/reports/records'
import type { World } from '../practice'

/** Tonnes of car, electric-bike and other batteries, by the stems of their fields. */
export interface Tonnes {
  QcWeight: number
  FqcWeight1: number
  FqcWeight: number
}

export interface Platform {
  id: string
  name: string
  factoryId: string
}

/** What a factory has released on a platform for a day. */
export interface Release {
  id: string
  platformId: string
  day: string
  tonnes: Tonnes
  /** "1" while suppliers may report, "2" when not. */
  status: string
}

interface CategoryPrice {
  gpId: string
  factoryId: string
  gpRuleName: string
  gpPrice: number
  /** 1 in force, 2 not. */
  gpEffectiveStatus: number
}

export interface Supplier {
  recordId: string
  /** A manager's user id, or a transfer point's company. */
  ownerId: string
  recordNo: string
  recordName: string
  dgContactName: string
  dgMobile: string
  /** "FQDWD" when it was added in the app. */
  sysPlatForm: string
  ktVLM: string
  saleChannel: string
  areaAddress: string
  dgAddress: string
  managerTrueName: string
}

export interface Entry {
  id: string
  bbId: string
  supplierId: string
  supplierName: string
  willArrivalTime: string
  bbStartSendAddr: string
  settlementName: string
  settlementBankName: string
  settlementBankNo: string
  settlementTaxNo?: string
  settlementInvoiceType: string
  bbSupplierGoodsInfoJson: ReportGoodsLine[]
  bbSupplierDriverInfoJson: ReportDriverLine[]
}

export interface OrderHead {
  bbId: string
  bbNo: string
  bbStatus: number
  bbType: string
  bbReportId: string
  bbFactoryId: string
  bbRecordId: string
  bbApplyId: string
  bbApplyPlatform: string
  bbRecordPlatform: string
  bbApplyName: string
  bbManagerId: string
  bbManagerName: string
  expectBbWeight?: string
  bbAddTime: string
}

export interface Order {
  head: OrderHead
  entries: Entry[]
  /** A "一单一议" order has prices of its own. */
  prices?: { gpRuleName: string; gpPrice: number }[]
}

/** A delivery that the factory has weighed. */
interface Delivery {
  id: string
  bbId: string
  entryId: string
  orderNo: string
  carName: string
  carPhone: string
  carCard: string
  carNumber: string
  addTime: string
  goods: Record<string, string | number | null>[]
}

interface ReportRecords {
  platforms: Platform[]
  /** By user and platform: 1 under review, 2 admitted, 3 refused. */
  applications: Record<string, Record<string, number>>
  releases: Release[]
  prices: CategoryPrice[]
  /** The newest first. */
  suppliers: Supplier[]
  /** By the supplier's record id. */
  settlementAccounts: Record<string, SupplierSettlementAccount[]>
  /** The oldest first. */
  orders: Order[]
  deliveries: Delivery[]
}

declare module '../practice' {
  interface World {
    reports: ReportRecords
  }
}

export const platformOf = ({ reports }: World, id: string | undefined) => reports.platforms.find(each => each.id === id)

export const orderOf = ({ reports }: World, bbId: string | undefined) =>
  reports.orders.find(order => order.head.bbId === bbId)

export const dayOf = ({ head }: Order) => head.bbAddTime.slice(0, 10)
