/*
 * Reads the tonnes reported in a range of days, in two steps. One call lists the suppliers with
 * their tonnes and can be narrowed by a search, the other lists the orders of a single supplier,
 * asked for by `recordId`.
 */
import { requests } from '@/common/requests/backend'
import { dataOf, listIn, rowsOf, type Maybe } from '@/common/requests/reply'
import { recyclingUserId } from '@/common/session/recyclingAccount'
import type { Figure, Id } from '../records'

/** What one supplier has reported in a range of days. */
export interface SupplierTonnes {
  record_name?: string
  record_no?: Id
  record_id?: Id
  ybb?: Figure
}

/** One order of that supplier: its day and its tonnes. */
interface OrderTonnes {
  bbrq?: string
  ybb?: Figure
  bb_id?: Id
}

interface Period {
  reportPlatformId: Id
  startTime: string
  endTime: string
}

/**
 * The user id is added here. An empty `keySearch` is left out of the request, because spreading an
 * empty text adds no field.
 */
export async function readSupplierTonnes({ keySearch, ...period }: Period & { keySearch: string }) {
  const reply = await requests.recycling<{ recordList?: Maybe<SupplierTonnes[]> }>(
    '/orderAppService/queryReportOrderRaskListByManager',
    { ...period, userId: recyclingUserId(), ...(keySearch && { keySearch }) },
  )
  return listIn(dataOf(reply)?.recordList)
}

export const readOrderTonnes = async (question: Period & { recordId: Id }) =>
  rowsOf(
    await requests.recycling<OrderTonnes[]>('/orderAppService/queryReportOrderRaskDetailByManager', {
      ...question,
    }),
  )
