import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { isSet } from '@/common/values/codes'
import { oldBatteryOrderId, tradeInForm } from '@/common/trade/purchase'
import { placedPurchases, tiePurchases, untiedPurchases } from '@/common/trade/tying'

/**
 * For the catalogue: the purchase that it was opened for may stand already, after a reload or where its tie was lost.
 * Then it is tied, and none is offered a second time.
 */
export function usePlacedTradeIn() {
  const { leave } = usePage()
  const tying = useAction()
  const [oldOrderId, form] = [oldBatteryOrderId.get(), tradeInForm.get()]

  async function tieAnew(oldOrder: string, ids: string) {
    const isTied = await tying.follow(tiePurchases(oldOrder, ids), {
      overlay: '加载中',
      then: () => showToast('上次提交的换新订单已关联'),
    })
    // Lost again, it is for the next try. Only a refusal leaves the user to buy anew.
    if (isTied || untiedPurchases(oldOrder).get()) leave(2000)
  }

  const ids = oldOrderId && untiedPurchases(oldOrderId).get()
  if (ids) void tieAnew(oldOrderId, ids)
  // Its form takes the purchases once it is on top.
  else if (isSet(form) && placedPurchases.get()?.form === form) leave()
}
