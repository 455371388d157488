import type { Maybe } from '@/common/requests/reply'

type Id = string | number

/** "1" may work, "-1" is locked. */
export type StaffStatus = '1' | '-1'

/** A staff member as the order server lists it. */
export interface StaffRow {
  userId?: Maybe<Id>
  userTrueName?: Maybe<string>
  userMobile?: Maybe<Id>
  /** "1" is male. */
  userSex?: Maybe<Id>
  userStatus?: Maybe<StaffStatus | number>
  userImgId?: Maybe<Id>
  userFirstLetter?: Maybe<string>
}

export interface SubProviderRow {
  dUserId?: Maybe<Id>
  dCompanyName?: Maybe<string>
  /** The name that this dealer has given it. */
  dNameRemark?: Maybe<string>
  dContactName?: Maybe<string>
  dContactMobile?: Maybe<Id>
  userImgId?: Maybe<Id>
  userFirstLetter?: Maybe<string>
}

interface SubProviderRecord {
  dId?: Maybe<Id>
  userName?: Maybe<string>
  dlLevelName?: Maybe<string>
  dNameRemark?: Maybe<string>
  dContactName?: Maybe<string>
  dCompanyName?: Maybe<string>
  dStoreNo?: Maybe<Id>
  /** Pictures of the door. */
  dStoreImg1?: Maybe<Id>
  dStoreImg2?: Maybe<Id>
  dStoreImg3?: Maybe<Id>
  /** "1" has a light box. */
  dStoreLight?: Maybe<Id>
  dStoreWidth?: Maybe<Id>
  dStoreHeight?: Maybe<Id>
  dStoreTie?: Maybe<string>
  dStoreSize?: Maybe<Id>
  dAreaId?: Maybe<Id>
  dAddress?: Maybe<string>
  /** Names of the dictionary "BUSINESS_RANGE", joined by ",". */
  dBusinessRange?: Maybe<string>
  dBusinessRangeDesc?: Maybe<string>
}

interface DeliveryArea {
  maxArea?: Maybe<string>
  pro?: Maybe<string>
  city?: Maybe<string[]>
}

export interface SubProviderProfile {
  dealerInfo?: Maybe<SubProviderRecord>
  userInfo?: Maybe<{ userImgId?: Maybe<Id> }>
  /** The first entry of each list is an area. */
  dealerAreaInfoStr?: Maybe<Maybe<DeliveryArea[]>[]>
}

export const isLocked = ({ userStatus }: StaffRow) => String(userStatus) === '-1'
export const sexText = (userSex: unknown) => (String(userSex) === '1' ? '男' : '女')

/** A new staff member, one chosen in a list, or the user's own record. */
export type StaffFormMode = 'add' | 'detail' | 'baseInfo'
