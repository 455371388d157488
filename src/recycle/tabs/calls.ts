import { globalData } from '@/app/globalData'
import type { Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { isOneOf } from '@/common/values/codes'
import { exact } from '@/common/values/numbers'
import type { PriceRuleRow } from '@/common/values/prices'
import { dataOf, listIn, type Maybe } from '@/common/requests/reply'
import { companyId, isTransferPoint, ownCompanyId, userType } from '../account'
import type { Figure } from '../orders/records'
import { readPricesInForce } from '../prices/calls'
import { priceQueryType } from '../prices/prices'
import { readNearbyUnits } from '../units/units'

/** What a unit has collected this month, and what it pays. */
export interface RecoveryTotals {
  /** Tonnes collected in batches. */
  plTotalWeigth?: Figure
  /** Tonnes collected from other units. */
  qtTotalWeigth?: Figure
  /** The number of unfinished orders. */
  qtWwcdd?: Figure
  priceType?: string | null
  priceList?: Maybe<PriceRuleRow[]>
}

/** What a unit has sold this month. */
export interface SaleTotals {
  /** Tonnes sold in batches. */
  plTotalWeigth?: Figure
  /** The number of unfinished orders. */
  qtWwcdd?: Figure
  /** Kilograms in stock that no order holds yet. */
  totalWeigth?: Figure
}

/** The transfer orders that wait for a factory, and what it pays. */
export interface FactoryTransferSummary {
  num?: Figure
  /** Tonnes. */
  totalWeight?: Figure
  priceList?: Maybe<PriceRuleRow[]>
}

/** A unit that has done nothing yet may get an empty reply. */
const readOwn = async <Totals>(path: string): Promise<Partial<Totals>> =>
  dataOf(await requests.doPostRecycle<Totals>(path, { recordId: companyId() })) ?? {}

export const readRecoveryTotals = () => readOwn<RecoveryTotals>('outOrderAppController/queryRecoveryGoodsTotal')

export const readSaleTotals = () => readOwn<SaleTotals>('outOrderAppController/querySaleGoodsTotal')

export const readFactorySummary = () =>
  readOwn<FactoryTransferSummary>('BaseRecordInfoService/queryRecyclingFactoryTransferOrderNum')

/** The row of the factory's price per tonne, once it has one. */
export const factoryPrice = (summary?: FactoryTransferSummary) => listIn(summary?.priceList).at(0)

export const saveFactoryPrice = (priceInfo: string): Change => ({
  key: ['factory price', priceInfo],
  send: () =>
    requests.doPostRecycle('BaseRecordInfoService/udpateRecordPrice', {
      recordId: ownCompanyId(),
      priceType: 'ZL',
      priceInfo,
    }),
  isDone: async () => exact(factoryPrice(await readFactorySummary())?.gpPrice).eq(priceInfo),
})

/** The storage centres that an outlet sells to. */
export const readRelatedCentres = () =>
  readNearbyUnits({ recordId: companyId(), sysPlatformStrList: 'SCZX', nearRecordInfo: '', operationType: 1 })

/** The recycling centre's own prices: a shop's of its city, everybody else's standard prices of both kinds. */
export const readCentrePrices = () =>
  readPricesInForce(companyId(), priceQueryType('direct'), userType() === 'ZDS' ? {} : { gpUserType: 0 })

/** The factories and transfer points nearby. Providers of some regions get a transfer point's list. */
export function readCentreBuyers() {
  const { provinceName, cityName } = globalData.loginUserSysPlatform ?? {}
  const asTransferPoint =
    isTransferPoint() ||
    isOneOf(provinceName, '湖北省', '河北省', '河南省', '江苏省') ||
    isOneOf(cityName, '梧州市', '北京市', '天津市')
  return readNearbyUnits({ recordId: companyId(), sysPlatformStrList: 'HSGC', operationType: asTransferPoint ? 6 : 7 })
}
