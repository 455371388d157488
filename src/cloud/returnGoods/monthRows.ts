import { useKept } from '@/common/forms/draft'
import { usePagedList } from '@/common/records/pagedList'
import { monthOf } from '@/common/values/dates'

export interface MonthQuestion {
  month: string
  /** The code of the tab. */
  status: string
  search: string
}

/** The rows of a month, for `MonthRows.vue`. They come with one answer. */
export function useMonthRows<Row>(
  load: (question: MonthQuestion) => Promise<Row[]>,
  idOf: (row: Row) => unknown,
  status = '',
) {
  const filters = useKept<MonthQuestion>('filters', { month: monthOf(Date.now()), status, search: '' })
  return { filters, list: usePagedList({ filters, load, idOf, whole: true }) }
}
