import type { PageAddress } from '@/app/registry'
import type { QueryValues } from '@/app/stack'
import { sessionUser } from '@/common/session/current'
import { wholesaleId } from '@/common/session/roles'
import type {
  CityCardRow,
  ProviderCardRankRow,
  ShopCardRankRow,
  WarrantyCardCounts,
  WarrantyCardMonthRow,
} from './records'

/** A line of the figures pages: what was counted, and the page that shows more of it. */
export interface CountLine {
  name?: string
  count: WarrantyCardCounts['allCount']
  page: PageAddress
  query: QueryValues
}

const cardList = '/zbk/pages/statistics/zbk-list'
const providerRanking = '/zbk/pages/statistics/ranking-list-FWS'

/** The cards of a month that a shop or provider has generated; with `byShops`, those of all the provider's shops. */
export function monthLine({ month, zbkcount }: WarrantyCardMonthRow, byShops = false): CountLine {
  const party = byShops ? { userId: sessionUser()?.userId } : { dealer_id: wholesaleId() }
  return { name: month, count: zbkcount, page: cardList, query: { startDay: month, ...party } }
}

export const shopLine = ({ d_company_name, dealer_id, zbkcount }: WarrantyCardMonthRow, month: string): CountLine => ({
  name: d_company_name,
  count: zbkcount,
  page: cardList,
  query: { startDay: month, dealer_id },
})

/** The cards of a month in all cities of a manager. */
export const managerMonthLine = ({ month, zbkcount }: WarrantyCardMonthRow): CountLine => ({
  name: month,
  count: zbkcount,
  page: providerRanking,
  query: { current: 0, startDay: month, area: 1 },
})

export const cityLine = ({ cityId, cityName, zbkCount }: CityCardRow, month: string): CountLine => ({
  name: cityName,
  count: zbkCount,
  page: providerRanking,
  query: { current: 1, cityId, startDay: month, address: cityName },
})

export const providerLine = (row: ProviderCardRankRow, month: string): CountLine => ({
  name: row.user_record_name,
  count: row.allCount,
  page: cardList,
  query: { userId: row.user_id, dealerId1: row.wholesaleId, startDay: month },
})

export const rankedShopLine = ({ user_record_name, wholesaleId, zbkcount }: ShopCardRankRow, month: string) =>
  shopLine({ d_company_name: user_record_name, dealer_id: wholesaleId, zbkcount }, month)
