import { requests, type Fields } from '@/common/requests/backend'
import { daysAgo } from '@/common/values/dates'
import type { PriceRuleRow } from '@/common/values/prices'
import { rowsOf, type Maybe } from '@/common/requests/reply'

/** A unit of the recycling chain as the choosers list it. Its name and number come under two sets of names. */
export interface RecyclerChoice {
  dgId?: string
  dgType?: number | string
  dgName?: string
  dgContactName?: string
  dgMobile?: string
  dgAddress?: string
  /** The company record that owns a recycling channel. */
  dgDealerId?: string
  /** A channel's kind, see `channelKinds`. */
  dgIsDept?: number | string
  /** A channel's province, city and district, and the district's code under two names. */
  areaAddress?: string
  dgAreaId?: number | string
  twonId?: number | string
  record_id?: string
  record_name?: string
  record_contact_name?: string
  record_contact_mobile?: string
  record_address?: string
  record_enterprise_properties?: string
  provinceName?: string
  cityName?: string
  districtName?: string
  /** Kilometres. */
  distance?: number | string
  sys_platform?: string
  /** The unit's own user, on the main platform and on the sales backend. */
  userId?: string
  sfaUserId?: string
  priceList?: Maybe<PriceRuleRow[]>
  /** The day on which the prices were read: they hold for no other. */
  pricedOn?: string
}

export const fullAddress = ({ provinceName, cityName, districtName, record_address }: RecyclerChoice) =>
  [provinceName, cityName, districtName, record_address].join('')

export async function readUnits(list: 'queryNearByRecordList' | 'queryOrderRecordList', fields: Fields) {
  const pricedOn = daysAgo(0)
  const units = rowsOf(await requests.recycling<RecyclerChoice[]>(`BaseRecordInfoService/${list}`, fields))
  return units.map(unit => ({ ...unit, pricedOn }))
}

export const readNearbyUnits = (fields: Fields) => readUnits('queryNearByRecordList', fields)
