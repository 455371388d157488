import { useKept } from '@/common/forms/draft'
import { monthOf } from '@/common/values/dates'
import { useMonthRecord } from '@/common/records/monthRecord'
import { listIn } from '@/common/requests/reply'
import { readVisitStatistics } from './calls'

export function useMonthStatistics() {
  const shown = useKept('shown', { tab: 0 })
  const statistics = useMonthRecord(monthOf(Date.now()), async month => {
    const { list1, list2, list3 } = (await readVisitStatistics(month)) ?? {}
    return { total: listIn(list1)[0], employees: listIn(list2), shops: listIn(list3) }
  })
  return { ...statistics, shown }
}
