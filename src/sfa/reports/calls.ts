import { callSales, requests } from '@/common/requests/backend'
import { anyDataOf, dataOf, listIn, type Maybe } from '@/common/requests/reply'
import { ownDealerId, ownUserId } from '../cart/buyer'

/** A number, its digits, or nothing. */
type Figure = Maybe<string | number>

export interface ReplenishmentRow {
  zdsName?: string
  /** Warranty cards. */
  tempZbkCount?: Figure
  /** The suggested replenishment of a day, or the deliveries of a week. */
  tempBhPsCount?: Figure
  /** It starts expanded. */
  open?: unknown
  goodsDetail?: Maybe<{ goodsSku?: string; goodsName?: string; zbkCount?: Figure; bhPsCount?: Figure }[]>
}

interface ReplenishmentQuestion {
  reportType: string
  startDate: string
  endDate: string
  keyName: string
  userClass: string
  intervalValue: string
  /** 1 by warranty cards, 2 by the second figure. */
  orderByType: number
}

export async function readReplenishment(question: ReplenishmentQuestion) {
  const fields = { userId: ownUserId(), ...question, page: 1, limit: 99999 }
  const path = '/actMeetingSale/getZvZdsReplenishmentReport'
  return listIn(dataOf(await callSales<{ list?: Maybe<ReplenishmentRow[]> }>(path, fields))?.list)
}

/** The fields m1 to m12 hold the targets of the months. */
type TargetPlan = { target_type: string } & Partial<Record<`m${number}`, Figure>>

export interface MonthlySalesReport {
  dealerCount?: Figure
  planList?: Maybe<TargetPlan[]>
  newCount?: Figure
  actCount?: Figure
  saleCount?: Figure
  visitCount?: Figure
  saleDayList?: Maybe<{ days?: string; num?: Figure; kvah?: Figure }[]>
  visitMap?: Maybe<{ dealerNum?: Figure; num?: Figure }>
  dealerStatusList?: Maybe<{ dealer_status: string | number; num?: Figure }[]>
  saleTypeNum?: Maybe<{ order_type: string; 'count(order_type)'?: Figure }[]>
  saleTypeList?: Maybe<{ order_type: string; num?: Figure; kvah?: Figure }[]>
}

export const readSalesReport = async (dateTime: string) =>
  anyDataOf(
    await requests.sfa<MonthlySalesReport>('/report/querySfaDealerList', { managerId: ownDealerId(), dateTime }),
  )
