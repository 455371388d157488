import { computed, ref, watch } from 'vue'
import { monthOf } from '@/common/dates'
import { useRecord } from '@/common/record'
import { listIn } from '@/common/reply'
import { readVisitStatistics } from './calls'

/** The statistics of a month that the user picks. When they don't come, the month goes back to that of the figures. */
export function useMonthStatistics() {
  const month = ref(monthOf(Date.now()))
  const record = useRecord(async () => {
    const asked = month.value
    const { list1, list2, list3 } = (await readVisitStatistics(asked)) ?? {}
    return { month: asked, total: listIn(list1)[0], employees: listIn(list2), shops: listIn(list3) }
  })
  const shown = () => record.data.value?.month ?? month.value
  watch(record.problem, problem => {
    if (problem) month.value = shown()
  })

  return {
    month,
    record,
    /** Another month's figures are still on the screen. */
    isOld: computed(() => month.value !== shown()),
    pick(picked: string) {
      month.value = picked
      void record.reload()
    },
  }
}
