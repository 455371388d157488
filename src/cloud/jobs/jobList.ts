import { watch } from 'vue'
import { accepted } from '@/common/backend'
import { usePagedList, type ListPage } from '@/common/pagedList'
import { jobCaller } from './caller'
import { callJobs, listIn } from './calls'
import type { DistributeOrder } from './records'

/** A list of what the caller has to do. The account can come after the page: only then there is something to ask for. */
export function useJobList<Row>(load: (page: number, limit: number) => Promise<ListPage<Row> | undefined>, limit = 10) {
  const list = usePagedList<Row>(async (page, size) => (jobCaller().userId ? load(page, size) : { rows: [] }), limit)
  watch(
    () => jobCaller().userId,
    userId => userId && list.refresh(),
  )
  return list
}

/** One page of delivery or rescue jobs. The first shows whatever came with it; a refused one leaves the list as it is. */
export async function listJobs(
  optCode: string,
  type: number | string,
  keyWords: string,
  pageNo: number,
  pageSize: number,
) {
  const { userId, dealerId, dealerStatus, userType } = jobCaller()
  const reply = await callJobs<{ dataKey?: DistributeOrder[] } | null>(optCode, {
    userId,
    distributeType: '1',
    dlTopDealerStatus: dealerStatus,
    dealerId,
    userType,
    type,
    keyWords,
    pageNo,
    pageSize,
  })
  const rows = reply.biz?.data?.dataKey
  return accepted(reply) || (rows && pageNo === 1) ? { rows: listIn(rows) } : undefined
}
