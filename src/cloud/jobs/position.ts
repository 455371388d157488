import { showRefusal } from '@/common/records/action'
import { storedPosition } from '@/common/values/positions'
import { locate, type CurrentPlace } from '@/common/forms/place'
import { askQuietly } from '@/common/requests/quietly'
import { sessionUser } from '@/common/session/current'
import { jobCaller } from './caller'
import { changeJob } from './calls'

/** Where a job was when it changed its state. */
export const trackPoint = { departure: 2, arrival: 3, finish: 4 } as const
type TrackPointType = (typeof trackPoint)[keyof typeof trackPoint]

/** Notes where a job changed its state. Nobody waits for the answer; only a refusal is told. */
function notePlace(job: { dId: string; orderId?: string }, place: CurrentPlace, step: TrackPointType) {
  const { longitude, latitude } = storedPosition(place)
  const note = changeJob('saveDistributeOrderTrackPositioning', {
    userType: jobCaller().accountType,
    dIds: job.dId,
    orderId: job.orderId ?? '',
    tpUserId: sessionUser()?.userId ?? '',
    tpType: step,
    tpLng: longitude,
    tpLat: latitude,
    tpProvince: place.province,
    tpCity: place.city,
    tpDistrict: place.district,
  })
  void askQuietly(note, showRefusal)
}

/** The track point of one step: its place is taken before the step goes out, and noted once the step is made. */
export function trackPointOf(step: TrackPointType) {
  let place: CurrentPlace | undefined
  return {
    /** False without a place: the step is then not sent. */
    take: async () => Boolean((place = await locate())),
    /** A step that went out before a reload has lost its place. */
    record: (jobId: string, orderId?: string) => place && notePlace({ dId: jobId, orderId }, place, step),
  }
}
