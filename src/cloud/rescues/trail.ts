import { splitCodes } from '@/common/codes'
import { askQuietly } from '@/common/quietly'
import { onSessionEnd } from '@/common/session/current'
import { jobCaller } from '@/cloud/jobs/caller'
import { callJobs } from '@/cloud/jobs/calls'
import { watchPosition, type Point } from '@/platform/location'
import { storage } from '@/platform/storage'

/**
 * While the user has rescues on the road, the order server learns where the phone is. The trail belongs to the app, not
 * to the page that started it: one listener posts for all jobs at once, until the last of them has left the road.
 */

const spacing = 30000
/** The phone's position updates, the latest of them, and the one listener that hears them. */
let stopWatch: (() => void) | undefined
let latest: Point | undefined
let listener: ((at: Point) => void) | undefined

/** Starts the position updates; false when the phone gives none. */
export function startPositions() {
  return new Promise<boolean>(resolve => {
    if (stopWatch) return resolve(true)
    let runs = false
    const begin = () => {
      runs = true
      resolve(stopWatch === stop)
    }
    const stop = watchPosition(
      at => {
        latest = at
        begin()
        listener?.(at)
      },
      ({ kind }) => {
        // Once it runs, a tunnel is no reason to give up.
        if (runs && kind !== 'denied') return
        stop()
        if (stopWatch === stop) stopWatch = undefined
        resolve(false)
      },
    )
    stopWatch = stop
    // Under a roof the first position takes its time; the job need not wait for it.
    setTimeout(begin, 5000)
  })
}

function stopPositions() {
  stopWatch?.()
  stopWatch = latest = listener = undefined
}
onSessionEnd(stopPositions)

/** After a departure that came to nothing: positions that nobody needs are not asked for. */
export const stopIdlePositions = () => void (listener || stopPositions())

/** The user's jobs on the road stand in the phone's storage, in the order of their departures. */
const storedAt = () => 'user' + jobCaller().userId
const onTheRoad = () => splitCodes(storage.getText(storedAt())).filter(Boolean)

function follow(jobs: string[], post = upData) {
  const list = jobs.join(',')
  listener = ({ latitude, longitude }) => post(latitude, longitude, list)
}

/** A job has departed; the position updates run by then. */
export function joinTrail(dId: string) {
  const jobs = [...new Set([...onTheRoad(), dId])]
  storage.set(storedAt(), jobs.join(','))
  follow(jobs)
  // A phone that stands still tells nothing new: the trail begins where the rescuer departs.
  if (latest) listener?.(latest)
}

/** A job has left the road. After an arrival, `upadd` tells every position of the jobs that are still on it. */
export async function leaveTrail(dId: string, post = upData) {
  const jobs = onTheRoad().filter(job => job !== dId)
  storage.set(storedAt(), jobs.join(','))
  if (!jobs.length) stopPositions()
  else if (await startPositions()) follow(jobs, post)
}

/** Passes a position on when the last one is long enough ago, whichever job or page it was for. */
export function upData(latitude: number, longitude: number, list: string) {
  const now = Date.now()
  // A clock that was put back must not silence the trail.
  if (Math.abs(now - Number(storage.getText('oldTime'))) <= spacing) return
  storage.set('oldTime', String(now))
  upadd(latitude, longitude, list)
}

/** Posts one position; nobody waits for the answer. */
export function upadd(latitude: number, longitude: number, list: string) {
  if (!latitude) return
  void askQuietly(callJobs('rescueDistributeTrail', { dId: list, lng: longitude, lat: latitude }))
}
