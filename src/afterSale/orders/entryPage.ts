import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useDraft, useKept } from '@/common/forms/draft'
import { keyed, type PartRow } from '../parts/rows'
import { orderList } from './matchingOrder'
import { openedOrder, savedParts, type EnteredParts, type NewPart, type OldPart, type OrderReply } from './records'

/** An entry page that was opened by its address has no order beneath it. */
export const noOrderText = '请先打开要录入的配套订单'

/**
 * A page on which an order's batteries are entered, or only shown. It works on a copy; only `save` hands it back
 * to the order.
 *
 * @param start the rows with which it begins; none means a blank one
 */
export function useEntryPage<Row extends PartRow & (NewPart | OldPart)>(
  side: 'delivered' | 'old',
  start: (order: OrderReply, entered: EnteredParts) => Row[],
  blank: () => Row,
) {
  const { query, leave, replacePage, setTitle } = usePage<{ look: string }>()
  const readOnly = Boolean(query.look)
  const { opened } = useKept('opened with', { opened: openedOrder.take() })

  function firstRows() {
    if (readOnly) return (opened?.shown?.[side] ?? []) as Row[]
    const rows = opened ? start(opened.order, opened.entered) : []
    return rows.length ? rows : [blank()]
  }
  const firstEntries = { rows: keyed(firstRows()) }
  const draft = readOnly ? firstEntries : useDraft('parts', firstEntries)

  function save(rows: Row[]) {
    if (!opened) {
      showToast(noOrderText)
      return replacePage(orderList)
    }
    savedParts.set({ [side]: rows })
    leave()
  }

  return { readOnly, setTitle, rows: () => draft.rows as Row[], save }
}
