import { showToast } from '@/app/ui'
import { useTaps } from '@/common/navigation/taps'
import { useOrderCodes } from '@/sfa/orders/orderCodes'
import { classifyOrder } from '@/sfa/orders/scannedOrder'
import { scanCode } from '@/platform/scanner'

const wrongCode = {
  outOrder: '很抱歉! 扫描的不是标准回收订单码',
  transferOrder: '很抱歉! 扫描的不是转运单二维码',
}

/** A scanner for one kind of order: it opens the order, and turns any other code down. */
export function useOrderScan(kind: keyof typeof wrongCode) {
  const { openOrderCode } = useOrderCodes()
  const taps = useTaps()
  return async () => {
    const scan = taps.counts() && (await scanCode())
    if (!scan) return
    const code = classifyOrder(scan.text)
    if (code?.kind === kind) await openOrderCode(code)
    else showToast(wrongCode[kind])
  }
}
