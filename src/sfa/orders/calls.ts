import type { Change } from '@/common/records/action'
import { requests, type Fields } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { isSet, sameCode } from '@/common/values/codes'
import { dataOf, listIn, pageOf, rowsOf, type Maybe } from '@/common/requests/reply'
import { ownDealerId } from '../cart/buyer'
import { actingIds, isOwnDelivery } from './acting'
import { isIn, type OrderInfo, type Provider, type SfaOrderRecord } from './records'

type OrderInfoReply = { [Part in keyof OrderInfo]?: Maybe<OrderInfo[Part]> }

/** Nothing when the reply holds no order. */
export async function readOrder(orderId: string): Promise<OrderInfo | undefined> {
  const data = dataOf(await requests.doPostSfa<OrderInfoReply>('order/orderInfo', { orderId }))
  if (data?.order)
    return { order: data.order, orderGoods: listIn(data.orderGoods), robDealers: listIn(data.robDealers) }
}

/** Whose orders: a supplier's, a buyer's, or those that a manager is in charge of. */
export type OrderOwner = { supperId: string } | { dealerId: string } | { ywjlId: string }

export interface OrderQuery {
  orderKeyWord: string
  /** Empty for all. */
  orderStatus: number | ''
  submitDateStart?: string
  submitDateEnd?: string
}

/** All at once. Without an id nothing is asked: the backend could take that for everybody's orders. */
export const readOrders = async (owner: OrderOwner, query: OrderQuery) =>
  Object.values(owner).every(isSet)
    ? rowsOf(await requests.doPostSfa<SfaOrderRecord[]>('order/orderListXCX', { ...query, ...owner }))
    : []

const operations = { delivery: 1, afterSales: 2 }

/** Refused when the order does not allow it at present. */
export const checkOrderOperate = async (orderId: string, operation: keyof typeof operations) =>
  dataOf(await requests.doRequest('actOrder/checkOrderOperate', { type: operations[operation], orderId }, 'GET'))

/**
 * A step of an order, with what the order looks like once it is taken.
 *
 * @param ownIds those that this step sends beside the acting ones
 */
const step = (
  path: string,
  orderId: string,
  fields: Fields,
  shows: (order: SfaOrderRecord) => boolean,
  ownIds?: () => Fields,
): Change => ({
  key: [path, orderId, fields],
  send: () => requests.doPostSfa(path, { orderId, ...fields, ...ownIds?.(), ...actingIds() }),
  async isDone() {
    const info = await readOrder(orderId)
    return info !== undefined && shows(info.order)
  },
})

/** An order that has receipt photos by now may have been completed by its rep instead. */
export const confirmOrder = (orderId: string) =>
  step(
    'order/confirmOrder',
    orderId,
    {},
    order => isIn(order, 'toShip', 'toReceive') || (isIn(order, 'complete') && !order.receivePics),
  )

function withPhotos(path: string, orderId: string, ids: (string | number)[]) {
  const pics = ids.join(',')
  return step(path, orderId, { pics }, order => isIn(order, 'complete') && sameCode(order.receivePics, pics))
}
export const completeOrder = (orderId: string, ids: (string | number)[]) =>
  withPhotos('order/confirmOrder', orderId, ids)
export const receiveOrder = (orderId: string, ids: (string | number)[]) =>
  withPhotos('order/receiveOrder', orderId, ids)

export const sendOrder = (orderId: string) => step('order/sendOrder', orderId, {}, order => isIn(order, 'toReceive'))

export const cancleOrder = (orderId: string, cancleReson: string) =>
  step('order/cancleOrder', orderId, { cancleReson }, order => isIn(order, 'cancelled'))

/** Takes an order that is addressed to the user, or grabs one that is offered to several. */
export const robOrder = (orderId: string) =>
  step(
    'order/robOrder',
    orderId,
    {},
    // A cancelled order has stopped waiting too, and so has one that another supplier grabbed.
    order => isOwnDelivery(order) && isIn(order, 'toShip', 'toReceive', 'complete'),
    () => ({ supperId: needed(ownDealerId()) }),
  )

/** Only the owner's list tells whether an order has reached the trading system. */
export const syncOrder = ({ orderId, orderNo }: SfaOrderRecord, owner: OrderOwner): Change => ({
  key: ['syncOrder', orderId],
  send: () => requests.doGetSfa('saleOrder/sfaOrderToSaleOrder', { orderId }),
  async isDone() {
    const rows = await readOrders(owner, { orderKeyWord: orderNo ?? '', orderStatus: '' })
    return rows.some(row => sameCode(row.orderId, orderId) && isSet(row.saleOrderId))
  },
})

export interface ProviderQuery {
  dataKey: string
  managerId: string
  /** The order's buyer. */
  dealerId: string
}

export const readProviders = async (query: ProviderQuery, page: number, limit: number) =>
  pageOf(await requests.doPostSfa<Provider[]>('order/supplierListForAssign', { ...query, page, limit }))

export const chooseSupplier = (orderId: string, dealerId: string, provider: Provider) =>
  step(
    'order/chooseSupplier',
    orderId,
    {
      managerId: '',
      dealerId,
      supperId: provider.dealer_id,
      supperName: provider.dealer_name,
      supperAddress: provider.dealer_address,
    },
    order => sameCode(order.supperId, provider.dealer_id) && !isIn(order, 'toAssign'),
  )
