import { sameCode } from '@/common/values/codes'
import type { Choice } from '../shopForm/codes'

/** What every list of the dealer network tells about a shop or provider. */
export interface ShopRow {
  user_id: string
  /** Its id on the sales backend: whoever has none can't be ordered for. */
  sfa_user_id?: string
  user_record_name?: string
  user_address?: string
  user_contact_name?: string
  user_contact_phone?: string
  /** One of `auditStates`. */
  user_audit_status?: string | number
}

/** A provider's own shop. */
export interface OwnShopRow extends ShopRow {
  dealerId?: string
  user_record_no?: string
  /** Of the joint-warranty certification: 1 certified, 2 refused. */
  authAuditStatus?: number | string
  /** Took part in the after-sales training; holds the signing gift pack. */
  shpx?: number | string
  qylb?: number | string
}

/** A shop to which a provider may deliver outside its own area. */
export interface CrossAreaShop extends ShopRow {
  /** The link's id, once there is one. */
  id?: string
  /** What may be delivered: brands and series, joined by ",". */
  multiAreaBrand?: string
  /** Of the application for lithium batteries: -1 none, 0 under review, 1 passed, 2 refused. */
  auth_audit_status?: number | string
  warranty_auth_id?: string
  rz_auth_audit_status?: number | string
}

export const certifiedMark = ({ rz_auth_audit_status }: CrossAreaShop) =>
  sameCode(rz_auth_audit_status, 1) ? '联保认证店' : ''

/** A provider below a dealer. */
export interface SecondTierProvider extends ShopRow {
  /** Takes part in the second generation of the shop programme. */
  isYdSec?: number | string
}

export const auditStates: Choice[] = [
  { text: '待审核', value: '1' },
  { text: '审核通过', value: '2' },
  { text: '审核不通过', value: '-2' },
]
