import { computed, type Ref } from 'vue'

/** The positions of the rows that begin a month. A month has one heading, even when other months stand between. */
export function useMonthStarts<Row>(rows: Ref<Row[]>, monthOf: (row: Row) => string | null | undefined) {
  return computed(() => {
    const starts = new Map<string, number>()
    rows.value.forEach((row, at) => {
      const month = monthOf(row)
      if (month && !starts.has(month)) starts.set(month, at)
    })
    return new Set(starts.values())
  })
}
