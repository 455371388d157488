/*
 * Reads the expired points that a user can get back, and builds the change that claims them. The
 * change reads its state through the same call, so whether the points are claimed is judged by
 * `is_lq` in both places.
 */
import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { patient, requests } from '@/common/requests/backend'
import { dataOf } from '@/common/requests/reply'
import { neededUserId, sessionUser } from '@/common/session/current'

/** The expired points that a user of the region gets back. */
interface ReturnedPoints {
  jf?: string | number
  /** Whether they have been claimed. */
  is_lq?: string | number
}

/**
 * The number comes first because "0" is a non-empty string and would count as true; a missing
 * record gives NaN, and so false.
 */
export const isClaimed = (points: ReturnedPoints | undefined) => Boolean(Number(points?.is_lq))

/** An employee claims for its employer. */
export const readReturnedPoints = async () =>
  dataOf(await requests.recycling<ReturnedPoints>('/userService/xjJfAct', { userId: sessionUser()?.userId }, patient))

export const claimReturnedPoints = (): Change => ({
  record: changedRecord({
    name: 'returned points',
    entered: 'nothing',
    async read() {
      const points = await readReturnedPoints()
      // Without a record this yields no state at all, not an unclaimed one.
      return points && { isClaimed: isClaimed(points) }
    },
    shown: { isClaimed: false },
    isDone: now => now.isClaimed,
  }),
  send: () => requests.recycling('/userService/updateXjJfAct', { userId: neededUserId() }, patient),
})
