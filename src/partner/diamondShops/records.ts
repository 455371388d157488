import { sameCode } from '@/common/values/codes'
import { defineHandOver } from '@/common/navigation/handOver'

type Code = string | number

/** A terminal shop that may become a diamond shop, a key shop for car batteries. */
export interface CandidateShop {
  userId: Code
  userRecordNo: string
  userRecordName?: string
  userContactName?: string
  userContactPhone?: string
  userAddress?: string
  userAreaId?: Code
  /** Joined by "-", with the country before the province and another name behind the district. */
  dealerArea?: string | null
  userDoorImgId?: Code
  userLicenseImgId?: Code
  userLng?: Code
  userLat?: Code
}

export interface DiamondApplication extends Omit<CandidateShop, 'dealerArea'> {
  id?: Code
  /** The names of province, city and district. */
  aNamePath?: string
  /** Month and day of the yearly present, as "05-07". */
  birthdayDate?: string
  /** The month in which the shop celebrates its anniversary. */
  anniversaryMonth?: Code
  /** Batteries that the shop signs to sell in a year. */
  signBatteryCount?: Code
  /** File ids of the agreement's two photos, joined by ",". */
  agreementImgId?: string
  /** The film of the shop and its surroundings: the two fields are named the wrong way round. */
  shopInsideVideo?: Code
  /** The film from inside the shop. */
  shopOutsideVideo?: Code
  userAuditStatus?: Code
  /** Why it was returned or refused the last time. */
  checkRemark?: string
}

const states = ['待终端确认', '待审核', '审核不通过', '审核通过']
export const stateText = (state: unknown) => states.find((_, code) => sameCode(code, state))

/** The shop for which the next application is. */
export const pickedShop = defineHandOver<CandidateShop>('diamondShopInfo', { kept: true })

/** An application was filed: the list then shows those that wait. */
export const filedApplication = defineHandOver<true>('save', { taken: true })
