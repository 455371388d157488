import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { isSet } from '@/common/values/codes'
import { listoutId, tradeInForm } from '@/common/trade/purchase'
import { purchOrderId, tiePurchases, untiedPurchases } from '@/common/trade/tying'

/**
 * For the catalogue: the purchase that it was opened for may stand already, after a reload or where its tie was lost.
 * Then it is tied, and none is offered a second time.
 */
export function usePlacedTradeIn() {
  const { leave } = usePage()
  const tying = useAction()
  const [outId, form] = [listoutId.get(), tradeInForm.get()]
  const ids = outId && untiedPurchases(outId).get()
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
