import type { Change } from '@/common/records/action'
import { changedRecord, digest } from '@/common/records/recordChange'
import { requests, type Fields } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { isSet, sameCode } from '@/common/values/codes'
import { dataOf, listIn, pageOf, payloadOf, rowsOf, type Maybe } from '@/common/requests/reply'
import { ownDealerId } from '../cart/buyer'
import { actingIds, isOwnDelivery } from './acting'
import { orderMonthWindow } from './monthWindows'
import { isIn, orderStates, type OrderDetail, type Provider, type SfaOrderRecord } from './records'

type OrderDetailReply = { [Part in keyof OrderDetail]?: Maybe<OrderDetail[Part]> }

const askOrder = (orderId: string) => requests.sfa<OrderDetailReply>('order/orderInfo', { orderId })

/** Nothing when the backend has no such order. */
export async function readOrder(orderId: string): Promise<OrderDetail | undefined> {
  const reply = await askOrder(orderId)
  const { order, orderGoods, robDealers } = payloadOf(reply) ?? {}
  if (order) return { order, orderGoods: listIn(orderGoods), robDealers: listIn(robDealers) }
  // An order counts under any code, which decides only without one.
  dataOf(reply)
}

/** For its supplier, who is about to deliver it: refused where the backend says no. */
export const readOrderToDeliver = async (orderId: string) => dataOf(await askOrder(orderId))?.order || undefined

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
    ? rowsOf(await requests.sfa<SfaOrderRecord[]>('order/orderListXCX', { ...query, ...owner }))
    : []

/** Those of the last month. */
export const readNewestOrders = (owner: OrderOwner) =>
  readOrders(owner, { orderKeyWord: '', orderStatus: '', ...orderMonthWindow(1) })

const operations = { delivery: 1, afterSales: 2 }

/** Refused when the order does not allow it at present. */
export const checkOrderAllows = async (orderId: string, operation: keyof typeof operations) =>
  dataOf(await requests.sfa('actOrder/checkOrderOperate', { type: operations[operation], orderId }, 'GET'))

interface ShownOrder extends Pick<SfaOrderRecord, 'orderStatus' | 'supperId' | 'receivePics'> {
  content: string
}

/** What can change while the order's state stays: what is ordered, where it goes, and how much of it is delivered. */
const contentOf = ({ order, orderGoods }: OrderDetail) =>
  digest([
    order.dealerId,
    order.receiveAddr,
    ...orderGoods.map(line => [line.goodsSku, line.goodsCount, line.sendCount].join(' ')).sort(),
  ])

interface Step {
  path: string
  fields?: Fields
  /** The state in which the user has taken it. */
  from: SfaOrderRecord['orderStatus']
  /** The order as the user saw it, for a step that decides on its content. */
  seen?: OrderDetail
  isDone(order: ShownOrder): boolean
  /** Those that this step sends beside the acting ones. */
  ownIds?(): Fields
}

const takeStep = (orderId: string, { path, fields, from, seen, isDone, ownIds }: Step): Change => ({
  record: changedRecord({
    name: `sales order ${orderId}`,
    entered: fields ?? 'nothing',
    async read(): Promise<ShownOrder | undefined> {
      const detail = await readOrder(orderId)
      if (!detail) return undefined
      const { orderStatus, supperId, receivePics } = detail.order
      return { orderStatus, supperId, receivePics, content: contentOf(detail) }
    },
    shown: { orderStatus: from, content: seen && contentOf(seen) },
    isDone,
  }),
  send: () => requests.sfa(path, { orderId, ...fields, ...ownIds?.(), ...actingIds() }),
})

/** An order that has receipt photos by now may have been completed by its rep instead. */
export const confirmOrder = (orderId: string, seen: OrderDetail) =>
  takeStep(orderId, {
    path: 'order/confirmOrder',
    from: orderStates.toConfirm,
    seen,
    isDone: order => isIn(order, 'toShip', 'toReceive') || (isIn(order, 'complete') && !order.receivePics),
  })

function withPhotos(ids: (string | number)[]) {
  const pics = ids.join(',')
  const isDone = (order: ShownOrder) => isIn(order, 'complete') && sameCode(order.receivePics, pics)
  return { fields: { pics }, isDone }
}
export const completeOrder = (orderId: string, ids: (string | number)[]) =>
  takeStep(orderId, { path: 'order/confirmOrder', from: orderStates.toConfirm, ...withPhotos(ids) })
export const receiveOrder = (orderId: string, ids: (string | number)[]) =>
  takeStep(orderId, { path: 'order/receiveOrder', from: orderStates.toReceive, ...withPhotos(ids) })

export const shipOrder = (orderId: string) =>
  takeStep(orderId, {
    path: 'order/sendOrder',
    from: orderStates.toShip,
    isDone: order => isIn(order, 'toReceive'),
  })

export const cancelOrder = (orderId: string, seen: OrderDetail, reason: string) =>
  takeStep(orderId, {
    path: 'order/cancleOrder',
    fields: { cancleReson: reason },
    from: seen.order.orderStatus,
    seen,
    isDone: order => isIn(order, 'cancelled'),
  })

/** Takes an order that is addressed to the user, or grabs one that is offered to several. */
export const takeOrder = (orderId: string, seen?: OrderDetail) =>
  takeStep(orderId, {
    path: 'order/robOrder',
    from: orderStates.toTake,
    seen,
    // A cancelled order has stopped waiting too, and so has one that another supplier grabbed.
    isDone: order => isOwnDelivery(order) && isIn(order, 'toShip', 'toReceive', 'complete'),
    ownIds: () => ({ supperId: needed(ownDealerId()) }),
  })

/** Only the owner's list tells whether an order has reached the trading system. */
export const syncOrder = ({ orderId, orderNo }: SfaOrderRecord, owner: OrderOwner): Change => ({
  record: changedRecord({
    name: `sync of sales order ${orderId}`,
    entered: 'nothing',
    async read() {
      const rows = await readOrders(owner, { orderKeyWord: orderNo ?? '', orderStatus: '' })
      const row = rows.find(each => sameCode(each.orderId, orderId))
      return row && { isSynced: isSet(row.saleOrderId) }
    },
    shown: { isSynced: false },
    isDone: ({ isSynced }) => isSynced,
  }),
  send: () => requests.sfa('saleOrder/sfaOrderToSaleOrder', { orderId }, 'GET'),
})

interface ProviderQuery {
  dataKey: string
  managerId: string
  /** The order's buyer. */
  dealerId: string
}

export const readProviders = async (query: ProviderQuery, page: number, limit: number) =>
  pageOf(await requests.sfa<Provider[]>('order/supplierListForAssign', { ...query, page, limit }))

export const assignProvider = (orderId: string, dealerId: string, provider: Provider) =>
  takeStep(orderId, {
    path: 'order/chooseSupplier',
    fields: {
      managerId: '',
      dealerId,
      supperId: provider.dealer_id,
      supperName: provider.dealer_name,
      supperAddress: provider.dealer_address,
    },
    from: orderStates.toAssign,
    isDone: order => sameCode(order.supperId, provider.dealer_id) && !isIn(order, 'toAssign'),
  })

/** An order of old batteries whose code was scanned; refused where it isn't the user's. */
export const readOutOrder = async (outId: string) =>
  dataOf(await requests.recycling('outOrderAppController/queryOutOrderInfo', { outId, scan: 1 }))
