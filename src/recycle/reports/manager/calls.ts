import type { Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { daysAgo } from '@/common/values/dates'
import { dataOf, listIn, rowsOf, type Maybe } from '@/common/requests/reply'
import { recyclingUserId } from '../../account'
import {
  negotiatedOrder,
  type Figure,
  type Id,
  type ReportOrderHead,
  type ReportPlatformApplication,
  type ReportSupplierEntry,
} from '../records'
import { tonnesOfEntries } from '../tonnes'

/** What one supplier has reported in a range of days. */
export interface SupplierTonnes {
  record_name?: string
  record_no?: Id
  record_id?: Id
  ybb?: Figure
}

/** One order of that supplier: its day and its tonnes. */
export interface OrderTonnes {
  bbrq?: string
  ybb?: Figure
  bb_id?: Id
}

interface Period {
  reportPlatformId: Id
  startTime: string
  endTime: string
}

/** Every platform, whether or not the manager is admitted to it. */
export const readAllPlatforms = async () =>
  rowsOf(
    await requests.doPostFQ<ReportPlatformApplication[]>('BaseRecordInfoService/queryReportPlatformList', {
      reportDate: daysAgo(0),
    }),
  )

export async function readSupplierTonnes({ keySearch, ...period }: Period & { keySearch: string }) {
  const reply = await requests.doPostRecycle<{ recordList?: Maybe<SupplierTonnes[]> }>(
    '/orderAppService/queryReportOrderRaskListByManager',
    { ...period, userId: recyclingUserId(), ...(keySearch && { keySearch }) },
  )
  return listIn(dataOf(reply)?.recordList)
}

export const readOrderTonnes = async (question: Period & { recordId: Id }) =>
  rowsOf(
    await requests.doPostRecycle<OrderTonnes[]>('/orderAppService/queryReportOrderRaskDetailByManager', {
      ...question,
    }),
  )

/**
 * Sends a "一单一议" order with all its entries. They are taken as the request goes out, because the look-up before a
 * repeat may find some of them saved. For the same reason the key is the order alone: a repeat with one more entry must
 * look first too.
 */
export function fillOrder(
  order: ReportOrderHead,
  entries: () => ReportSupplierEntry[],
  isDone: () => Promise<boolean>,
): Change {
  const send = () =>
    requests.doPostRecycle('reportOrderService/addReportOrderNew', {
      bbId: order.bbId,
      bbApplyId: order.bbApplyId,
      bbReportId: order.bbReportId,
      bbApplyPlatform: order.bbApplyPlatform,
      bbRecordPlatform: 'SCZX',
      bbApplyName: order.bbApplyName,
      bbFactoryId: order.bbFactoryId,
      bbWeight: tonnesOfEntries(entries()),
      bbManagerId: order.bbManagerId,
      bbManagerName: order.bbManagerName,
      bbType: negotiatedOrder,
      expectBbWeight: order.expectBbWeight,
      supplierInfoJson: JSON.stringify(entries()),
    })
  return { key: ['fillOrder', order.bbId], send, isDone }
}
