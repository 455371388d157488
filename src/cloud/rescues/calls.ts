/*
 * Rescue jobs are listed here, and the steps of a rescue are described as changes: setting the
 * service time, starting, finishing. Such a change sends nothing when it is built; its send does
 * so when it is called. Beside it stands a record, which tells what the job looked like to the
 * user and how to recognise that the step has been done.
 */
import type { Change } from '@/common/records/action'
import { changedRecord, setsOnly } from '@/common/records/recordChange'
import { sameCode } from '@/common/values/codes'
import { dataOf } from '@/common/requests/reply'
import { jobCaller } from '@/cloud/jobs/caller'
import { callJobs, changeJob, hasReached, ownJobRecord, readJob, readJobs } from '@/cloud/jobs/calls'
import type { OrderRescue, RescueReasons } from '@/cloud/jobs/records'
import { canChangeBattery, type RescueRow } from './rescueActions'

const finishedTab = '3'

export async function readRescues(type: string, keyWords: string, page: number, limit: number): Promise<RescueRow[]> {
  const rows = await readJobs('queryTradeDistributeListForCPICMini', type, keyWords, page, limit)
  // Only rows of the finished tab can get the flag, and laterActions offers the battery change by
  // it.
  return rows.map(row => ({ ...row, isShow: type === finishedTab && canChangeBattery(row) }))
}

export const readReasons = async () => dataOf(await callJobs<RescueReasons>('queryRescueOptionList'))

export const setServiceTime = (jobId: string, serviceTime: string): Change => ({
  record: setsOnly(`service time of job ${jobId}`, { serviceTime }),
  send: () => changeJob('updateServiceTime', { serviceTime, dId: jobId }),
})

/**
 * A job found at 60, 65 or 80 counts as started, since it may have moved on past 60 meanwhile. 70,
 * a closed service, does not count.
 */
export const startRescue = (jobId: string, dStatus: string | undefined, vehicleNo: string): Change => ({
  record: {
    ...ownJobRecord(jobId, dStatus, job => hasReached(job, 60, 65, 80)),
    entered: { vehicleNo },
  },
  send: () => changeJob('deliverStartRescueOrder', { userType: jobCaller().accountType, dIds: jobId, vehicleNo }),
})

/** One position of the trail, for all jobs on the road. */
export const postPosition = (jobIds: string, lng: number, lat: number) =>
  callJobs('rescueDistributeTrail', { dId: jobIds, lng, lat })

interface RescueReport {
  /** The file ids of the required photos, by their fields. */
  photos: Record<string, string>
  imgOther: string
  /**
   * For a later battery change this already includes the added 2: a rescue that ended with 1 is
   * reported as 3, and the record expects to find 3 - 2 = 1 before it.
   */
  completeType: number
  /** The form: 1 jump start, 2 battery change. */
  dOptSystem: number
  installRemark: string
}

/** `changeBatteryStartTime` comes with a battery change that follows days later. */
export function finishRescue(
  jobId: string,
  report: RescueReport,
  isLater: boolean,
  changeBatteryStartTime?: string,
): Change {
  // The photos are taken out because they are sent as fields of their own, not as one nested
  // object.
  const { photos, ...fields } = report
  // One photo id that is there now and was not before is enough to count as done; with no photos
  // nothing can prove it.
  return {
    record: changedRecord({
      name: `finish of rescue ${jobId}`,
      entered: report,
      // Without a status there is nothing to compare, so the job counts as not read. The job's own
      // status is written last and wins over one in the rescue's data.
      async read(): Promise<OrderRescue | undefined> {
        const job = await readJob(jobId, true)
        const dStatus = job?.tradeDistributeInfo?.dStatus
        return dStatus ? { ...job?.orderRescue, dStatus } : undefined
      },
      // A new battery adds 2 to how the rescue had ended.
      shown: isLater ? { dStatus: '80', completeType: report.completeType - 2 } : { dStatus: '65' },
      // The photos tell this finish from a colleague's.
      isDone: (now, before) =>
        Object.entries(photos).some(([name, id]) => sameCode(now[name], id) && !sameCode(before[name], id)),
    }),
    send: () =>
      changeJob('confirmRescueCompleteConnect', {
        ...photos,
        ...fields,
        dIds: jobId,
        userType: jobCaller().accountType,
        ...(changeBatteryStartTime && { changeBatteryStartTime }),
      }),
  }
}
