import { dateText, serverTime, weekRange, type Days, type Moment } from '@/common/values/dates'

/** The week that a report is about and the one that it plans, each from Monday to Sunday. */
export function reportWeek(day: Moment = Date.now()) {
  const [weekStart, weekEnd] = weekRange(day) ?? weekRange(Date.now())!
  const mondayNoon = serverTime(weekEnd) + 36 * 3_600_000
  const [planStart, planEnd] = weekRange(mondayNoon)!
  return { weekStart, weekEnd, planStart, planEnd, weeklyPeriod: `${weekStart}~${weekEnd}` }
}

/** A week in a list, where the century goes without saying. */
export const shortPeriod = (weeklyPeriod?: string | null) =>
  (weeklyPeriod ?? '')
    .split('~')
    .map(day => day.slice(2))
    .join('~')

/** One day or several of a trip: "8月12日-8月14日". */
export const tripDays = (days: Days) => [...new Set(days)].map(day => dateText(day, 'M月D日')).join('-')
