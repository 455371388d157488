import type { Change } from '@/common/records/action'
import { callOrderServer, type OrderServerCall } from '@/common/requests/backend'
import { isOneOf, sameCode } from '@/common/values/codes'
import { askQuietly } from '@/common/requests/quietly'
import { dataOf, listIn } from '@/common/requests/reply'
import { jobCaller } from './caller'
import type { DistributeOrder, DistributeOrderDetail, JobHolder } from './records'

/** One operation of the distribute service. */
export const callJobs = <Data = unknown>(optCode: string, fields?: OrderServerCall) =>
  callOrderServer<Data>('distribute.frame.service', optCode, fields)

/** A change to a job: sent with the sign of this app and the id of whoever makes it. */
export const changeJob = (optCode: string, fields: OrderServerCall) =>
  callJobs(optCode, { dOptSystem: '2', userId: jobCaller().userId, ...fields })

/** Said when a change got no answer and the job can't tell whether it was made. */
export const maybeDone = '网络异常，可能已提交成功，请返回查看订单'

/** One page of delivery or rescue jobs. */
export async function readJobs(
  optCode: string,
  type: number | string,
  keyWords: string,
  pageNo: number,
  pageSize: number,
) {
  const { userId, dealerId, dealerStatus, userType } = jobCaller()
  const reply = await callJobs<{ dataKey?: DistributeOrder[] }>(optCode, {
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
  return listIn(dataOf(reply)?.dataKey)
}

/** The whole job, without the parts that it lacks. */
export async function readJob(dId: string, isRescue = false): Promise<DistributeOrderDetail | undefined> {
  const optCode = isRescue ? 'queryDistributeOrderCPICMini' : 'queryDistributeOrderDetailMini'
  const job = dataOf(await callJobs<DistributeOrderDetail>(optCode, { dId }))
  const parts = Object.entries(job ?? {}).filter(([, part]) => part != null && part !== '')
  return parts.length ? Object.fromEntries(parts) : undefined
}

export const readHolder = async (dId: string) => (await readJob(dId))?.tradeDistributeInfo

/** The job is assigned to the caller. */
export const isMine = (job: JobHolder) => sameCode(job.dDistributeUserId, jobCaller().userId)

/** The caller has brought the job to one of these states, and not a colleague who works it by now. */
export const hasReached = (job: JobHolder | undefined, ...states: number[]) =>
  !!job && isOneOf(job.dStatus, ...states) && (isMine(job) || !job.dDistributeUserId)

export const arrive = (dId: string): Change => ({
  key: ['beginInstallMini', dId],
  send: () => changeJob('beginInstallMini', { dId }),
  isDone: async () => hasReached(await readHolder(dId), 65, 80),
})

/** A job as it stood before a change. */
export type HeldJob = JobHolder & { dId: string }

/** Takes a job out of the caller's hands: it is then closed, or a staff member no longer has it. */
export function giveUp(optCode: string, job: HeldJob, fields: OrderServerCall): Change {
  const isGivenUp = (holder: JobHolder) =>
    sameCode(holder.dStatus, 70) || (jobCaller().userType === 2 && !isMine(holder))
  const heldBefore = isGivenUp(job)
  return {
    key: [optCode, fields],
    send: () => changeJob(optCode, fields),
    async isDone() {
      const now = await readHolder(job.dId)
      return !!now?.dStatus && isGivenUp(now)
    },
    heldBefore,
    maybeDone: heldBefore ? maybeDone : undefined,
  }
}

/** Refuses a job, or cancels it while it is worked on. */
export const refuseJob = (job: HeldJob, byStaff: boolean, fields: OrderServerCall) =>
  giveUp(byStaff ? 'deliverRefusedOrder' : 'dealerRefusedOrder', job, { ...fields, dIds: job.dId })

interface Address {
  receiverAddress: string
  receiverLat: number
  receiverLng: number
}

export function changeAddress(dId: string, job: DistributeOrderDetail, address: Address): Change {
  const hasIt = (job?: DistributeOrderDetail) =>
    sameCode(job?.TradeDistributeDelivery?.receiverAddress, address.receiverAddress)
  const deliveryId = job.TradeDistributeDelivery?.deliveryId ?? ''
  return {
    key: ['updateTradeDistributeDelivery', dId, address],
    send: () => changeJob('updateTradeDistributeDelivery', { deliveryId, ...address, dId }),
    isDone: async () => hasIt(await readJob(dId)),
    heldBefore: hasIt(job),
  }
}

/** Lets the server know that the customer was called; nobody waits for its answer. */
export const callReceiver = (dId: string) => void askQuietly(changeJob('callReceiver', { dId }))
