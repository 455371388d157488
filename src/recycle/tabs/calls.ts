import type { Change } from '@/common/records/action'
import { setsOnly } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import type { PriceRuleRow } from '@/common/values/prices'
import { dataOf, listIn, type Maybe } from '@/common/requests/reply'
import { companyId, ownCompanyId } from '@/common/session/recyclingAccount'
import type { Figure } from '../orders/records'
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
interface SaleTotals {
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
  dataOf(await requests.recycling<Totals>(path, { recordId: companyId() })) ?? {}

export const readRecoveryTotals = () => readOwn<RecoveryTotals>('outOrderAppController/queryRecoveryGoodsTotal')

export const readSaleTotals = () => readOwn<SaleTotals>('outOrderAppController/querySaleGoodsTotal')

export const readFactorySummary = () =>
  readOwn<FactoryTransferSummary>('BaseRecordInfoService/queryRecyclingFactoryTransferOrderNum')

/** The row of the factory's price per tonne, once it has one. */
export const factoryPrice = (summary?: FactoryTransferSummary) => listIn(summary?.priceList).at(0)

export const saveFactoryPrice = (priceInfo: string): Change => ({
  record: setsOnly('own factory price', { priceInfo }),
  send: () =>
    requests.recycling('BaseRecordInfoService/udpateRecordPrice', {
      recordId: ownCompanyId(),
      priceType: 'ZL',
      priceInfo,
    }),
})

/** The storage centres that an outlet sells to. */
export const readRelatedCentres = () =>
  readNearbyUnits({ recordId: companyId(), sysPlatformStrList: 'SCZX', nearRecordInfo: '', operationType: 1 })
