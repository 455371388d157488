import { watch } from 'vue'
import { sameCode, splitCodes } from '@/common/values/codes'
import { unansweredValue } from '@/common/navigation/userStorage'
import type { Change } from '@/common/records/action'
import { accepted } from '@/common/requests/reply'
import { askQuietly, quietly } from '@/common/requests/quietly'
import { onSessionEnd } from '@/common/session/current'
import { jobCaller } from '@/cloud/jobs/caller'
import { hasReached, isMine, readHolder, type HeldJob } from '@/cloud/jobs/calls'
import type { Job } from '@/cloud/jobs/job'
import type { JobHolder } from '@/cloud/jobs/records'
import { isHeld } from '@/cloud/jobs/states'
import { watchPosition, type Point } from '@/platform/location'
import { storage } from '@/platform/storage'
import { postPosition } from './calls'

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

function follow(jobs: string[], post = postSpaced) {
  const jobIds = jobs.join(',')
  listener = ({ latitude, longitude }) => post(latitude, longitude, jobIds)
}

/** The jobs that this phone has sent off without an answer yet. */
const departures = () => unansweredValue<string[]>('departed rescues')
const unanswered = () => departures().get() ?? []
const settle = (jobId: string) => departures().set(unanswered().filter(job => job !== jobId))

/**
 * Remembers that this phone departs, should the answer be lost: another phone of the same account sees the job on the
 * road too, and must not tell its own place.
 */
export function departing<Data>(jobId: string, change: Change<Data>): Change<Data> {
  async function send(now?: unknown) {
    const before = unanswered()
    departures().set([...new Set([...before, jobId])])
    const reply = await change.send(now)
    // A refused repeat says nothing about the first try.
    if (!accepted(reply)) departures().set(before)
    return reply
  }
  return { ...change, send }
}

/** A job has departed. */
export function joinTrail(jobId: string) {
  settle(jobId)
  const jobs = [...new Set([...onTheRoad(), jobId])]
  storage.set(storedAt(), jobs.join(','))
  follow(jobs)
  void startPositions()
  // A phone that stands still tells nothing new: the trail begins where the rescuer departs.
  if (latest) listener?.(latest)
}

/** A job has left the road. After an arrival, `postNow` tells every position of the jobs that are still on it. */
export function leaveTrail(jobId: string, post = postSpaced) {
  settle(jobId)
  const jobs = onTheRoad().filter(job => job !== jobId)
  storage.set(storedAt(), jobs.join(','))
  if (!jobs.length) return stopPositions()
  follow(jobs, post)
  void startPositions()
}

/** Brings the trail into line with a job that was read: the answer to its departure or arrival may have been lost. */
function followRead(jobId: string, job: JobHolder | undefined) {
  if (!job?.dStatus) return
  if (onTheRoad().includes(jobId)) {
    if (!hasReached(job, 60)) leaveTrail(jobId)
    else if (!stopWatch) joinTrail(jobId)
  } else if (unanswered().includes(jobId)) {
    if (sameCode(job.dStatus, 60) && isMine(job) && !isHeld(job)) joinTrail(jobId)
    // An accepted job may still get its departure.
    else if (!sameCode(job.dStatus, 50)) settle(jobId)
  }
}

/** For the pages of one rescue. */
export const useTrail = (jobId: string, { holder }: Job) => void watch(holder, job => followRead(jobId, job))

/** For the rows of the list. A job that has moved on stands on another tab, so it is read by itself. */
export function followRows(rows: HeldJob[]) {
  const listed = rows.map(row => String(row.dId))
  rows.forEach((row, at) => followRead(listed[at], row))
  for (const jobId of new Set([...onTheRoad(), ...unanswered()]))
    if (!listed.includes(jobId)) void quietly(readHolder(jobId)).then(job => followRead(jobId, job))
}

/** Passes a position on when the last one is long enough ago, whichever job or page it was for. */
function postSpaced(latitude: number, longitude: number, jobIds: string) {
  const now = Date.now()
  // A clock that was put back must not silence the trail.
  if (Math.abs(now - Number(storage.getText('oldTime'))) <= spacing) return
  storage.set('oldTime', String(now))
  postNow(latitude, longitude, jobIds)
}

/** Posts one position; nobody waits for the answer. */
export function postNow(latitude: number, longitude: number, jobIds: string) {
  if (!latitude) return
  void askQuietly(postPosition(jobIds, longitude, latitude))
}
