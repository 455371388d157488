/*
 * Lists the distributors for the logged-in user, and the purchase orders of one dealer. The two go
 * to different backends under different identities: the session's user for the first, the sales
 * account for the second. Purchases cover whole days including today, so 7 days back span 8 dates,
 * asked for as one page of up to 9999 rows.
 */
import { globalData } from '@/app/globalData'
import { requests } from '@/common/requests/backend'
import { daysAgo } from '@/common/values/dates'
import { dataOf, listIn } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { fieldsOf, type ShopQuestion } from '@/home/shops/filters'
import type { PurchaseOrder } from '@/sfa/orders/purchases'
import type { ShopRow } from '@/home/shops/records'

export const readDistributors = async (question: ShopQuestion) =>
  listIn(
    dataOf(
      await requests.recycling<ShopRow[]>('appUserService/queryFxsListByApp', {
        operationUserId: sessionUser()?.userId,
        ...fieldsOf(question),
      }),
    ),
  )

/** What a dealer has ordered since so many days ago. */
export const readPurchases = async (dealerId: string, days: number) =>
  listIn(
    dataOf(
      await requests.sfa<PurchaseOrder[]>('order/orderListVLM', {
        orderKeyWord: '',
        orderStatus: '',
        page: 1,
        limit: 9999,
        submitDateStart: `${daysAgo(days)} 00:00:00`,
        submitDateEnd: `${daysAgo(0)} 23:59:59`,
        dealerId,
        userId: globalData.salesAccount?.userId,
      }),
    ),
  )
