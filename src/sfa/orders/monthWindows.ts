import { dateText } from '@/common/values/dates'

/** A list reaches one year back. */
export const lastWindow = 12

/** The submission dates of the nth month back, counted from 1. Each ends where the one before it begins. */
export function orderMonthWindow(n: number, today = new Date()) {
  // A day that the month lacks runs on into the next one.
  const back = (months: number) => dateText(new Date(today.getFullYear(), today.getMonth() - months, today.getDate()))
  return {
    submitDateStart: `${back(n)} 00:00:01`,
    submitDateEnd: `${back(n - 1)} ${n === 1 ? '23:59:59' : '00:00:00'}`,
  }
}
