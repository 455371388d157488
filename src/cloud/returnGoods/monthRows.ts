import { computed, ref, shallowRef, watch } from 'vue'
import { monthOf } from '@/common/values/dates'
import { useRecord } from '@/common/records/record'

export interface MonthQuestion {
  month: string
  /** The code of the tab. */
  status: string
  search: string
}

/**
 * The rows of a month, which come with one answer. Those on the screen stay until the next have come; when these don't
 * come, month and tab go back to theirs, so that no row stands under another month.
 */
export function useMonthRows<Row>(load: (question: MonthQuestion) => Promise<Row[]>, status = '') {
  const question = shallowRef<MonthQuestion>({ month: monthOf(Date.now()), status, search: '' })
  const text = ref('')
  const asked = ref(0)

  const record = useRecord(async () => {
    const answered = question.value
    asked.value++
    try {
      const rows = await load(answered)
      return rows.length ? { question: answered, rows } : undefined
    } finally {
      asked.value--
    }
  })
  const stopsAt = () => record.data.value?.question ?? question.value
  watch(record.problem, problem => problem && (question.value = stopsAt()), { flush: 'sync' })

  function ask(change: Partial<MonthQuestion> = {}) {
    question.value = { ...question.value, search: text.value, ...change }
    void record.reload()
  }

  return {
    record,
    /** What is typed in the search box. */
    text,
    /** What was asked last. */
    question: computed(() => question.value),
    /** What the rows on the screen answer. */
    shown: computed(stopsAt),
    rows: computed(() => record.data.value?.rows ?? []),
    awaited: computed(() => asked.value > 0),
    ask,
    /** Takes rows off the screen before the next answer. */
    drop(isGone: (row: Row) => boolean) {
      const { data } = record
      const rows = data.value?.rows.filter(row => !isGone(row)) ?? []
      data.value = data.value && rows.length ? { ...data.value, rows } : undefined
    },
  }
}

export type MonthRows<Row = unknown> = ReturnType<typeof useMonthRows<Row>>
