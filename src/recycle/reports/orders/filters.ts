import { daysAgo, monthOf, type Days } from '@/common/values/dates'

/** From the first day of the month before last. */
export const defaultDays = (today = daysAgo(0)): Days => [`${monthOf(today, -2)}-01`, today]

export interface OrderFilters {
  /** State codes joined by ","; empty for all. */
  bbStatus: string
  /** Without them the default days count, also tomorrow. */
  days?: Days
}
