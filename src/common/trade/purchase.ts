import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useKept } from '../forms/draft'
import { isSet } from '../values/codes'
import { defineHandOver } from '../navigation/handOver'

/** The shop on whose behalf a battery order is placed; empty for an own purchase. */
export const buyingShopId = defineHandOver<string>('zdsuserRecordId', { kept: true })
/** Its name, or that of the shop which a campaign page's address names. */
export const shopName = defineHandOver<string>('shopName', { kept: true })
/** The old-battery order that a trade-in is tied to, and its buyer, who supplies the new batteries. */
export const oldBatteryOrderId = defineHandOver<string>('listoutId', { kept: true })
export const oldBatteryBuyerId = defineHandOver<string>('outRecycleNetworkId', { kept: true })
/** The form that waits for the purchases of a trade-in, while its old-battery order does not exist yet. */
export const tradeInForm = defineHandOver<string>('tradeInForm', { kept: true })
/** "tradeIn" or "sale": what the catalogue was opened for. */
export const orderType = defineHandOver<string>('orderType', { kept: true })

/** By the names under which an open page keeps them. */
const parts = {
  zdsuserRecordId: buyingShopId,
  shopName,
  listoutId: oldBatteryOrderId,
  outRecycleNetworkId: oldBatteryBuyerId,
  tradeInForm,
  orderType,
}

/** For whom and for what new batteries are ordered. */
export type Purchase = { [Part in keyof typeof parts]?: string }

const partNames = Object.keys(parts) as (keyof Purchase)[]

/** Before every way into an ordering page. It obeys whatever is set, so all parts are written together. */
export function startPurchase(purchase: Purchase = {}) {
  for (const name of partNames) parts[name].set(purchase[name] ?? '')
}

const presentPurchase = (): Purchase => Object.fromEntries(partNames.map(name => [name, parts[name].get()]))

/**
 * For an ordering page, before anything that asks who buys: it keeps the purchase that it was opened for, whatever the
 * pages above it have begun.
 *
 * @param opened for a page whose address alone tells who buys
 */
export function usePurchase(opened = presentPurchase()) {
  const purchase = useKept('purchase', opened)
  startPurchase(purchase)
  usePage().onShow(() => startPurchase(purchase))
}

/** The ordering pages take an empty id for the user's own purchase: a shop without one is told, and nothing opens. */
export function canBuyFor(sfaUserId?: string): sfaUserId is string {
  if (!isSet(sfaUserId)) showToast('该用户没有采购账号，不能代客下单')
  return isSet(sfaUserId)
}
