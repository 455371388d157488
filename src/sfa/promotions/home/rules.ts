import { settings } from '@/app/settings'
import { isLabelAddress } from '@/common/requests/makerAddresses'
import { isBelow } from '@/platform/webview'

/** The order server's page that a scanned text leads a member to; nothing for any other server's. */
export function scannedAddress(text: string, wholesaleId: string | number = '') {
  const server = settings.orderBase
  const visitor = `did=${encodeURIComponent(wholesaleId)}&businessType=3`
  const address = isLabelAddress(text)
    ? `${server}app/electronicWarranty/warranty_index.jsp?${text.split('?')[1] ?? ''}&${visitor}`
    : `${text}${text.includes('?') ? '&' : '?'}${visitor}`
  return ['app/', 'cshop/'].some(folder => isBelow(server + folder, address)) ? `${address}&app=112` : undefined
}
