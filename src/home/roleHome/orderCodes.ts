import { globalData } from '@/app/globalData'
import { openPage } from '@/app/stack'
import { showDialog, showToast } from '@/app/ui'
import { useAction } from '@/common/action'
import { accepted, requests } from '@/common/backend'
import { sameCode } from '@/common/codes'
import { actingUserId } from '@/common/session/roles'
import { dial } from '@/platform/dial'
import type { OrderCode } from './scannedCode'

interface SalesOrder {
  orderId: string
  supperId?: string
  orderStatus?: number | string
}

const notAccepted = 10
const ownRecord = () => globalData.userListSFA?.userRecordId
const askOrder = (orderId: string) => requests.doPostSfa<{ order?: SalesOrder }>('/order/orderInfo', { orderId })
const openDelivery = (orderId: string) => openPage('/sfa/pages/placeOrder/orderDetail-send', { orderId })

/** Opens the orders whose codes were scanned, each once its backend has agreed. */
export function useOrderCodes() {
  const lookUp = useAction()
  const accepting = useAction()

  /** Accepts a battery order for delivery. */
  const getOrder = (orderId: string, opens: boolean) =>
    accepting.run({
      overlay: '加载中',
      send: () =>
        requests.doPostSfa('/order/robOrder', {
          userId: globalData.userListSFA?.userId,
          orderId,
          supperId: ownRecord(),
          operationId: actingUserId(),
        }),
      async wasDone() {
        const reply = await askOrder(orderId)
        const { supperId, orderStatus } = reply.data?.order ?? {}
        return accepted(reply) && sameCode(supperId, ownRecord()) && !sameCode(orderStatus, notAccepted) && reply
      },
      then() {
        showToast('接单成功')
        if (opens) openDelivery(orderId)
      },
    })

  async function openSalesOrder(orderId: string, order?: SalesOrder) {
    if (!sameCode(order?.supperId, ownRecord())) {
      if (await showDialog({ title: '提示', text: '此订单不是由您配送', cancelText: '返回' }))
        dial(globalData.getUser?.manager_mobile)
    } else if (sameCode(order?.orderStatus, notAccepted)) {
      const question = { title: '提示', text: '订单还未接单，是否确认接单?', cancelText: '返回', confirmText: '接单' }
      if (await showDialog(question)) await getOrder(order!.orderId, true)
    } else openDelivery(orderId)
  }

  /** Opens the order that a code names. */
  async function openOrderCode(code: OrderCode) {
    if (code.kind === 'transferOrder') openPage('/recycle/pages/transAcc/transAccDet', { toId: code.toId })
    else if (code.kind === 'salesOrder')
      await lookUp.run({
        overlay: '加载中',
        send: () => askOrder(code.orderId),
        then: ({ data }) => openSalesOrder(code.orderId, data?.order),
      })
    else
      await lookUp.run({
        overlay: '加载中',
        send: () => requests.doPostRecycle('outOrderAppController/queryOutOrderInfo', { outId: code.outId, scan: 1 }),
        then: () => openPage('/recycle/pages/batterySale/saleOrderDetail', { outId: code.outId, scan: 1 }),
      })
  }

  return { getOrder, openOrderCode }
}
