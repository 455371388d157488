import { globalData } from '@/app/globalData'
import { usePage } from '@/app/page'
import { useAction } from '@/common/records/action'
import { useDeliveryEntry } from './deliveryEntry'
import { readOutOrder } from './calls'
import type { OrderCode } from './scannedOrder'

/** Opens the orders whose codes were scanned, each once its backend has agreed. */
export function useOrderCodes() {
  const { openPage } = usePage()
  const lookUp = useAction()
  const { enterDelivery } = useDeliveryEntry()

  /** Opens the order that a code names. */
  async function openOrderCode(code: OrderCode) {
    if (code.kind === 'transferOrder') openPage('/recycle/pages/transAcc/transAccDet', { toId: code.toId })
    else if (code.kind === 'salesOrder') await enterDelivery(code.orderId, globalData.salesUser?.manager_mobile)
    else
      await lookUp.read({
        overlay: '加载中',
        load: () => readOutOrder(code.outId),
        then: () => openPage('/recycle/pages/batterySale/saleOrderDetail', { outId: code.outId, scan: 1 }),
      })
  }

  return { openOrderCode }
}
