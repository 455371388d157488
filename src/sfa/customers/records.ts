import type { CustomerClass } from '@/youdian/statistics/customers'
import { sameCode } from '@/common/values/codes'
import { defineHandOver } from '@/common/navigation/handOver'

type Code = string | number

/** A customer of a sales rep: a dealer of the sales backend. */
export interface SalesDealer {
  dealerId: string | number
  dealerName?: string
  /** A key of `customerClasses`. */
  dealerClassify?: string | number
  dealerAddress?: string
  dealerContactName?: string
  dealerContactMobile?: string
  /** The last visit. */
  visitTime?: string
  /** A key of `customerTypes`. */
  dealerType?: string
  /** GCJ-02. */
  dealerAddressLatitude?: Code
  dealerAddressLongitude?: Code
  /** The street. */
  dealerAreaId?: Code
  provId?: Code
  cityId?: Code
  areaId?: Code
  provName?: string
  cityName?: string
  areaName?: string
  /** The code of a `CustomerSegment`, and its text. */
  dealerSubType?: Code
  segmentForm?: string
  dealerBrand?: string
  /** "乘用车", "商用车", joined by ",". */
  dealerFields?: string
  dealerMainField?: string
  /** Where its old batteries go, joined by ",", and at what price. */
  recoverFlow?: string
  recoverPrice?: Code
  supplierIds?: string
  /** Three file ids joined by ",", "0" for an empty slot. */
  imgData?: string
  /** Its open visit. */
  visitId?: Code
  dealerStatus?: Code
  /** "0" while the record is not submitted. */
  deleteStatus?: Code
  /** Metres from the position that a list was asked with. */
  distance?: Code
  /** All batteries that it sells, and ours among them. */
  shopSales?: Code
  companySales?: Code
}

export const customerTypes: Record<string, string | undefined> = { LS: '零售客户', PF: '批发客户' }

export interface CustomerSegment {
  path_subnumber: Code
  segment_form: string
}

export const customerClasses: Record<string, CustomerClass | undefined> = {
  1: { text: '潜在客户', colour: '#63B7FF' },
  2: { text: '活跃新开', colour: '#1B8CFF' },
  3: { text: '活跃健康', colour: '#04BC82' },
  4: { text: '活跃激活', colour: '#facc14' },
  5: { text: '流失客户', colour: '#FF7A00' },
}

/** A dealer that a customer can be supplied by. */
export interface SupplierRow {
  dealer_id: string | number
  dealer_name?: string
  /** A key of `supplierChannels`. */
  dealer_type?: string
  dealer_address?: string
  dealer_contact_name?: string
  dealer_contact_mobile?: string
  segment_form?: string
  /** The id of its link to a customer, in either spelling. */
  rela_id?: Code
  relaId?: Code
}

/** The choice of the supplier page, for the customer form. */
export const pickedSuppliers = defineHandOver<SupplierRow[]>('selectSupplier', { taken: true })

export const supplierChannels: Record<string, string | undefined> = { PF: '批发', JXS: '经销商', LS: '零售' }

/** Empty for a supplier that is not linked. */
export const linkIdOf = ({ rela_id, relaId }: SupplierRow) => String(rela_id || relaId || '')

export const isUnsubmitted = ({ deleteStatus }: SalesDealer) => sameCode(deleteStatus, 0)
