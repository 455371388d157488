import { globalData } from '@/app/globalData'
import { usePage } from '@/app/page'
import { showDialog, showToast } from '@/app/ui'
import { useAction } from '@/common/action'
import { sameCode } from '@/common/codes'
import { dial } from '@/platform/dial'
import { isOwnDelivery, readOutOrder, readSalesOrder, robOrder } from './calls'
import type { SalesOrder } from './records'
import type { OrderCode } from './scannedCode'

const notAccepted = 10

/** Opens the orders whose codes were scanned, each once its backend has agreed. */
export function useOrderCodes() {
  const { openPage } = usePage()
  const lookUp = useAction()
  const accepting = useAction()
  const openDelivery = (orderId: string) => openPage('/sfa/pages/placeOrder/orderDetail-send', { orderId })

  const getOrder = (orderId: string, opens: boolean) =>
    accepting.run({
      ...robOrder(orderId),
      overlay: '加载中',
      then() {
        showToast('接单成功')
        if (opens) openDelivery(orderId)
      },
    })

  async function openSalesOrder(orderId: string, order?: SalesOrder) {
    if (!order) showToast('未查询到该订单')
    else if (!isOwnDelivery(order)) {
      if (await showDialog({ title: '提示', text: '此订单不是由您配送', cancelText: '返回' }))
        dial(globalData.getUser?.manager_mobile)
    } else if (sameCode(order.orderStatus, notAccepted)) {
      const question = { title: '提示', text: '订单还未接单，是否确认接单?', cancelText: '返回', confirmText: '接单' }
      if (await showDialog(question)) await getOrder(order.orderId || orderId, true)
    } else openDelivery(orderId)
  }

  /** Opens the order that a code names. */
  async function openOrderCode(code: OrderCode) {
    if (code.kind === 'transferOrder') openPage('/recycle/pages/transAcc/transAccDet', { toId: code.toId })
    else if (code.kind === 'salesOrder')
      await lookUp.read({
        overlay: '加载中',
        load: () => readSalesOrder(code.orderId),
        then: order => openSalesOrder(code.orderId, order),
      })
    else
      await lookUp.read({
        overlay: '加载中',
        load: () => readOutOrder(code.outId),
        then: () => openPage('/recycle/pages/batterySale/saleOrderDetail', { outId: code.outId, scan: 1 }),
      })
  }

  return { getOrder, openOrderCode }
}
