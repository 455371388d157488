import type { BaseUserRecord } from '@/common/session/records'

/** The id of a stored file; 0 and the empty text stand for none. */
export type FileId = string | number

/** A dealer of the order cloud, with its superior there. */
export interface CloudDealer {
  d_id?: string
  d_pid?: string
  d_company_name?: string
  /** "15": has a superior provider. "13": has none. */
  d_level?: string
  /** The brands it sells, joined by ",". */
  d_ext3?: string
  d_status?: string
  d_audit_status?: string | number
  d_modify_audit_status?: string | number
  pContactMobile?: string
  pCompanyName?: string
  d_business_license_img_id?: FileId
}

/** What the platforms know of one account; any part may be missing. */
export interface UserRecordParts {
  baseUserInfo?: BaseUserRecord
  battery?: {
    recordUserId?: string
    recordSignType?: string
    recordSignPhoto?: FileId
    recordSaleChannel?: string
    recordEnterpriseProperties?: string
    sysPlatform?: string
  }
  sfa?: {
    dealerId?: string
    dealerContactName?: string
    dealerContactMobile?: string
    dealerAddress?: string
    shopSales?: string
    companySales?: string
    dealerFields?: string
    dealerMainField?: string
    dealerBrand?: string
  }
  partner?: { wholesaleId?: string }
  qorda?: CloudDealer | ''
}

/** A provider found by its phone number. */
export interface FoundProvider {
  user_id: string
  user_record_name?: string
  proName?: string
  cityName?: string
}

/** A city whose customers the manager looks after. */
export interface ManagedCity {
  area_id: string | number
  area_name: string
}
