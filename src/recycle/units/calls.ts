import { sessionUser } from '@/common/session/current'
import { companyId, publishesForCompany, recyclingUserId } from '@/common/session/recyclingAccount'
import { readPricesInForce } from '../prices/calls'
import { priceQueryType } from '../prices/prices'
import { readNearbyUnits, readUnits, type RecyclerChoice } from './units'

const readPartners = (type: 1 | 2, recordInfo: string) =>
  readUnits('queryOrderRecordList', { userId: sessionUser()?.userId || recyclingUserId(), type, recordInfo })

/** The units that buy old batteries from the user, with their prices. */
export const readBuyingUnits = (recordInfo: string) => readPartners(1, recordInfo)

/** The units that the user collects from. */
export const readSellingUnits = (recordInfo: string) => readPartners(2, recordInfo)

/** The storage centres and transfer points nearby. */
export const readNearbyCollectors = (nearRecordInfo: string) =>
  readNearbyUnits({ nearRecordInfo, recordId: companyId(), sysPlatformStrList: 'SCZX,JZZYD', operationType: '3' })

/** What the user pays a seller. Anybody but a shop gets the dealers' prices, the user's own where it publishes any. */
export function readSellerPrices({ record_id = '', sys_platform }: RecyclerChoice) {
  const queryType = priceQueryType('company', 'transferPoint', 'direct')
  if (sys_platform === 'HSWD') return readPricesInForce(record_id, queryType)
  return readPricesInForce(publishesForCompany() ? companyId() : record_id, queryType, { gpUserType: 1 })
}

/** The prices at which the user sells, whoever buys. */
export const readCityPrices = () =>
  readPricesInForce(companyId(), priceQueryType('company', 'transferPoint', 'shop', 'direct'))
