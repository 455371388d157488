import { showRefusal } from '@/common/action'
import { accepted, callOrderServer, type OrderServerCall, type OrderServerReply } from '@/common/backend'
import { isOneOf, sameCode } from '@/common/codes'
import { askQuietly } from '@/common/quietly'
import { NetworkError } from '@/platform/http'
import { jobCaller } from './caller'
import type { DistributeOrderDetail } from './records'

const service = 'distribute.frame.service'

/** One operation of the distribute service, or of another one that `sid` names. */
export const callJobs = <Data = any>(optCode: string, fields: OrderServerCall = {}) =>
  callOrderServer<Data>(service, optCode, fields)

/** A change to a job: sent with the sign of this app and the id of whoever makes it. */
export const changeJob = <Data = any>(optCode: string, fields: OrderServerCall) =>
  callJobs<Data>(optCode, { dOptSystem: '2', userId: jobCaller().userId, ...fields })

/**
 * The whole job, without the parts that it lacks. A reply without a job gives an empty record, so that the page still
 * stands, and its message.
 */
export async function readJob(dId: string, isRescue = false): Promise<DistributeOrderDetail> {
  const reply = await callJobs<DistributeOrderDetail>(
    isRescue ? 'queryDistributeOrderCPICMini' : 'queryDistributeOrderDetailMini',
    { dId },
  )
  const job = reply.biz?.data
  if (!job) showRefusal(reply)
  return Object.fromEntries(Object.entries(job ?? {}).filter(([, part]) => part != null && part !== ''))
}

/** The rows in a part of a reply. Where there are none, the server may send an empty text in their place. */
export const listIn = <Row>(rows: Row[] | null | undefined) => (Array.isArray(rows) ? rows : [])

/** Lets the server know that the customer was called; nobody waits for its answer. */
export const callReceiver = (dId: string) => void askQuietly(changeJob('callReceiver', { dId }))

/** What a lost answer would have said, once the record shows that the change was made. */
export const done: OrderServerReply = { biz: { returnCode: '1', data: null, rmk: '' } }

/**
 * The answer to a change on a bad network. When it was lost, or the server refuses because an earlier try had come
 * through after all, `wasDone` looks at the record itself.
 */
export async function surely(change: Promise<OrderServerReply>, wasDone: () => Promise<OrderServerReply | false>) {
  let answer: OrderServerReply | undefined
  try {
    answer = await change
    if (accepted(answer)) return answer
  } catch (error) {
    if (!(error instanceof NetworkError)) throw error
  }
  const made = await wasDone().catch(() => false as const)
  if (made || answer) return made || answer!
  throw new NetworkError('lost')
}

/** Whether the caller has brought a job to one of these states. By now it may be somebody else who works it. */
export async function jobReached(dId: string, ...states: number[]) {
  const { dStatus, dDistributeUserId: worker } = (await readJob(dId)).tradeDistributeInfo ?? {}
  const isAnothers = worker && !sameCode(worker, jobCaller().userId)
  return !isAnothers && isOneOf(dStatus, ...states) && done
}

/** Whether a refusal was made: the job is closed, or a staff member no longer has it. */
export async function jobRefused(dId: string) {
  const { tradeDistributeInfo: info } = await readJob(dId)
  if (!info) return false
  const { userType, userId } = jobCaller()
  const isGone = userType === 2 && !sameCode(info.dDistributeUserId, userId)
  return (isGone || sameCode(info.dStatus, 70)) && done
}

/** Refuses a job, or cancels it while it is worked on. */
export const refuseJob = (dId: string, byStaff: boolean, fields: OrderServerCall) =>
  surely(changeJob(byStaff ? 'deliverRefusedOrder' : 'dealerRefusedOrder', { ...fields, dIds: dId }), () =>
    jobRefused(dId),
  )
