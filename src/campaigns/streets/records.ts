import { sameCode } from '@/common/values/codes'

/** A step of the programme: the backend alone moves a street on. */
export const streetStates = {
  /** The provider signs the agreement. */
  toSign: 1,
  /** Target shops are set; with enough active ones the salon is applied for. */
  salon: 2,
  /** The targets sign. */
  targets: 3,
  video: 4,
  done: 5,
} as const

/** The area around a signing centre point in which a provider is the dealer of one brand. */
export interface BrandStreet {
  id: string | number
  user_id: string | number
  street_name?: string
  brand?: string
  /** Its radius: 3 or 5. */
  street_km?: string | number
  /** The signing centre point, as a text. */
  street_zx?: string
  status: string | number
  status_name?: string
  /** When it was assigned. */
  add_time?: string
  user_record_name?: string
  user_contact_name?: string
  user_contact_phone?: string
  address?: string
  /** Of the salon: its day, its address and the names of its area. */
  sq_time?: string
  sq_adder?: string
  provinceName?: string
  cityName?: string
  districtName?: string
  /** The file id of the street's video on the order server. */
  sp_id?: string | number
}

/** Of a street's target shops. */
export interface StreetCounts {
  mbzdNum?: string | number
  jhNum?: string | number
}

/** Whoever keeps the shop or street. */
interface Contact {
  user_record_name?: string
  user_contact_name?: string
  user_contact_phone?: string
  address?: string
}

/** For a `ContactCard`. */
export const contactOf = (party: Contact) => ({
  name: party.user_record_name,
  contact: party.user_contact_name,
  phone: party.user_contact_phone,
  place: party.address,
})

interface ShopPlace {
  zds_type?: string | number
  zds_type_name?: string
  /** Kilometres from the signing centre point. */
  jl?: string | number
}

/** How far a shop is from the signing centre point, where its row tells. */
export const distanceText = ({ jl }: ShopPlace) => (jl == null || jl === '' ? '' : `距离${jl}KM`)

/** A shop within a street's radius. */
export interface CandidateShop extends Contact, ShopPlace {
  user_id: string | number
}

/** A shop that the provider develops in its street. */
export interface TargetShop extends Contact, ShopPlace {
  id: string | number
  qy_status: string | number
  qy_status_name?: string
  /** 0 until it has issued a warranty card. */
  is_jh?: string | number
}

interface ShopType {
  type: 1 | 2 | 3
  /** In pickers and filters. */
  name: string
  /** In the tables of the agreements. */
  short: string
  /** Batteries that a shop of this type sells. */
  yearly: number
  monthly: number
  /** How many of a year's batteries are start-stop ones, at least. */
  startStopShare: string
  startStop: number
}

export const shopTypes: ShopType[] = [
  { type: 1, name: '钻石门店', short: '钻石店', yearly: 240, monthly: 20, startStopShare: '30%', startStop: 72 },
  { type: 2, name: '铂金门店', short: '铂金店', yearly: 180, monthly: 15, startStopShare: '20%', startStop: 36 },
  { type: 3, name: '黄金门店', short: '黄金店', yearly: 96, monthly: 8, startStopShare: '15%', startStop: 15 },
]

export const shopTypeOf = (code: unknown) => shopTypes.find(({ type }) => sameCode(type, code))

interface StreetTargets {
  /** Signed shops in all, and of each type in the order of `shopTypes`. */
  shops: number
  byType: [diamond: number, platinum: number, gold: number]
  /** Batteries sold in the term. The start-stop ones are fixed, not the sum over the shops. */
  batteries: number
  startStop: number
}

const near: StreetTargets = { shops: 8, byType: [1, 2, 5], batteries: 1080, startStop: 216 }
const wide: StreetTargets = { shops: 13, byType: [2, 3, 8], batteries: 1788, startStop: 367 }

/** What a street must reach; any radius but 3 km counts as 5 km. */
export const streetTargets = (km: unknown) => (sameCode(km, 3) ? near : wide)

export const signingStates = {
  /** The provider has not started the agreement yet. */
  open: 1,
  /** The shop has to sign. */
  started: 2,
  signed: 3,
} as const

const menu = (all: string, names: Record<number, string>) => [
  { text: all, value: '' },
  ...Object.entries(names).map(([value, text]) => ({ text, value })),
]

/** The filters above a list of targets, by the field that each of them fills. */
export const targetMenus = {
  zds_type: menu('终端类型', Object.fromEntries(shopTypes.map(({ type, name }) => [type, name]))),
  qy_status: menu('签约状态', { 1: '待发起签署', 2: '待终端商签署', 3: '已签署' }),
}

/** The filters above a manager's streets. */
export const streetMenus = {
  street_km: menu('区域范围', { 3: '3km', 5: '5km' }),
  status: menu('当前进度', { 1: '待签约', 2: '待召开沙龙', 3: '待终端签约', 4: '待上传视频', 5: '已完成' }),
}

interface AgreementTerm {
  /** When it was signed and when it ends, as "YYYY-MM-DD". */
  qyTime?: string
  ztTime?: string
  provinceName?: string
  cityName?: string
  districtName?: string
  brand?: string
}

/** Fills the agreement of a target: its parties are the provider, the shop, and who stands surety. */
export interface ShopAgreementData extends AgreementTerm {
  user_record_name?: string
  address?: string
  user_record_name1?: string
  address1?: string
  user_record_name2?: string
  address2?: string
  zds_type?: string | number
  zds_type_name?: string
}

/** Fills the provider's agreement with the maker's trading company: the provider, and who stands surety. */
export interface ProviderAgreementData extends AgreementTerm {
  user_record_name?: string
  address?: string
  user_record_name1?: string
  address1?: string
  street_km?: string | number
}

type Figure = string | number | null | undefined

/** A month of a street, each list by shop type. */
export interface StreetStatistics {
  signStreetBOList?: { typeName?: string; targetCount?: Figure; actualCount?: Figure }[]
  rechargeBatteryBOList?: {
    typeName?: string
    monthActualCount?: Figure
    monthTarget?: Figure
    yearActualCount?: Figure
    yearMonthTarget?: Figure
  }[]
  startStopBatteryBOList?: { typeName?: string; monthSaleCount?: Figure; yearSaleCount?: Figure; yearTarget?: Figure }[]
}

/** A month of one signed shop. */
export interface StreetShopFigures {
  userRecordName?: string
  zdsTypeName?: string
  monthBatteryCount?: Figure
  monthTargetNum?: Figure
  yearBatteryCount?: Figure
  yearTargetNum?: Figure
  monthStartStopCount?: Figure
  yearStartStopCount?: Figure
  yearStartNum?: Figure
  monthlySalesWarning?: boolean
}
