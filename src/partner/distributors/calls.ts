import { globalData } from '@/app/globalData'
import { callOrderServer, requests, type Fields } from '@/common/backend'
import { daysAgo } from '@/common/dates'
import { dataOf, listIn, rowsOf } from '@/common/reply'
import { sessionUser } from '@/common/session/current'
import type { PurchaseOrder } from '@/home/shopProfile/purchases'
import type { ShopRow } from '@/home/shops/records'

export interface PointsEntry {
  d_operate_info?: string
  d_operate_time?: string
  d_operate_value?: number | string
}

export const readDistributors = async (filters: Fields) =>
  rowsOf(
    await requests.doPostRecycle<ShopRow[]>('appUserService/queryFxsListByApp', {
      operationUserId: sessionUser()?.userId,
      ...filters,
    }),
  )

/** What a dealer has ordered since so many days ago. */
export const readPurchases = async (dealerId: string, days: number) =>
  rowsOf(
    await requests.doPostSfa<PurchaseOrder[]>('order/orderListVLM', {
      orderKeyWord: '',
      orderStatus: '',
      page: 1,
      limit: 9999,
      submitDateStart: `${daysAgo(days)} 00:00:00`,
      submitDateEnd: `${daysAgo(0)} 23:59:59`,
      dealerId,
      userId: globalData.userListSFA?.userId,
    }),
  )

export async function readPointsLog(workerId: string) {
  type Wallet = { dealerWalletList?: PointsEntry[] }
  const wallet = dataOf(await callOrderServer<Wallet>('dealer.frame.dealer', 'queryDealerWalletData', { workerId }))
  return listIn(wallet?.dealerWalletList)
}
