import { globalData } from '@/app/globalData'
import type { PagePath } from '@/app/registry'
import { sessionUser } from '@/common/session/current'
import type { UserType } from '@/common/session/records'
import { sameCode } from '@/common/values/codes'

type Code = string | number

/** 1 a customer of the network, 2 one that a visitor has entered by hand. */
export type CustomerOrigin = 1 | 2
export const isOutside = (origin: unknown) => sameCode(origin, 2)

/** A customer as the lists give it, and as a visit page gets it in its query's `info`. */
export interface VisitCustomer {
  user_id: Code
  user_record_name?: string
  user_type?: string
  user_address?: string
  user_contact_name?: string
  user_contact_phone?: string
  /** "驰加" marks a key customer. */
  user_label?: string
  user_class?: string
  /** The dealer code, from a list and from a stored visit. */
  user_dealer_nc_no?: string
  userDealerNcNo?: string
  provinceName?: string
  cityName?: string
  districtName?: string
  /** BD-09. */
  user_lat?: Code
  user_lng?: Code
  /** Its `CustomerOrigin`; only the map's list has it. */
  label?: Code
  // Of a stored visit.
  visitNo?: string
  visitType?: Code
  visitStatus?: Code
  visitorId?: Code
  oilCustomerType?: Code
}

/** What the record of a visit holds depends on its kind. */
export interface VisitRecord {
  visitNo?: string
  visitId?: Code
  visitType?: Code
  /** 1 open, 2 finished. */
  visitStatus?: Code
  visitSignInTime?: string
  visitSignOutTime?: string
  visitRemark?: string
  [field: string]: unknown
}

/** 1 终端拜访, 2 客户拜访, 3 机油经销商拜访, 4 机油终端拜访, 5 大客户拜访. */
export type VisitKind = 1 | 2 | 3 | 4 | 5

interface KindData {
  name: string
  /** Where an own open visit goes on, and where every other one is read. */
  form: PagePath
  detail: PagePath
  /** The operation that stores the record, and the field that names the visit in it. */
  record: string
  key: 'visitNo' | 'visitId'
  /** Only within 3 km of the store. */
  near: boolean
  /** What the notice of who is farther away is called, and its way to the address. */
  away?: { title: string; edit: string }
  /** Made by reps of oil products in their own name: an employee does not stand in for them. */
  oil?: true
  /** Said when the backend refuses the sign-out; without it the reply's text. */
  refused?: string
}

const oilVisit = {
  form: '/customerVisit/pages/YWY/visited/add',
  detail: '/customerVisit/pages/YWY/visited/detail',
  key: 'visitNo',
  oil: true,
} as const
const customerVisit = {
  form: '/customerVisit/pages/FWS/addVisited',
  detail: '/customerVisit/pages/FWS/zDetail',
  key: 'visitNo',
  near: true,
} as const

export const visitKinds: Record<VisitKind, KindData> = {
  1: { ...customerVisit, name: '终端拜访', record: 'addZDVisitInfo' },
  2: { ...customerVisit, name: '客户拜访', record: 'addKHVisitInfo', refused: '签退失败' },
  3: {
    ...oilVisit,
    name: '机油经销商拜访',
    record: 'addJXSJYVisitInfo',
    near: true,
    away: { title: '提示', edit: '地址错误，修改地址' },
  },
  4: { ...oilVisit, name: '机油终端拜访', record: 'addZDJYVisitInfo', near: false, refused: '签退失败' },
  5: {
    name: '大客户拜访',
    form: '/customerVisit/pages/FWS/bigCustomer',
    detail: '/customerVisit/pages/FWS/bigCustomerDetail',
    record: 'addDKHVisit',
    key: 'visitId',
    near: true,
    refused: '签退失败',
  },
}

/** Nothing for a kind that is not known. */
export const kindOf = (visitType: unknown): VisitKind | undefined =>
  ([1, 2, 3, 4, 5] as const).find(kind => String(kind) === String(visitType))

/** An employee at work for its employer has a role of its own. */
export const visitRole = (): UserType | undefined => (globalData.loginReply?.YGuser ? 'YG' : sessionUser()?.userType)

export const isOilRole = (role: unknown) => role === 'BFYWY-JY' || role === 'BFYWY-DQJL'
export const isProviderRole = (role: unknown) => role === 'FWS' || role === 'YG'

/** The kind that a role's visits have where nothing else tells it. */
export const usualKind = (role: unknown): VisitKind => (isProviderRole(role) ? 1 : 2)

/** Providers visit key customers in a way of their own; nothing for the oil roles, who choose. */
export function kindFor(role: unknown, { user_label }: VisitCustomer): VisitKind | undefined {
  if (isOilRole(role)) return undefined
  return isProviderRole(role) && user_label === '驰加' ? 5 : usualKind(role)
}

/** In whose name a visit of this kind is made. */
export function visitorOf(kind: VisitKind) {
  const session = globalData.loginReply
  if (visitKinds[kind].oil) return { visitorId: session?.user?.userId, visitorName: session?.user?.recordName }
  const user = session?.YGuser ?? session?.user
  return { visitorId: user?.userId, visitorName: user?.nickName }
}

export const typeText = (userType: unknown) => ({ ZDS: '终端商', FWS: '服务商', JXS: '经销商' })[String(userType)] ?? ''

/** The customer as the record of a visit names it; what that lacks, the list knew. */
export const customerOf = (visit: VisitRecord = {}, customer: VisitCustomer): VisitCustomer => ({
  user_id: customer.user_id,
  user_record_name: String(visit.visitCustomerName || customer.user_record_name || ''),
  user_type: String(visit.customerType || customer.user_type || ''),
  user_address: String(visit.customerAddress || customer.user_address || ''),
  user_contact_name: String(visit.customerContactName || customer.user_contact_name || ''),
  user_contact_phone: String(visit.customerContactMobile || customer.user_contact_phone || ''),
})

/** The customer that a page was opened for; without a readable one there is nobody to visit. */
export function customerIn(info = ''): VisitCustomer | undefined {
  try {
    const customer = JSON.parse(info)
    return customer?.user_id ? customer : undefined
  } catch {
    return undefined
  }
}
