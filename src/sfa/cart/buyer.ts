import { globalData } from '@/app/globalData'
import { isOneOf } from '@/common/values/codes'
import { buyingShopId } from '@/common/trade/purchase'
import { sessionUser } from '@/common/session/current'

/** Who buys. The sales backend knows a buyer by two ids: carts hang on its user id, orders and addresses on its dealer id. */

export const ownUserId = () => globalData.salesAccount?.userId ?? ''
export const ownDealerId = () => globalData.salesAccount?.userRecordId ?? ''
/** The user's id on the recycling backend. */
export const loginUserId = () => sessionUser()?.userId ?? ''

/** The shop that the order is placed for, empty for an own purchase. Its one id stands for both. */
export const shopId = () => buyingShopId.get() ?? ''

export const buyerUserId = () => shopId() || ownUserId()
export const buyerDealerId = () => shopId() || ownDealerId()

/** The ids of the confirm page, where some campaigns name their shop in the address. */
export function confirmBuyer({ type, dealerId = '' }: { type?: string; dealerId?: string }) {
  const shop = isOneOf(type, 2, 5, 6) ? dealerId : ''
  return {
    /** Whose cart becomes the pre-order. */
    cart: shop || buyerUserId(),
    /** Whose own and saved addresses are offered. */
    dealer: shop || buyerDealerId(),
    /** The buyer, where only the page's address names it. */
    namedShop: shop,
    /** `dealerId` of the order. */
    order: dealerId || buyerDealerId(),
  }
}
