import { globalData } from '@/app/globalData'
import { requests } from '@/common/requests/backend'
import { isSet } from '@/common/values/codes'
import { rowsOf } from '@/common/requests/reply'
import { companyId } from '@/common/session/recyclingAccount'
import { callOrders } from '@/recycle/orders/calls'
import type { OutOrderRow } from '@/recycle/orders/records'
import { cleaned } from '@/sfa/customers/texts'
import type { orderMonthWindow } from '@/sfa/orders/monthWindows'
import type { PurchaseOrder } from '@/sfa/orders/purchases'

interface ListedOrder extends Omit<PurchaseOrder, 'goodsCount' | 'sendCount'> {
  orderCount?: number | string
  deliveryCount?: number | string
}

/** The batteries that a shop ordered within a period. */
export async function readShopPurchases(dealerId: string, period: ReturnType<typeof orderMonthWindow>) {
  const fields = { orderKeyWord: '', orderStatus: '', dealerId, userId: globalData.salesAccount?.userId, ...period }
  const rows = rowsOf(await requests.sfa<ListedOrder[]>('order/orderListXCX', fields))
  return rows.map((row): PurchaseOrder => {
    const { orderCount, deliveryCount, ...order } = cleaned(row)
    return { ...order, goodsCount: orderCount, sendCount: deliveryCount }
  })
}

/**
 * The old batteries that a shop has sold to the user's company, all at once. Without one of the two nothing is asked:
 * the backend could take that for everybody's orders.
 */
export async function readShopSales(recordUserId: string | undefined) {
  const recycleRecordId = companyId()
  if (!isSet(recordUserId) || !isSet(recycleRecordId)) return []
  const fields = { outStatus: 0, page: 1, type: '2', limit: 9999, recordUserId, recycleRecordId }
  return rowsOf(await callOrders<OutOrderRow[]>('queryOrderList', fields))
}
