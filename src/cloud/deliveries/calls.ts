import type { Change } from '@/common/records/action'
import { changedRecord, setsOnly } from '@/common/records/recordChange'
import { callOrderServer, type OrderServerCall } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dataOf, listIn, Refusal } from '@/common/requests/reply'
import { jobCaller } from '@/cloud/jobs/caller'
import {
  callJobs,
  changeJob,
  giveUp,
  hasReached,
  ownJobRecord,
  readJob,
  readJobs,
  type HeldJob,
} from '@/cloud/jobs/calls'
import type { FullJob } from '@/cloud/jobs/records'
import { batteryCount, type ScannedBattery } from './battery'

const allJobs = 4

export async function readDeliveries(keyWords: string, page: number, limit: number) {
  const rows = await readJobs('queryTradeDistributeListByKeyWordsForNewVersionMini', allJobs, keyWords, page, limit)
  return rows.map(row => ({ ...row, orderRemark: String(row.orderRemark ?? '').replaceAll('Zolvar', '') }))
}

export const startDelivery = (jobId: string, dStatus: string | undefined): Change => ({
  record: ownJobRecord(jobId, dStatus, job => hasReached(job, 60, 65, 80)),
  send: () => changeJob('deliverStartDistributeOrder', { userType: jobCaller().accountType, dIds: jobId }),
})

/** The battery behind a code. For one that is not known, a text comes in its place. */
export async function readBattery(qrCode: string) {
  const reply = await callOrderServer<{ Data?: ScannedBattery | string }>(
    'electronicWarranty.service',
    'queryBarcodeSku',
    { qrCode, flag: '-1' },
  )
  const found = dataOf(reply)?.Data
  if (typeof found === 'object' && found?.QrCode) return found
  throw new Refusal(reply, (typeof found === 'string' && found) || '该电池码不存在')
}

/** The photos that a job was finished with. They tell one's own finish from a colleague's. */
export const finishedWith = (job: FullJob | undefined) =>
  sameCode(job?.tradeDistributeInfo?.dStatus, 80) ? listIn(job?.tradeOrderDistribution?.installPhoto).map(String) : []

interface Installation {
  installPhoto: string[]
  installRemark: string
  receiveCode: string
}

/** @param job as the user sees it: one of its batteries may have been refunded since */
export const finishDelivery = (jobId: string, job: FullJob, report: Installation): Change => ({
  record: changedRecord({
    name: `finish of job ${jobId}`,
    entered: report,
    async read() {
      const now = await readJob(jobId)
      const dStatus = now?.tradeDistributeInfo?.dStatus
      return dStatus ? { dStatus, batteries: batteryCount(now), photos: finishedWith(now) } : undefined
    },
    shown: { dStatus: '65', batteries: batteryCount(job) },
    isDone: ({ photos }) => report.installPhoto.some(id => photos.includes(id)),
  }),
  send: () => changeJob('deliverFinishDistributeOrder', { dIds: jobId, userType: jobCaller().accountType, ...report }),
})

/** Names the batteries of a finished job. */
export function reportBatteries(jobId: string, batteries: ScannedBattery[]): Change {
  const goods = batteries.map(({ NcfProCode, QrCode, BzDate }) => ({
    goodsSku: NcfProCode,
    barCodes: QrCode,
    bzDate: BzDate,
  }))
  return {
    record: setsOnly(`batteries of job ${jobId}`, goods),
    send: () => callJobs('psBarcodeSC', { dId: jobId, goodsArray: JSON.stringify(goods) }),
  }
}

export const cancelInstall = (job: HeldJob, fields: OrderServerCall) =>
  giveUp('cancelInstallMini', job, { dId: job.dId, ...fields })
