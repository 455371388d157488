import type { Navigation } from '@/app/page'
import { withQuery } from '@/app/registry'
import type { PlacedOrder } from '../orders/records'
import { orderNumbers } from './handOvers'

export interface ResultQuery {
  /** The order's campaign, "sd" after a delivery, none after a telephone order. */
  type?: string
  /** "true": `orderNumbers` holds them all. */
  newsub?: string
  /** "true": "查看订单" opens the purchases. */
  newV7?: string
  orderId?: string
  orderNo?: string
  submitTime?: string
  /** Of a delivery: ordered, delivered in all, and delivered just now. */
  goodsCount?: string
  sendCount?: string
  count?: string
}

export const orderList = '/sfa/pages/orderTrack/orderTrackList'

/** Puts the result page in the place of an order form. */
export function showPlaced(navigation: Navigation, orders: PlacedOrder[], query: Pick<ResultQuery, 'type' | 'newV7'>) {
  orderNumbers.set(orders.map(order => order.orderNo).join(','))
  const { orderNo, submitTime, orderId } = orders[0]
  navigation.replacePage('/sfa/pages/telephoneOrder/orderSubmit', {
    ...query,
    newsub: true,
    orderNo,
    submitTime,
    orderId,
  })
}

/** The numbers of the whole submission, where the form has left them. */
export const submittedNumbers = ({ newsub }: ResultQuery) => (newsub === 'true' && orderNumbers.get()) || ''

/** "查看订单". A submission may have made several orders, so it opens a list. */
export function showOrder({ leaveTo, replacePage }: Navigation, query: ResultQuery) {
  const { type, orderId, newV7 } = query
  if (newV7 === 'true') return replacePage(orderList, { home: 'cg' })
  if (submittedNumbers(query)) return replacePage(orderList, { selIndex: 0 })
  const view = !type ? 'gz' : type === '0' || type === '1' ? 'cg' : 'ps'
  // A delivery begins on the order's own page, and an order takes several.
  leaveTo(withQuery('/sfa/pages/orderTrack/orderDetail', { orderId, type: view }))
}
