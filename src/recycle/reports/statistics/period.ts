import { dateText, type Days } from '@/common/values/dates'

/** From the same day three months ago; where that month is too short, the day runs over into the next. */
export const lastThreeMonths = (today = new Date()): Days => [
  dateText(new Date(today.getFullYear(), today.getMonth() - 3, today.getDate())),
  dateText(today),
]
