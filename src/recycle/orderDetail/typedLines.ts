import { computed } from 'vue'
import { useDraft } from '@/common/forms/draft'
import { reworked, workingLine, type WorkingLine } from '../orders/lines'
import type { OutOrderDetail } from '../orders/records'

export type LineEntry = Partial<Pick<WorkingLine, 'og_goods_num' | 'goodsWeigth'>>

/**
 * An order's lines with what was typed into them. The entries outlive a reload and a new read of the order, as long as
 * its state and its stored lines are those they were typed over.
 */
export function useTypedLines(detail: () => OutOrderDetail) {
  const draft = useDraft('lines', { over: '', lines: [] as WorkingLine[] })
  const stored = computed(() => detail().goodsList.map(workingLine))
  /** The backend may give the same lines in another order. */
  const version = computed(() =>
    JSON.stringify([String(detail().order.outStatus), ...stored.value.map(line => JSON.stringify(line)).sort()]),
  )
  const lines = computed(() => (draft.over === version.value ? draft.lines : stored.value))

  /** @param reprices false leaves the line's amount as it is */
  function enter(at: number, entry: LineEntry, reprices: boolean) {
    const typed = { ...lines.value[at], ...entry }
    const changed = reprices ? reworked(typed) : typed
    draft.lines = lines.value.map((line, place) => (place === at ? changed : line))
    draft.over = version.value
  }

  return { lines, enter }
}
