import { requests } from '@/common/requests/backend'
import { defineHandOver } from '../navigation/handOver'
import { unansweredValue } from '../navigation/userStorage'
import { useAction } from '../records/action'

// New batteries that are traded for old ones: their purchases are tied to the order of the old.

/** The purchases that were placed for the trade-in form `form`, joined by ",". */
export const placedPurchases = defineHandOver<{ form: string; ids: string }>('purchOrderId', { kept: true })

/** The order that the trade-in form `form` has become: purchases whose answer comes only then are tied to it. */
export const tradeInOrder = defineHandOver<{ form: string; outId: string }>('tradeInOrder')

/** The purchases that were placed for an old-battery order, until their tie is answered. */
export const untiedPurchases = (outId: string) => unansweredValue<string>(`purchases for old batteries ${outId}`)

/** Ties purchases, joined by ",", to the old-battery order that they are traded for. */
export async function tiePurchases(outId: string, ids: string) {
  const untied = untiedPurchases(outId)
  untied.set(ids)
  const fields = { orderId: outId, purchaseOrderId: ids }
  const reply = await requests.recycling('outOrderAppController/addPurchaseOrder', fields)
  untied.remove()
  return reply
}

/**
 * The trade-in form `form` has become the order `outId`.
 *
 * @param sent the purchases that went out with it
 * @param placed those that the form knows by now
 */
export function tradeInOrdered(form: string, outId: string, sent: string, placed = sent) {
  tradeInOrder.set({ form, outId })
  if (placed !== sent) void useAction().follow(tiePurchases(outId, placed))
}
