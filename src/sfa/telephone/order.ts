import type { Check } from '@/common/forms/checks'
import { isSet } from '@/common/values/codes'
import { isStatistical, type OrderDetail } from '../orders/records'
import { lineOf, wanted, type GoodsLine } from './goodsLines'
import type { VisitContext } from './handOvers'

export const visitKinds = { delivery: '1', statistics: '2' }
export const kindOptions = [
  { text: '拜访送货', value: visitKinds.delivery },
  { text: '拜访统计', value: visitKinds.statistics },
]

export interface ChosenSupplier {
  id: string
  name: string
}

/** What the form holds. */
export interface RepOrder {
  mode: 'telephone' | 'visit' | 'edit'
  /** Of the order that is being edited. */
  orderId: string
  /** That order has not been read yet. */
  unread: boolean
  visitId: string
  /** The customer can't be changed. */
  fixed: boolean
  dealerId: string
  dealerName: string
  dealerAddress: string
  /** Empty for the customer's own address, or for the one that an edited order has. */
  deliverId: string
  /** One of `visitKinds`; empty while the rep has to choose. */
  orderType: string
  /** Whether the rep chooses the kind; unknown until the customer's orders have been read. */
  kindChoice: 'unknown' | 'given' | 'open'
  suppliers: ChosenSupplier[]
  goods: GoodsLine[]
  orderRemark: string
}

export const textOf = (value: unknown) => String(value ?? '')

export const telephoneOrder = (): RepOrder => ({
  mode: 'telephone',
  orderId: '',
  unread: false,
  visitId: '',
  fixed: false,
  dealerId: '',
  dealerName: '',
  dealerAddress: '',
  deliverId: '',
  orderType: visitKinds.delivery,
  kindChoice: 'unknown',
  suppliers: [],
  goods: [],
  orderRemark: '',
})

export const orderOnVisit = (visit: VisitContext): RepOrder => ({
  ...telephoneOrder(),
  mode: 'visit',
  fixed: true,
  visitId: textOf(visit.visit_id),
  dealerId: textOf(visit.dealer_id),
  dealerName: textOf(visit.dealer_name),
  dealerAddress: textOf(visit.dealer_address),
})

export const orderToEdit = (orderId: string): RepOrder => ({ ...telephoneOrder(), mode: 'edit', orderId, unread: true })

export const supplierOf = (id: unknown, name: unknown): ChosenSupplier => ({ id: textOf(id), name: textOf(name) })

/** The entries that an existing order was made from. */
export function entriesOfOrder({ order, orderGoods, robDealers }: OrderDetail): Partial<RepOrder> {
  const suppliers = order.supperName
    ? [supplierOf(order.supperId, order.supperName)]
    : robDealers.map(dealer => supplierOf(dealer.dealerId, dealer.dealerName))
  return {
    unread: false,
    fixed: order.orderType !== 'MOBILE',
    visitId: textOf(order.visitId),
    dealerId: textOf(order.dealerId),
    dealerName: textOf(order.dealerName),
    dealerAddress: textOf(order.receiveAddr),
    orderType: isStatistical(order) ? visitKinds.statistics : visitKinds.delivery,
    suppliers: suppliers.filter(({ id }) => isSet(id)),
    goods: wanted(
      orderGoods.map(line => lineOf({ ...line, goodsSku: textOf(line.goodsSku) }, Number(line.goodsCount))),
    ),
    orderRemark: textOf(order.orderRemark),
  }
}

export const supplierSummary = (suppliers: ChosenSupplier[]) =>
  suppliers.length > 1 ? `抢单模式（${suppliers.length}家供货商）` : (suppliers[0]?.name ?? '')

export const customerCheck = (order: RepOrder): Check => [!order.dealerId, '请选择采购客户']

export const checksOfOrder = (order: RepOrder): Check[] => [
  customerCheck(order),
  [!order.suppliers.length, '请选择供货商'],
  [!order.goods.length, '请选择商品'],
  [order.fixed && !order.orderType, '请选择订单类型'],
]
