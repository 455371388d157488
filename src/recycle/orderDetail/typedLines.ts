import { computed } from 'vue'
import { useDraft } from '@/common/forms/draft'
import { exact } from '@/common/values/numbers'
import { reworked, workingLine, type WorkingLine } from '../orders/lines'
import type { OutOrderDetail } from '../orders/records'

export type LineEntry = Partial<Pick<WorkingLine, 'og_goods_num' | 'goodsWeigth'>>

/** What a line says, however the backend spells it and whatever else it sends along. */
const textOf = (line: WorkingLine) =>
  [
    line.og_goods_type,
    line.og_pay_type,
    line.og_price,
    ...[line.goodsWeigth, line.og_goods_num, line.og_goods_ah, line.og_goods_jbs, line.og_goods_price].map(figure =>
      exact(figure).toString(),
    ),
  ].join(' ')

/**
 * An order's lines with what was typed into them. The entries outlive a reload and a new read of the order, as long as
 * its state and its stored lines are those they were typed over.
 */
export function useTypedLines(detail: () => OutOrderDetail) {
  const draft = useDraft('lines', { over: '', lines: [] as WorkingLine[] })
  const stored = computed(() => detail().goodsList.map(workingLine))
  /** The backend may give the same lines in another order. */
  const version = computed(() => [detail().order.outStatus, ...stored.value.map(textOf).sort()].join('\n'))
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
