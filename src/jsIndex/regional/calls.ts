import type { Change } from '@/common/records/action'
import { patient, requests } from '@/common/requests/backend'
import { dataOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { neededUserId } from '@/common/session/current'

/** The expired points that a user of the region gets back. */
export interface ReturnedPoints {
  jf?: string | number
  /** Whether they have been claimed. */
  is_lq?: string | number
}

/** An employee claims for its employer. */
const userId = () => sessionUser()?.userId

export const isClaimed = (points: ReturnedPoints | undefined) => Boolean(Number(points?.is_lq))

export const readReturnedPoints = async () =>
  dataOf(await requests.recycling<ReturnedPoints>('/userService/xjJfAct', { userId: userId() }, patient))

export const claimReturnedPoints = (): Change => ({
  key: ['returned points', userId()],
  send: () => requests.recycling('/userService/updateXjJfAct', { userId: neededUserId() }, patient),
  isDone: async () => isClaimed(await readReturnedPoints()),
})
