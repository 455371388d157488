import { usePage } from '@/app/page'
import { withQuery } from '@/app/registry'
import { showToast } from '@/app/ui'
import { useDraft } from '@/common/forms/draft'
import { useWayBack } from '@/common/navigation/wayBack'
import { keyed, type PartRow } from '../parts/rows'
import { orderList } from './matchingOrder'
import {
  entriesOf,
  orderPageOf,
  presentEntries,
  type EnteredParts,
  type NewPart,
  type OldPart,
  type OrderReply,
} from './records'

/** An entry page that was opened by its address has no order beneath it. */
export const noOrderText = '请先打开要录入的配套订单'

/**
 * A page on which an order's batteries are entered, or with `look` shown. It works on a copy, which survives a reload;
 * only `save` writes it back to the order.
 *
 * @param start the rows with which it begins; none means a blank one
 */
export function useEntryPage<Row extends PartRow & (NewPart | OldPart)>(
  side: 'delivered' | 'old',
  start: (order: OrderReply, entered: EnteredParts) => Row[],
  blank: () => Row,
) {
  const { page, query, replacePage, setTitle } = usePage<{ look: string }>()
  const look = Boolean(query.look)
  const entered = presentEntries()
  const order = entered?.order
  const orderPage = orderPageOf(order?.qualityOrderMap.typeNo)
  const goBack = useWayBack(orderPage && withQuery(orderPage, { orderId: entered!.orderId }))

  function firstRows() {
    if (look) return (entered?.shown?.[side] ?? []) as Row[]
    const rows = order ? start(order, entered) : []
    return rows.length ? rows : [blank()]
  }
  const draft = look
    ? { rows: keyed(firstRows()) }
    : useDraft(`${side} parts ${entered?.visit ?? ''}`, { rows: keyed(firstRows()) })

  /** Once: a second tap finds the page on its way back. */
  function save(rows: Row[]) {
    if (page.finished) return
    if (!order) {
      showToast(noOrderText)
      return replacePage(orderList)
    }
    entriesOf(entered.orderId).set({ [side]: rows })
    page.finished = true
    goBack()
  }

  return { look, setTitle, rows: () => draft.rows as Row[], save }
}
