import { unansweredValue } from '@/common/navigation/userStorage'
import { callOrders } from '../orders/calls'

/** The purchases that were placed for an old-battery order, until their tie is answered. */
export const untiedPurchases = (outId: string) => unansweredValue<string>(`purchases for old batteries ${outId}`)

/** Ties purchases, joined by ",", to the old-battery order that they are traded for. */
export async function tiePurchases(outId: string, ids: string) {
  const untied = untiedPurchases(outId)
  untied.set(ids)
  const reply = await callOrders('addPurchaseOrder', { orderId: outId, purchaseOrderId: ids })
  untied.remove()
  return reply
}
