import type { Change } from '@/common/records/action'
import { orderIn } from '@/common/records/lostOrder'
import { setsOnly } from '@/common/records/recordChange'
import { companyId } from '@/common/session/recyclingAccount'
import { callOrders } from '../orders/calls'
import type { OldBatteryGroup } from '../stock/selection'
import { readNearbyUnits } from '../units/units'

/** The centres and outlets near the seller. */
export const readBuyers = (nearRecordInfo: string) =>
  readNearbyUnits({ recordId: companyId(), sysPlatformStrList: 'HSWD,SCZX', nearRecordInfo })

export interface NewOrder {
  orderId?: string | number
  orderNo?: string
  addTime?: string
}

/**
 * Sells batteries from stock; the backend prices them itself.
 *
 * @param orderId the order whose batteries these replace; empty for a new one
 */
export function saveSale(buyRecordId: string, groups: OldBatteryGroup[], orderId: string): Change<NewOrder> {
  const batteries = groups
    .flatMap(group => group.info)
    .map(({ goodsId, goodsHsNo, brand, time }) => ({ goodsId, goodsHsNo, brand, time }))
  const fields = { buyRecordId, yjTotalNum: batteries.length, orderId, goodsInfo: JSON.stringify(batteries) }
  return {
    ...(orderId ? { record: setsOnly(`batteries of order ${orderId}`, fields) } : orderIn('sold')),
    send: () => callOrders('addOutOrder', fields),
  }
}
