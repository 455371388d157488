import type { Change } from '@/common/records/action'
import { setsOnly } from '@/common/records/recordChange'
import { addedRow } from '@/common/records/addedRow'
import { patient, requests } from '@/common/requests/backend'
import { dataOf, listIn, rowsOf } from '@/common/requests/reply'
import { neededUserId, sessionUser } from '@/common/session/current'
import {
  isActivity,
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

function save({ start, end, ...figures }: ActivityForm, id?: Id) {
  return requests.recycling(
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
}

export const addActivity = (form: ActivityForm): Change => ({
  record: addedRow({
    name: 'new coupon activity',
    listedOn: '/partner/pages/youdian/ydTicket/index',
    entered: form,
    readRows: async () => (await readSummary()).activities,
    idOf: activity => activity.id,
    isThisOne: activity => isActivity(activity, form),
  }),
  send: () => save(form),
})

/** The form is read as it goes out. */
export const changeActivity = (id: Id, form: ActivityForm): Change => ({
  record: setsOnly(`coupon activity ${id}`, form),
  send: () => save(form, id),
})
