import type { Navigation } from '@/app/page'
import { openedUserId } from '@/common/trade/masterRecord'
import { canBuyFor, startPurchase } from '@/common/trade/purchase'
import type { ShopRow } from './records'

/** What the shop list was opened for, as its address tells. */
export interface ListJob {
  /** "1": to manage the shops. */
  zdsgl?: string
  /** "1": to order on a shop's behalf, within the campaign `id` when there is one. */
  dkxd?: string
  id?: string
  /** "5" is the trade-in campaign. */
  act?: string
  /** "1": for the campaign of parking air conditioners. */
  zckt?: string
  /** "qualityBattery": to hand a shop back to the page below. */
  type?: string
}

export const inCampaign = ({ dkxd, id }: ListJob) => dkxd === '1' && Boolean(id)

export function openCampaignOrder(
  { openPage }: Navigation,
  { id, act }: ListJob,
  userId: string,
  dealerId?: string,
  shopName?: string,
) {
  if (!canBuyFor(dealerId)) return
  // The address names this shop: no earlier one may stay in the keys.
  startPurchase({ shopName })
  if (act === '5') openPage('/activity/oldForNew/zds', { id, userId, dealerId, act, dkxd: 1 })
  else openPage('/sfa/pages/placeOrder/placeOrderHd', { id, userId, dealerId })
}

/** The purchase with shop coupons, for a shop of the second generation. */
export function openCouponOrder({ openPage }: Navigation, { user_id, sfa_user_id, user_record_name }: ShopRow) {
  if (!canBuyFor(sfa_user_id)) return
  startPurchase({ shopName: user_record_name })
  openPage('/sfa/pages/orderTrack/cgxd', { userId: user_id, sfaUserId: sfa_user_id, dkxd: 1 })
}

export type OrderMode = 'goods' | 'scan'

export function openOrder(
  { openPage }: Navigation,
  mode: OrderMode,
  { zckt }: ListJob,
  { user_id, sfa_user_id, user_record_name }: ShopRow,
) {
  if (!canBuyFor(sfa_user_id)) return
  startPurchase({ zdsuserRecordId: sfa_user_id, shopName: user_record_name })
  openedUserId.set(user_id)
  if (mode === 'scan') openPage('/sfa/pages/placeOrder/orderDetail-code')
  else openPage('/sfa/pages/placeOrder/placeOrder', zckt === '1' ? { zckt } : {})
}
