/*
 * Reads return jobs and confirms that their goods came back. The list and the confirmation go to
 * one service through `callReturns`, the details of one job through `callJobs`. `finishReturn`
 * sends nothing by itself: it builds a change whose record reads the job again with `readReturn`,
 * so the job's status on the server tells whether the confirmation took effect.
 */
import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { callOrderServer, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dataOf, listIn } from '@/common/requests/reply'
import { jobCaller, ownUserId } from '@/cloud/jobs/caller'
import { callJobs } from '@/cloud/jobs/calls'
import type { ListedJob } from '@/cloud/jobs/records'
import type { ReturnJob } from './returns'

const callReturns = <Data = unknown>(optCode: string, fields: Fields) =>
  callOrderServer<Data>('distribute.frame.service', optCode, fields)

/** One page of return jobs. The provider asks for them, whoever is logged in. */
export async function readReturns(
  { type, keyWords }: { type: number; keyWords: string },
  pageNo: number,
  pageSize: number,
) {
  const { userId, dealerId, dealerStatus } = jobCaller()
  const reply = await callReturns<{ dataKey?: ListedJob[] }>('queryTradeDistributeListByKeyWordsForNewVersion', {
    pageNo,
    pageSize,
    userId,
    dealerId,
    keyWords,
    userType: 1,
    type,
    dlTopDealerStatus: dealerStatus,
    distributeType: 3,
  })
  return listIn(dataOf(reply)?.dataKey)
}

export async function readReturn(jobId: string) {
  const { dealerId, userId } = jobCaller()
  return dataOf(await callJobs<ReturnJob>('queryDistributeRefundOrderDetail', { dId: jobId, dealerId, userId }))
}

/** Tells the server that the goods came back. */
export const finishReturn = (jobId: string): Change => ({
  record: changedRecord({
    name: `return ${jobId}`,
    entered: 'nothing',
    async read() {
      const dStatus = (await readReturn(jobId))?.tradeDistributeInfo?.dStatus
      // An answer without a status counts as not read, so it can't pass for a state of the job.
      return dStatus ? { dStatus } : undefined
    },
    shown: { dStatus: '50' },
    // A job still read as '50' is open, one read as '80' is done.
    isDone: ({ dStatus }) => sameCode(dStatus, 80),
  }),
  send: () => callReturns('deliverFinishDistributeRefundOrder', { dIds: jobId, userId: ownUserId(), userType: 1 }),
})
