import { isSet, splitCodes } from '@/common/values/codes'
import { unlessRefused } from '@/common/requests/quietly'
import { readOrder } from '@/sfa/orders/calls'
import { deliveredCount, orderedCount, type SfaOrderLine } from '@/sfa/orders/records'
import type { Figure } from '../orders/records'

/** An order of new batteries, against which old ones are handed in. */
interface Purchase {
  orderNo?: string
  orderGoods: SfaOrderLine[]
}

async function readPurchase(orderId: string): Promise<Purchase | undefined> {
  const order = await readOrder(orderId)
  return order && { orderNo: order.order.orderNo, orderGoods: order.orderGoods }
}

/** The purchases of these ids, joined by ",", with their sums. One that the backend won't give is left out. */
export async function readPurchases(ids: Figure | undefined) {
  const each = [...new Set(splitCodes(ids).filter(isSet))]
  const purchases = (await Promise.all(each.map(id => unlessRefused(readPurchase(id))))).flatMap(one => one ?? [])
  const goods = purchases.flatMap(purchase => purchase.orderGoods)
  return {
    purchases,
    ordered: orderedCount(goods),
    delivered: deliveredCount(goods),
  }
}
