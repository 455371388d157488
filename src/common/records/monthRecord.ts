import { computed, shallowRef, watch } from 'vue'
import { useKept } from '../forms/draft'
import type { LoadOptions } from './loading'
import { useRecord } from './record'

/**
 * The record of what the user picks, such as a tab and a month. When it doesn't come, the choice goes back to that of
 * the record shown.
 */
export function useChosenRecord<Choice, Data extends object>(
  start: Choice,
  load: (choice: Choice) => Promise<Data>,
  options?: LoadOptions,
) {
  const choice = shallowRef(start)
  const record = useRecord(async () => {
    const asked = choice.value
    return { ...(await load(asked)), choice: asked }
  }, options)
  const shown = () => (record.data.value ? record.data.value.choice : choice.value)
  watch(record.problem, problem => {
    if (problem) choice.value = shown()
  })

  return {
    choice,
    record,
    /** The record of another choice is still on the screen. */
    isOld: computed(() => choice.value !== shown()),
    pick(picked: Choice) {
      choice.value = picked
      void record.reload()
    },
  }
}

/** The record of a month that the user picks. A reload keeps it. */
export function useMonthRecord<Data extends object>(
  start: string,
  load: (month: string) => Promise<Data>,
  options?: LoadOptions,
) {
  const kept = useKept('month', { month: start })
  const { choice: month, ...rest } = useChosenRecord(kept.month, load, options)
  watch(month, picked => void (kept.month = picked))
  return { month, ...rest }
}
