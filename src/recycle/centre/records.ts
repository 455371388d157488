import type { Maybe } from '@/common/requests/reply'
import type { RecyclerChoice } from '../units/units'

type Id = Maybe<string | number>

/** A party's company as the recycling backend reviews it. */
export interface EnterpriseRecord {
  recordId?: Id
  recordName?: Maybe<string>
  recordLicenseNo?: Maybe<string>
  recordLicenseImgId?: Id
  /** The kind of its qualification certificate, and that certificate's picture. */
  recordSignType?: Maybe<string>
  recordSignPhoto?: Id
  recordCompanyLegalPerson?: Maybe<string>
  recordIdentityCard?: Maybe<string>
  recordAreaId?: Id
  recordAddress?: Maybe<string>
  /** Why the reviewer rejected it. */
  recordRemark?: Maybe<string>
  provinceName?: Maybe<string>
  cityName?: Maybe<string>
  districtName?: Maybe<string>
}

/** The same row as the choosers get. */
export type NearbyRecord = RecyclerChoice

export interface RecyclingMessage {
  umMessageTitle?: string
  /** Plain text, but for the line break "<br/>". */
  umMessageContent?: Maybe<string>
  /** 1 read, 2 unread. */
  umReadStatus?: number | string
  umAddTime?: string
}
