import { globalData } from '@/app/globalData'
import { isOneOf } from '@/common/values/codes'
import { companyId, isTransferPoint, userType } from '@/common/session/recyclingAccount'
import { readPricesInForce } from '../prices/calls'
import { priceQueryType } from '../prices/prices'
import { readNearbyUnits } from '../units/units'

/** A shop's prices: those of its city. */
export const readShopPrices = () => readPricesInForce(companyId(), priceQueryType('shop', 'direct'))

/** A provider's standard prices, of both kinds. */
export const readStandardPrices = () =>
  readPricesInForce(companyId(), priceQueryType('direct', 'company', 'transferPoint'), { gpUserType: 0 })

/** The factories and transfer points nearby, with what they pay. */
export const readNearbyBuyers = () =>
  readNearbyUnits({
    recordId: companyId(),
    sysPlatformStrList: 'HSGC',
    nearRecordInfo: '',
    operationType: isTransferPoint() ? 6 : 7,
  })

/** The recycling centre's own prices: a shop's of its city, everybody else's standard prices of both kinds. */
export const readCentrePrices = () =>
  readPricesInForce(companyId(), priceQueryType('direct'), userType() === 'ZDS' ? {} : { gpUserType: 0 })

/** The factories and transfer points nearby. Providers of some regions get a transfer point's list. */
export function readCentreBuyers() {
  const { provinceName, cityName } = globalData.loginReply ?? {}
  const asTransferPoint =
    isTransferPoint() ||
    isOneOf(provinceName, '湖北省', '河北省', '河南省', '江苏省') ||
    isOneOf(cityName, '梧州市', '北京市', '天津市')
  return readNearbyUnits({ recordId: companyId(), sysPlatformStrList: 'HSGC', operationType: asTransferPoint ? 6 : 7 })
}
