/*
 * Gives a page one function that scans a code and tries two readings of it in turn: as an order,
 * then as an address that `scannedAddress` accepts. The second reading needs a partner in the
 * session. A text that fits neither ends in a toast.
 */
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { hasPartner, saleChannel, wholesaleId } from '@/common/session/roles'
import { useTaps } from '@/common/navigation/taps'
import { webAddress } from '@/common/requests/webPage'
import { useOrderCodes } from '@/sfa/orders/orderCodes'
import { classifyOrder } from '@/sfa/orders/scannedOrder'
import { scanCode } from '@/platform/scanner'
import { scannedAddress } from './rules'

/** "扫一扫" of the members' homes: reads the codes of orders, and leads from a battery's to its warranty page. */
export function useScanner() {
  const { openPage } = usePage()
  const { openOrderCode } = useOrderCodes()
  const taps = useTaps()

  return async function openScanned() {
    // A tap that doesn't count gives false here, so the scanner isn't opened and the next line
    // ends the call.
    const scan = taps.counts() && (await scanCode())
    if (!scan) return
    const { text } = scan
    const order = classifyOrder(text, saleChannel())
    if (order) return openOrderCode(order)
    const address = hasPartner() && scannedAddress(text, wholesaleId())
    if (!address) return showToast('抱歉，暂不支持扫描此二维码')
    // Set before the page opens, because `openPage` gets no address of its own.
    webAddress.set(address)
    openPage('/partner/pages/psH5/psd')
  }
}
