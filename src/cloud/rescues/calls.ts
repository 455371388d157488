import type { Change } from '@/common/records/action'
import { sameCode } from '@/common/values/codes'
import { serverTime } from '@/common/values/dates'
import { dataOf } from '@/common/requests/reply'
import { jobCaller } from '@/cloud/jobs/caller'
import { callJobs, changeJob, hasReached, readHolder, readJob, readJobs } from '@/cloud/jobs/calls'
import type { DistributeOrderDetail, RescueOptionLists } from '@/cloud/jobs/records'
import { canChangeBattery, type RescueRow } from './rescueActions'

const finishedTab = '3'

export async function readRescues(type: string, keyWords: string, page: number, limit: number): Promise<RescueRow[]> {
  const rows = await readJobs('queryTradeDistributeListForCPICMini', type, keyWords, page, limit)
  return rows.map(row => ({ ...row, isShow: type === finishedTab && canChangeBattery(row) }))
}

export const readReasons = async () => dataOf(await callJobs<RescueOptionLists>('queryRescueOptionList'))

export function setServiceTime(dId: string, before: string, serviceTime: string): Change {
  const isIt = (time?: string) => serverTime(time) === serverTime(serviceTime)
  return {
    key: ['updateServiceTime', dId, serviceTime],
    send: () => changeJob('updateServiceTime', { serviceTime, dId }),
    isDone: async () => isIt((await readHolder(dId))?.dServiceTime),
    heldBefore: isIt(before),
  }
}

export const startRescue = (dId: string, vehicleNo: string): Change => ({
  key: ['deliverStartRescueOrder', dId, vehicleNo],
  send: () => changeJob('deliverStartRescueOrder', { userType: jobCaller().user_type, dIds: dId, vehicleNo }),
  async isDone() {
    const job = await readJob(dId)
    const plate = job?.orderRescue?.rescueVehicleNo
    return hasReached(job?.tradeDistributeInfo, 60) && (!plate || sameCode(plate.trim(), vehicleNo.trim()))
  },
})

/** One position of the trail, for all jobs on the road. */
export const postPosition = (dIds: string, lng: number, lat: number) =>
  callJobs('rescueDistributeTrail', { dId: dIds, lng, lat })

/** Whether a rescue has ended; with `isLater`, whether the battery change that followed it has. */
export const isFinished = (job: DistributeOrderDetail | undefined, isLater: boolean) =>
  isLater ? Number(job?.orderRescue?.completeType) > 4 : sameCode(job?.tradeDistributeInfo?.dStatus, 80)

interface RescueReport {
  /** The file ids of the required photos, by their fields. */
  photos: Record<string, string>
  imgOther: string
  completeType: number
  /** The form: 1 jump start, 2 battery change. */
  dOptSystem: number
  installRemark: string
}

/** `changeBatteryStartTime` comes with a battery change that follows days later. */
export function finishRescue(
  dId: string,
  report: RescueReport,
  isLater: boolean,
  changeBatteryStartTime?: string,
): Change {
  const { photos, ...fields } = report
  return {
    key: ['confirmRescueCompleteConnect', dId, report],
    send: () =>
      changeJob('confirmRescueCompleteConnect', {
        ...photos,
        ...fields,
        dIds: dId,
        userType: jobCaller().user_type,
        ...(changeBatteryStartTime && { changeBatteryStartTime }),
      }),
    // The photos tell this finish from a colleague's.
    async isDone() {
      const job = await readJob(dId, true)
      return (
        isFinished(job, isLater) && Object.entries(photos).every(([name, id]) => sameCode(job?.orderRescue?.[name], id))
      )
    },
  }
}
