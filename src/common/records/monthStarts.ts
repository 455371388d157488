import { computed, type Ref } from 'vue'

/** The positions of the rows that need a heading: wherever the month changes, also back to one that stood above. */
export function useMonthStarts<Row>(rows: Ref<Row[]>, monthOf: (row: Row) => string | null | undefined) {
  return computed(() => {
    const starts = new Set<number>()
    let last: string | undefined
    rows.value.forEach((row, at) => {
      const month = monthOf(row)
      if (!month || month === last) return
      starts.add(at)
      last = month
    })
    return starts
  })
}
