import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { unansweredValue } from '@/common/navigation/userStorage'
import { isSet } from '@/common/values/codes'
import { listoutId, tradeInForm } from '@/common/trade/purchase'
import { purchOrderId } from '@/common/trade/purchase'
import { addPurchaseOrder } from './calls'

/** The purchases that were placed for an old-battery order, until their tie is answered. */
const untied = (outId: string) => unansweredValue<string>(`purchases for old batteries ${outId}`)

/** Ties purchases, joined by ",", to their old-battery order. */
export async function tiePurchases(outId: string, ids: string) {
  const unanswered = untied(outId)
  unanswered.set(ids)
  const reply = await addPurchaseOrder(outId, ids)
  unanswered.remove()
  return reply
}

/**
 * For the catalogue: the purchase that it was opened for may stand already, after a reload or where its tie was lost.
 * Then it is tied, and none is offered a second time.
 */
export function usePlacedTradeIn() {
  const { leave } = usePage()
  const tying = useAction()
  const [outId, form] = [listoutId.get(), tradeInForm.get()]
  const ids = outId && untied(outId).get()
  if (ids)
    void tying.run({
      send: () => tiePurchases(outId, ids),
      overlay: '加载中',
      then() {
        showToast('上次提交的换新订单已关联')
        leave(2000)
      },
    })
  // Its form takes the purchases once it is on top.
  else if (isSet(form) && purchOrderId.get()?.form === form) leave()
}
