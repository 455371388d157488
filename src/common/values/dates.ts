import dayjs, { type Dayjs } from 'dayjs'

/** A backend's "YYYY-MM-DD hh:mm:ss" or a beginning of it, in local time; or milliseconds; or nothing. */
export type Moment = string | number | Date | null | undefined

/** Both days belong to it, as "YYYY-MM-DD". */
export type Days = [first: string, last: string]

/** Nothing stays nothing: left alone, dayjs takes a missing date for now, and "0" or "0000-00-00" for real days. */
function read(moment: Moment) {
  if (!moment || (typeof moment === 'string' && !/^[1-9]\d{3}[-/]\d/.test(moment))) return undefined
  const date = dayjs(moment)
  return date.isValid() ? date : undefined
}

const day = (date: Dayjs) => date.format('YYYY-MM-DD')

/** Milliseconds; NaN without a date, so that every comparison with it fails. */
export const serverTime = (moment: Moment) => read(moment)?.valueOf() ?? NaN

/** "YYYY-MM-DD", or any other format of dayjs ("HH" are the hours); no text without a date. */
export const dateText = (moment: Moment, format = 'YYYY-MM-DD') => read(moment)?.format(format) ?? ''

/** "YYYY-MM-DD", so many days before today, or before another day. */
export const daysAgo = (days: number, today?: string) => day(dayjs(today).subtract(days, 'day'))

/** "YYYY-MM" of the moment's month, or of the one so many months later. */
export const monthOf = (moment: Moment, later = 0) => read(moment)?.add(later, 'month').format('YYYY-MM') ?? ''

export function monthRange(moment: Moment): Days | undefined {
  const date = read(moment)
  return date && [day(date.startOf('month')), day(date.endOf('month'))]
}

/** Monday to Sunday. */
export function weekRange(moment: Moment): Days | undefined {
  const date = read(moment)
  const monday = date?.subtract((date.day() + 6) % 7, 'day')
  return monday && [day(monday), day(monday.add(6, 'day'))]
}

export interface DayRange {
  /** "0" today, "7" the last seven days, "2" picked in the calendar, empty: any day. */
  choice: '' | '0' | '7' | '2'
  left: string
  right: string
}

/** Today, the last seven days, or any day again. */
export const recentDays = (choice: '0' | '7' | '', today?: string): DayRange => ({
  choice,
  left: daysAgo(Number(choice), today),
  right: daysAgo(0, today),
})

/**
 * A quick choice moves on with the days. A list can stay open overnight, so its `load` asks this, not its `question`.
 *
 * @param today the day that `load` is given: that of the first page
 */
export const asOfToday = (range: DayRange, today?: string) =>
  range.choice === '2' ? range : recentDays(range.choice, today)

/** The first and the last second of the days; empty for any day. */
export function timesOf(range: DayRange, today?: string) {
  const { choice, left, right } = asOfToday(range, today)
  return choice ? [`${left} 00:00:00`, `${right} 23:59:59`] : ['', '']
}
