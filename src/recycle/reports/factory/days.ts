import { ref } from 'vue'
import { usePage } from '@/app/page'
import { sameCode } from '@/common/values/codes'
import { daysAgo } from '@/common/values/dates'
import type { Id, ReportWeight } from '../records'
import { readDays } from './calls'

export const isToday = (day: ReportWeight) => day.reportDate === daysAgo(0)

/** Today, also on a page that stays open overnight. */
export function useToday() {
  const today = ref(daysAgo(0))
  const renew = () => void (today.value = daysAgo(0))
  usePage().onShow(renew)
  return { today, renew }
}

const named = (days: ReportWeight[], brwId?: Id) => days.find(day => sameCode(day.brwId, brwId))

/** For a page that was handed no row, as after a reload: the day that is named, else today. */
export async function findDay(reportId?: Id, brwId?: Id) {
  const days = await readDays(reportId)
  return named(days, brwId) ?? days.find(isToday)
}

/** The same for a change, which an old address must not aim at a day that is over. */
export async function findDayToChange(reportId?: Id, brwId?: Id) {
  const days = (await readDays(reportId)).filter(isToday)
  return named(days, brwId) ?? days.at(0)
}
