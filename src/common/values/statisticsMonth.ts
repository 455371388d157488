import { monthOf } from './dates'

/** The month in which figures begin, as "YYYY-MM": the current one, on its first day still the one before. */
export const statisticsMonth = (today = new Date()) => monthOf(today, today.getDate() === 1 ? -1 : 0)
