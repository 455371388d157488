import { sameCode } from '@/common/values/codes'
import type { Tone } from '@/common/values/tones'
import { listIn, type Maybe } from '@/common/requests/reply'

// What the report pages exchange with the recycling backend. Codes and ids come as numbers or as texts.

export type Id = string | number
/** Tonnes, yuan per tonne, or yuan. */
export type Figure = string | number | null

type ReportOrderState = 1 | 2 | 3 | 4 | 5

export const reportStates: { code: ReportOrderState; text: string }[] = [
  { code: 1, text: '已报备' },
  { code: 2, text: '未签到' },
  { code: 3, text: '部分签到' },
  { code: 4, text: '已取消' },
  { code: 5, text: '已完成' },
]

/** No text for an unknown state. */
export const stateText = (bbStatus: unknown) => reportStates.find(({ code }) => sameCode(bbStatus, code))?.text ?? ''

export const stateTone = (bbStatus: unknown): Tone => (sameCode(bbStatus, 4) ? 'closed' : 'under-way')

/** `bbType`: one supplier's order, or a "一单一议" order that the factory opens and several suppliers fill. */
export const singleOrder = '0'
export const negotiatedOrder = '1'

export const isNegotiated = (bbType: unknown) => sameCode(bbType, negotiatedOrder)

/** An entry stores the text itself. */
export const invoiceTypes = ['1%或0%普通发票', '1%增值税专用发票', '3%增值税专用发票', '13%增值税专用发票']

export interface ReportOrderHead {
  bbId?: Id
  bbNo?: string
  bbStatus?: Id
  bbType?: Id
  /** The platform. */
  bbReportId?: Id
  reportName?: string
  bbFactoryId?: Id
  /** The company that reports: the filer's own, or the supplier for whom a manager files. */
  bbRecordId?: Id
  /** The filer. */
  bbApplyId?: Id
  bbApplyPlatform?: string
  bbApplyName?: string
  /** The platform code under which it is filed. */
  bbRecordPlatform?: string
  bbManagerId?: Id
  bbManagerName?: string
  bbWeight?: Figure
  expectBbWeight?: Figure
  /** Its first ten characters are the order's day. */
  bbAddTime?: string
}

export interface ReportOrderRow extends Pick<ReportOrderHead, 'bbId' | 'bbNo' | 'bbStatus' | 'bbType' | 'bbAddTime'> {
  /** "YYYY-MM" */
  bbMonth?: string
  monthTotalWeight?: Figure
  bbWeightQc?: Figure
  bbWeightFqc1?: Figure
  bbWeightFqc?: Figure
}

/** An order in the factory's list of one day. */
export interface DayOrderRow {
  bbId?: Id
  recordName?: string
  qcWeight?: Figure
  fqcWeight1?: Figure
  fqcWeight?: Figure
}

/** What the factory has weighed and settled of a line: shown, never sent back. */
export interface SettledLine {
  goodsType?: string
  /** The tonnes that were weighed. */
  goodsWeight?: Figure
  /** The water that is taken off, in percent. */
  waterPercentage?: Figure
  finalWeight?: Figure
  noTaxPrice?: Figure
  goodsPrice?: Figure
  hybridFine?: Figure
  btPrice?: Figure
  finalAmount?: Figure
}

export interface ReportGoodsLine extends Omit<SettledLine, 'goodsType'> {
  /** The category: a `gpRuleName` of the factory's prices. */
  bbgType?: string
  bbgWeight?: Figure
  bbgPrice?: Figure
  /** The `typeIsCar` of the category, by which the backend sorts the tonnes. Only ever copied. */
  bbgIsCar?: Id
}

export interface ReportDriverLine {
  driverCarLicense?: string
  driverName?: string
  driverIdNo?: string
  driverMobile?: string
  /** The unit on the transfer manifest, and the manifest's number. */
  bbZyCompany?: string
  bbZyNo?: string
}

export interface ReportSupplierEntry {
  /** A saved entry has both. */
  id?: Id
  bbId?: Id
  supplierId?: Id
  supplierName?: string
  willArrivalTime?: string
  bbStartSendAddr?: string
  settlementName?: string
  settlementBankName?: string
  settlementBankNo?: string
  settlementTaxNo?: string
  settlementInvoiceType?: string
  bbZyNo?: string
  /** Lists, despite their names. Read them with `goodsOf` and `driversOf`. */
  bbSupplierGoodsInfoJson?: Maybe<ReportGoodsLine[]>
  bbSupplierDriverInfoJson?: Maybe<ReportDriverLine[]>
}

export const goodsOf = (entry?: ReportSupplierEntry) => listIn(entry?.bbSupplierGoodsInfoJson)
export const driversOf = (entry?: ReportSupplierEntry) => listIn(entry?.bbSupplierDriverInfoJson)

/** A goods line as it is sent back. */
const sentGoods = ({ bbgIsCar, bbgPrice, bbgWeight, bbgType }: ReportGoodsLine): ReportGoodsLine => ({
  bbgIsCar,
  bbgPrice,
  bbgWeight,
  bbgType,
})

/** A vehicle as it is sent: six texts. */
export const sentDriver = (line: ReportDriverLine = {}): Required<ReportDriverLine> => ({
  driverCarLicense: String(line.driverCarLicense ?? ''),
  driverName: String(line.driverName ?? ''),
  driverIdNo: String(line.driverIdNo ?? ''),
  driverMobile: String(line.driverMobile ?? ''),
  bbZyCompany: String(line.bbZyCompany ?? ''),
  bbZyNo: String(line.bbZyNo ?? ''),
})

/** One delivery, as the factory has recorded it. */
export interface ReportTransferOrder {
  id?: Id
  orderNo?: string
  transferOrderGoodsList?: Maybe<SettledLine[]>
}

/** As `readReportOrder` gives it: the lists are always lists. */
export interface ReportOrderDetail {
  reportOrder: ReportOrderHead
  /** Empty while a "一单一议" order is not filled in. */
  orderSuppliersList: ReportSupplierEntry[]
  reportTransferOrderList: ReportTransferOrder[]
}

/** A platform with the tonnes that are left today. */
export interface ReportPlatform {
  reportPlatformId?: Id
  reportPlatformName?: string
  factoryId?: Id
  canuseReportWeight?: Figure
  syQcWeight?: Figure
  syFqcWeight1?: Figure
  syFqcWeight?: Figure
}

export interface ReportPlatformApplication {
  rpId?: Id
  rpName?: string
  /** 0 not applied for, 1 under review, 2 admitted, 3 refused. */
  reReportStatus?: Id
}

/** One day of a platform: "fb" released, "yb" reported, "sy" left. */
export interface ReportWeight {
  brwId?: Id
  reportDate?: string
  fbQcWeight?: Figure
  fbFqcWeight1?: Figure
  fbFqcWeight?: Figure
  ybQcWeight?: Figure
  ybFqcWeight1?: Figure
  ybFqcWeight?: Figure
  syQcWeight?: Figure
  syFqcWeight1?: Figure
  syFqcWeight?: Figure
  /** "1" while suppliers may report. */
  brwReportStatus?: Id
  /** The calendar's rows have only these two. */
  brwReportDate?: string
  brwCanuseCargoWeight?: Figure
}

export interface FactoryPriceRow {
  gpId?: Id
  /** The category. */
  gpRuleName?: string
  gpPrice?: Figure
  /** 1 in force, 2 not. */
  gpEffectiveStatus?: Id
  /** Added from the goods types by the pages that need it. */
  typeIsCar?: Id
}

export interface ManagedSupplier {
  recordId?: Id
  recordName?: string
  dgContactName?: string
  dgMobile?: string
  /** "FQDWD" for one that was added in the app. */
  sysPlatForm?: string
}

export interface SupplierSettlementAccount {
  settlement_name?: string | null
  settlement_bank_name?: string | null
  settlement_bank_no?: string | null
  settlement_tax_no?: string | null
}

/** A saved entry as it is sent back. */
export const sentEntry = (entry: ReportSupplierEntry): ReportSupplierEntry => ({
  bbSupplierGoodsInfoJson: goodsOf(entry).map(sentGoods),
  bbSupplierDriverInfoJson: driversOf(entry).map(sentDriver),
  bbId: entry.bbId,
  bbStartSendAddr: entry.bbStartSendAddr,
  id: entry.id,
  supplierId: entry.supplierId,
  supplierName: entry.supplierName,
  willArrivalTime: entry.willArrivalTime,
  settlementBankName: entry.settlementBankName,
  settlementBankNo: entry.settlementBankNo,
  settlementInvoiceType: entry.settlementInvoiceType,
  settlementName: entry.settlementName,
})
