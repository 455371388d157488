import { needed } from '@/common/requests/failure'
import { orderType } from '@/common/trade/purchase'
import { confirmBuyer, ownDealerId, shopId } from '../cart/buyer'
import { actingIds } from '../orders/acting'
import type { CartOrderFields } from './calls'
import { groupsToSend, isSeries, type ConfirmQuery, type PreOrder } from './preOrder'

/** Of the campaigns and the series, none is bought for old batteries. */
export const isTradeIn = (query: ConfirmQuery) =>
  orderType.get() === 'tradeIn' && query.type === '0' && !isSeries(query)

/** Whether "查看订单" opens the purchases, whoever the user is. */
export const leadsToPurchases = (query: ConfirmQuery) =>
  isSeries(query) || Boolean(query.yjhxType) || (query.type === '6' && query.dkxd !== '1') || query.dkxd === '2'

export interface OrderEntries {
  deliverId: string
  remark: string
}

/** Throws without the accounts that the order needs. */
export function orderFields(
  query: ConfirmQuery,
  preOrder: PreOrder,
  entered: OrderEntries,
  tradeInSupplier?: string | number,
): CartOrderFields {
  const tradeIn = isTradeIn(query)
  const supplier = shopId() ? needed(ownDealerId()) : tradeIn && tradeInSupplier
  return {
    orderId: '',
    dealerId: needed(confirmBuyer(query).order),
    addrId: entered.deliverId,
    orderRemark: entered.remark,
    dataArray: JSON.stringify(groupsToSend(preOrder)),
    actId: query.type ?? '',
    actType: isSeries(query) ? 3 : shopId() ? 2 : tradeIn ? 4 : 1,
    userActId: query.id ?? '',
    ...(tradeIn && { orderType: 'tradeIn' }),
    ...(supplier && { supperIds: supplier }),
    ...actingIds(),
  }
}
