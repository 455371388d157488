import { showToast } from '@/app/ui'
import { isSet } from '../values/codes'
import { defineHandOver } from '../navigation/handOver'

/** The shop on whose behalf a battery order is placed; empty for an own purchase. */
export const zdsuserRecordId = defineHandOver<string>('zdsuserRecordId', { kept: true })
/** The old-battery order that a trade-in is tied to, and its buyer, who supplies the new batteries. */
export const listoutId = defineHandOver<string>('listoutId', { kept: true })
export const outRecycleNetworkId = defineHandOver<string>('outRecycleNetworkId', { kept: true })

/** Before every way into the order form. It obeys whatever is set, so all three are written together. */
export function startPurchase(
  ties: { zdsuserRecordId?: string; listoutId?: string; outRecycleNetworkId?: string } = {},
) {
  zdsuserRecordId.set(ties.zdsuserRecordId ?? '')
  listoutId.set(ties.listoutId ?? '')
  outRecycleNetworkId.set(ties.outRecycleNetworkId ?? '')
}

/** The ordering pages take an empty id for the user's own purchase: a shop without one is told, and nothing opens. */
export function canBuyFor(sfaUserId?: string): sfaUserId is string {
  if (!isSet(sfaUserId)) showToast('该用户没有采购账号，不能代客下单')
  return isSet(sfaUserId)
}
