import type { Change } from '@/common/records/action'
import { patient, requests } from '@/common/requests/backend'
import { dataOf, listIn, rowsOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { neededUserId } from '@/common/session/current'
import { creationOf } from '../creation'
import {
  dayOf,
  holds,
  type ActivityForm,
  type CouponSummary,
  type IssuedProgrammeCoupon,
  type ProgrammeCouponActivity,
} from './activities'

type Id = string | number

/** The budget of the signed-in provider, and its activities. */
export async function readSummary() {
  const userId = sessionUser()?.userId
  const { map, list } =
    dataOf(await requests.recycling<CouponSummary>('ydUserService/queryYdJxsPz', { userId }, patient)) ?? {}
  return { budget: map || {}, activities: listIn(list) }
}

export async function readActivity(id: Id): Promise<ProgrammeCouponActivity | undefined> {
  const found = rowsOf(
    await requests.recycling<ProgrammeCouponActivity[]>('ydUserService/queryYdJxsPz1', { id }, patient),
  ).at(0)
  return found && { ...found, id }
}

export const readIssued = async (id: Id, keyInfo: string) =>
  rowsOf(await requests.recycling<IssuedProgrammeCoupon[]>('ydUserService/queryYdJxsFFlist', { id, keyInfo }, patient))

/** Stores a new activity, or changes the given one. */
export function saveActivity(form: ActivityForm, activity?: ProgrammeCouponActivity): Change {
  const { start, end, ...figures } = form
  const send = (id?: Id) =>
    requests.recycling(
      'ydUserService/addYdJxsPz',
      {
        ...(id !== undefined && { id }),
        userId: neededUserId(),
        start_time: `${start} 00:00:00`,
        end_time: `${end} 23:59:59`,
        ...figures,
      },
      patient,
    )

  if (activity) {
    const { id } = activity
    return {
      key: ['coupon activity', id, form],
      send: () => send(id),
      async isDone() {
        const found = await readActivity(id)
        return Boolean(found && holds(found, form))
      },
      heldBefore: holds(activity, form),
    }
  }
  return creationOf<ProgrammeCouponActivity>({
    key: ['coupon activity', sessionUser()?.userId, start, end],
    readThere: async () =>
      (await readSummary()).activities.filter(
        ({ start_time, end_time }) => dayOf(start_time) === start && dayOf(end_time) === end,
      ),
    holds: row => holds(row, form),
    send: left => send(left?.id),
    maybeDone: '网络异常，请先在优店券活动中查看是否已提交',
  })
}
