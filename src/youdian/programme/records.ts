import { isOneOf } from '@/common/values/codes'

/** The programme runs in two generations, each with its own pages, calls and states. */
export type Generation = 1 | 2

type Code = string | number

/** A shop of the programme, from its plan to its acceptance. Lists are texts joined by ",". */
export interface ProgrammeShop {
  id: Code
  yd_status?: Code
  yd_status_note?: string
  yd_name?: string
  /** The number of the shop's own account, and that account's user id. */
  yd_vlm_user_no?: string
  yd_vlm_user_id?: Code
  yd_type?: string
  yd_contact_name?: string
  yd_phone?: string
  yd_area_id?: Code
  provinceName?: string
  cityName?: string
  districtName?: string
  yd_address?: string
  /** File ids of the shop front and the licence. */
  yd_mt_img?: Code
  yd_yyzz_img?: Code
  /** Competitors' brands, sales a year (in 10,000 yuan) and batteries in stock, as they are today. */
  yd_friend_business_brands?: string
  yd_dndcnxse?: Code
  yd_yjdqjpkczs?: Code
  /** The plan: where, why, with a new shop front before, and ready when. */
  yd_bjjh?: string
  yd_bjyy?: string
  yd_tymt?: string
  yd_jhwc?: string
  yd_jypp?: string
  yd_jypl?: string
  yd_fwmbkh?: string
  yd_jhfsdqy?: string
  yd_jhqynxse?: Code
  /** Square metres, staff, vehicles with two and four wheels, equipment of the office and of the workshop. */
  yd_mdmj?: Code
  yd_mdrypz?: Code
  yd_clpz2?: Code
  yd_clpz4?: Code
  yd_mdpgpz?: string
  yd_mdshpz?: string
  /** Films of the place before building and of the stock. */
  yd_sp1?: Code
  yd_sp4?: Code
  /** The acceptance: why the basic data changed, from which month the shop is assessed, photos and films. */
  yd_xgyy?: string
  yd_khny?: string
  yd_img?: string
  yd_sp2?: Code
  yd_sp3?: Code
  yd_mdfsdqy?: string
  yd_mdqynxse?: Code
}

type Camel<Name extends string> = Name extends `${infer First}_${infer Rest}`
  ? `${First}${Capitalize<Camel<Rest>>}`
  : Name

/** What a form sends: the record's fields, named in camel case. */
export type ProgrammeShopFields = Partial<Record<Camel<Exclude<keyof ProgrammeShop, 'id'>>, Code>> & {
  id?: Code
}

const recordName = (field: string) => field.replace(/[A-Z]/g, letter => '_' + letter.toLowerCase())

/** The stored value of a form field, as text. */
export const storedText = (record: Partial<ProgrammeShop>, field: keyof ProgrammeShopFields) =>
  String((record as Record<string, unknown>)[recordName(field)] ?? '')

/** What the backend sets or words itself, and the state, which goes on. */
const notCompared = ['id', 'ydVlmUserId', 'ydStatus', 'ydStatusNote']

/** An amount may come back as 85.5 where "85.50" was sent. */
function sameEntry(one: string, other: string) {
  const [first, second] = [one.trim(), other.trim()]
  return first === second || Boolean(first && second && Number(first) === Number(second))
}

/** Whether a record holds what a form sent. */
export const holds = (record: ProgrammeShop, fields: ProgrammeShopFields) =>
  Object.entries(fields).every(
    ([field, value]) =>
      notCompared.includes(field) ||
      sameEntry(storedText(record, field as keyof ProgrammeShopFields), String(value ?? '')),
  )

/** The types of shop; a record or a provider's own list may name others. */
export const shopTypes = ['新经销商', '现有经销商新建门店', '非专营二批专营']

export interface AuditLogEntry {
  info?: string | null
  addTime?: string
  remark?: string | null
}

export const isState = (record: Partial<ProgrammeShop> | undefined, ...states: number[]) =>
  isOneOf(record?.yd_status, ...states)
