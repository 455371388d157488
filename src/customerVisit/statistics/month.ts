import { watch } from 'vue'
import { useKept } from '@/common/forms/draft'
import { monthOf } from '@/common/values/dates'
import { useMonthRecord } from '@/common/records/monthRecord'
import { listIn } from '@/common/requests/reply'
import { readVisitStatistics } from './calls'

/** The month and the way of counting survive a reload. */
export function useMonthStatistics() {
  const shown = useKept('shown', { month: monthOf(Date.now()), tab: 0 })
  const statistics = useMonthRecord(shown.month, async month => {
    const { list1, list2, list3 } = (await readVisitStatistics(month)) ?? {}
    return { total: listIn(list1)[0], employees: listIn(list2), shops: listIn(list3) }
  })
  watch(statistics.month, month => (shown.month = month))
  return { ...statistics, shown }
}
