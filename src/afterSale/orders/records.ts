import { defineHandOver } from '@/common/navigation/handOver'
import type { PartRow } from '../parts/rows'

type Code = string | number

/** 1001 small-cycle, 1002 turnover parts. */
export const orderTypes = { smallCycle: '1001', turnover: '1002' }
export const typeText = (typeNo: unknown) => ({ 1001: '小循环', 1002: '周转件' })[String(typeNo)] ?? ''
const pages = {
  1001: '/afterSale/pages/afterSaleList/orderDetailsXXH',
  1002: '/afterSale/pages/afterSaleList/orderDetailsZZJ',
} as const
/** An order of any other type has no page. */
export const orderPageOf = (typeNo: unknown) =>
  (pages as Partial<Record<string, (typeof pages)[keyof typeof pages]>>)[String(typeNo)]

/** New batteries to bring to a service station, and old ones to take back from it. */
export interface MatchingOrder {
  orderId: Code
  orderNo?: string
  typeNo?: Code
  typeName?: string
  /** 910 to deliver, 915 returned by the reviewers, 920 and above read-only. */
  orderStatus?: Code
  orderStatusName?: string
  /** 2: a saved draft. */
  submitStatus?: Code
  newCount?: Code
  /** The customer. */
  custId?: Code
  custName?: string
  stationId?: Code
  stationName?: string
  stationContactPerson?: string
  stationContactPhone?: string
  stationContactAddr?: string
  /** "是" or "否": whether the battery is a matching one. */
  xxMatchStatusName?: string
  /** Yes or no by code: a turnover part. */
  zzStatus?: string
  servicerTypeName?: string
  realTime?: string
  addTime?: string
  addRemark?: string
  /** What the provider wrote. */
  remark?: string
  engineerRemark?: string
  custServiceRemark?: string
  /** Photos of the receipt, joined by ",". */
  fileId?: string
  updateTime?: Code
}

/** What was dispatched, by type. */
export interface DispatchedLine {
  goodsType?: string
  goodsModel?: string
  goodsCount?: Code
  [field: string]: unknown
}

/** A delivered battery. Its stored code is `goodsBarcode`; what stands in the field is `barCode`, and that one counts. */
export interface NewPart extends PartRow {
  barCode?: string
  goodsBarcode?: string
  goodsType?: string
  goodsModel?: string
  goodsSku?: string
  goodsBrand?: string
  goodsKvah?: Code
  goodsModelBrand?: string
  goodsSeries?: string
  goodsStructure?: string
  goodsUseField?: string
  goodsWeight?: Code
  servicerPrice?: Code
  /** Entered by hand. */
  manualEntry?: unknown
  arrIndex?: string
  newGoodsId?: Code
  detailId?: Code
  orderId?: Code
  goodsCount?: Code
}

/** An old battery that was taken back, or on a turnover order lost. */
export interface OldPart extends PartRow {
  goodsBarcode?: string
  goodsType?: string
  /** Small-cycle: whether it was replaced. */
  changeStatus?: string
  /** Turnover: whether it is lost. A lost row has a count and a reason. */
  lostStatus?: string
  goodsCount?: Code
  goodsRemark?: string
  /** Voltage and conductance. */
  goodsElectronic?: string
  goodsConductance?: string
  faultConfirm?: string
  /** The photo of the test: as stored, and as it goes out. */
  oldFileId?: Code
  fileId?: Code
  servicerPrice?: Code
  stationPrice?: Code
  oldGoodsId?: Code
  orderId?: Code
}

export const faults = ['更换电池', '充电良好返回', '回收旧件']

export interface OrderReply {
  qualityOrderMap: MatchingOrder
  newDetailList: DispatchedLine[]
  deliveryGoodsList: NewPart[]
  orderOldGoodsMapList: OldPart[]
}

export interface OrderForm {
  /** When the job was done. */
  realTime: string
  /** Photos of the receipt. */
  photos: string[]
  remark: string
  /** Turnover orders: whether there are old batteries at all. Unset: not answered. */
  hasOld?: boolean
}

/** What was entered since the order was opened. */
export interface EnteredParts {
  /** What was changed on the order's own page. */
  form?: Partial<OrderForm>
  /** The rows saved on the new-battery page. Unset: not touched. An empty list: nothing delivered. */
  delivered?: NewPart[]
  /** The rows saved on the old-battery page. Unset: not touched. */
  old?: OldPart[]
}

/** On what the entries of an order stand. */
export interface EntryBasis {
  /** The order as the user has seen it. */
  seen?: OrderVersion
  /** What the last submission held: an order that shows it was saved by this very page. */
  sent?: string
  /** Somebody else has changed the order since the entries began. */
  isChanged?: boolean
}

/** What every save of an order changes. */
export interface OrderVersion {
  updateTime: Code
  isEditable: boolean
}

/** What an entry page starts from. */
export interface OpenedOrder {
  order: OrderReply
  entered: EnteredParts
  /** What a read-only page shows: exactly the batteries that were tapped. */
  shown?: { delivered?: NewPart[]; old?: OldPart[] }
}

/** From the order's page to an entry page, and back with the rows that were saved there. */
export const openedOrder = defineHandOver<OpenedOrder>('openedOrder', { kept: true, taken: true })
export const savedParts = defineHandOver<EnteredParts>('savedParts', { kept: true, taken: true })
