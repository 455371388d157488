import type { Change } from '@/common/records/action'
import { callOrderServer, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dataOf, listIn } from '@/common/requests/reply'
import { jobCaller, ownUserId } from '@/cloud/jobs/caller'
import { callJobs } from '@/cloud/jobs/calls'
import type { DistributeOrder, JobHolder } from '@/cloud/jobs/records'
import type { DistributeRefundDetail } from './returns'

const callReturns = <Data = unknown>(optCode: string, fields: Fields) =>
  callOrderServer<Data>('distribute.frame.service', optCode, fields)

/** One page of return jobs. The provider asks for them, whoever is logged in. */
export async function readReturns(
  { type, keyWords }: { type: number; keyWords: string },
  pageNo: number,
  pageSize: number,
) {
  const { userId, dealerId, dealerStatus } = jobCaller()
  const reply = await callReturns<{ dataKey?: DistributeOrder[] }>('queryTradeDistributeListByKeyWordsForNewVersion', {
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

export async function readReturn(dId: string) {
  const { dealerId, userId } = jobCaller()
  return dataOf(await callJobs<DistributeRefundDetail>('queryDistributeRefundOrderDetail', { dId, dealerId, userId }))
}

/** Tells the server that the goods came back. */
export const finishReturn = (dId: string): Change => ({
  record: {
    name: `return ${dId}`,
    async read() {
      const dStatus = (await readReturn(dId))?.tradeDistributeInfo?.dStatus
      return dStatus ? { dStatus } : undefined
    },
    shown: { dStatus: '50' },
    isDone: ({ dStatus }: JobHolder) => sameCode(dStatus, 80),
  },
  send: () => callReturns('deliverFinishDistributeRefundOrder', { dIds: dId, userId: ownUserId(), userType: 1 }),
})
