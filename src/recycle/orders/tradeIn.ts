import type { Navigation } from '@/app/page'
import { canBuyFor, startPurchase, type Purchase } from '@/common/trade/purchase'
import type { OutOrderHeader } from './records'

/** What ties a purchase of new batteries to old ones; what is not named is emptied. */
export function openTradeInForm({ openPage }: Navigation, ties: Purchase = {}) {
  startPurchase({ ...ties, orderType: 'tradeIn' })
  openPage('/sfa/pages/placeOrder/placeOrder', { orderType: 'tradeIn' })
}

/**
 * Orders the new batteries of a trade-in. The buyer of the old ones orders on the seller's behalf; the seller orders
 * for itself. Gives false when nothing opened.
 */
export function startTradeIn(navigation: Navigation, order: OutOrderHeader, asBuyer: boolean) {
  if (asBuyer && !canBuyFor(order.sfaUserId)) return false
  const { outId: listoutId, outRecycleNetworkId, sfaUserId: zdsuserRecordId, outRecycleName: shopName } = order
  openTradeInForm(navigation, { listoutId, outRecycleNetworkId, ...(asBuyer && { zdsuserRecordId, shopName }) })
  return true
}
