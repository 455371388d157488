import { monthOf } from '@/common/dates'
import { useMonthRecord } from '@/common/monthRecord'
import { listIn } from '@/common/reply'
import { readVisitStatistics } from './calls'

export const useMonthStatistics = () =>
  useMonthRecord(monthOf(Date.now()), async month => {
    const { list1, list2, list3 } = (await readVisitStatistics(month)) ?? {}
    return { total: listIn(list1)[0], employees: listIn(list2), shops: listIn(list3) }
  })
