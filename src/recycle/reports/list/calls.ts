import { requests } from '@/common/requests/backend'
import { rowsOf } from '@/common/requests/reply'
import { recyclingUserId } from '@/recycle/account'
import { recordPlatform } from '../actor'
import type { Id, ReportOrderRow } from '../records'
import type { OrderFilters } from './filters'

export interface OrderQuestion extends OrderFilters {
  type?: string
  reportId?: Id
  keySearch: string
}

/** The user's orders on a platform, the newest first. Without a platform there are none. */
export async function readReportOrders(question: OrderQuestion, page: number, limit: number) {
  const { type, reportId, keySearch, bbStatus, days } = question
  if (reportId == null || reportId === '') return []
  return rowsOf(
    await requests.doPostRecycle<ReportOrderRow[]>('/orderAppService/queryReportOrderList', {
      bbApplyId: recyclingUserId(),
      bbRecordPlatform: recordPlatform(type),
      startTime: `${days[0]} 00:00:00`,
      endTime: `${days[1]} 23:59:59`,
      keySearch,
      reportId,
      bbStatus,
      page,
      limit,
    }),
  )
}
