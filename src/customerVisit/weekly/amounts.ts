import { onScopeDispose } from 'vue'
import { typedAmount } from '@/common/forms/typedAmount'
import { exact } from '@/common/values/numbers'
import type { ReportForm } from './report'

type AmountName = 'thisWeekTotalAmount' | 'nextWeekGoalAmount'

/** The amounts of a report are put in order once the typing pauses. */
export function useAmounts(form: ReportForm) {
  let typed: AmountName | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  /** @param nothing stands in a field that holds no number */
  function settle(nothing: string) {
    clearTimeout(timer)
    if (!typed) return
    const text = typedAmount(form[typed])
    form[typed] = text ? exact(text).toFixed() : nothing
    typed = undefined
  }
  onScopeDispose(() => clearTimeout(timer))

  return {
    type(name: AmountName, text: string) {
      if (name !== typed) settle('0')
      form[name] = text
      typed = name
      clearTimeout(timer)
      // "12.0" may become 12.05: cut to 12 in the middle of it, it would become 125.
      timer = setTimeout(() => /\.0$/.test(text) || settle('0'), 800)
    },
    /** Before the report goes out: it must say what the form shows. */
    finish: () => settle(''),
  }
}
