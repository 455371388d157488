import { usePage } from '@/app/page'
import { usePolling } from '@/common/records/polling'
import { readPayment } from './calls'
import { isPaid, type InstalmentOrder } from './records'

/**
 * Asks every four seconds whether an order is paid, while its code is on the screen.
 *
 * @param shown the order whose code the car owner sees
 * @param paid is told once; what comes after the page was left is dropped
 * @param goesOn whether it asks again when the page comes back to the screen
 */
export function usePaymentNotice(
  shown: () => string | number | undefined,
  paid: (payment: InstalmentOrder) => void,
  goesOn = true,
) {
  let timesLeft = 0
  usePage().onHide(() => void timesLeft++)

  usePolling(async () => {
    const orderId = shown()
    if (!orderId || (timesLeft && !goesOn)) return
    const before = timesLeft
    const payment = await readPayment(orderId)
    if (payment && isPaid(payment) && shown() === orderId && timesLeft === before) paid(payment)
  }, 4000)
}

/** What the page of a payment shows. */
export const paymentQuery = ({ payAmount, payTime, orderNo, orderId }: InstalmentOrder) => ({
  price: payAmount,
  payTime,
  orderNo,
  orderId,
})
