import { isOneOf, sameCode } from '@/common/values/codes'
import { exact, type Amount } from '@/common/values/numbers'
import type { OutOrderDetail, OutOrderHeader } from '../orders/records'
import { awaitsCarOwner, isIn, isPurchaseDelivered, type Viewer } from '../orders/states'
import { paymentSummary } from '../payment/summary'

/** "ck": the seller's side. "rk": the buyer's. */
export type Side = 'ck' | 'rk'

/** Who looks at an order, and how they came to it. */
export interface View {
  orderType: Side
  /** The user is the buyer, or has scanned the order's code. */
  scan: boolean
  /** A manager looks on from outside. */
  ywjl: boolean
  /** A provider may still work on the lines of an order that awaits confirmation. */
  nochange: boolean
  loginuserType: string
}

export interface DetailQuery {
  outId: string
  scan: string
  nochange: string
  suFlag: string
  ywjl: string
}

export const sideOf = (order: OutOrderHeader, companyId: string): Side =>
  sameCode(companyId, order.outRecycleNetworkId) ? 'rk' : 'ck'

/** The side follows the order, whatever the opener believed. */
export function viewOf(order: OutOrderHeader, query: Partial<DetailQuery>, companyId: string, userType: string): View {
  const orderType = sideOf(order, companyId)
  return {
    orderType,
    scan: Boolean(query.scan) || orderType === 'rk',
    ywjl: query.ywjl === '1',
    nochange: query.nochange !== '1',
    loginuserType: userType,
  }
}

export const viewerOf = ({ ywjl, orderType }: Pick<View, 'ywjl' | 'orderType'>): Viewer =>
  ywjl ? 'manager' : orderType === 'rk' ? 'buyer' : 'seller'

/** The working layout, in which the lines are still open; otherwise the order is shown as a record. */
export const isWorking = (order: OutOrderHeader, view: View) =>
  isIn(order, 'open') ||
  (isIn(order, 'refused') && view.orderType === 'ck') ||
  (isIn(order, 'received') && view.loginuserType === 'FWS' && view.nochange)

/** The user can take the batteries into stock. */
export const canReceive = (order: OutOrderHeader, view: View) => isIn(order, 'open') && viewerOf(view) === 'buyer'

export type Operation = 'refuse' | 'receive' | 'void' | 'confirm'

export const operationButtons: Record<Operation, { text: string; look?: 'grey' }> = {
  refuse: { text: '拒单', look: 'grey' },
  void: { text: '作废', look: 'grey' },
  receive: { text: '确认入库' },
  confirm: { text: '确认' },
}

/** The foot of the page: its buttons in their order, and which totals stand above them. */
export interface Foot {
  buttons: Operation[]
  totals?: 'weight' | 'weightAndAmount'
}

function footOfViewer({ order, receivingOrder }: OutOrderDetail, view: View): Foot {
  const voidIf = (holds: boolean): Operation[] => (holds ? ['void'] : [])
  const unpaid = !Object.keys(receivingOrder).length
  if (view.ywjl) return { buttons: voidIf(unpaid && isIn(order, 'open', 'received')) }
  if (canReceive(order, view)) return { buttons: ['refuse', 'receive'], totals: 'weight' }
  if (view.scan) return { buttons: voidIf(unpaid && isIn(order, 'received')) }
  if (isIn(order, 'open')) return { buttons: voidIf(!isPurchaseDelivered(order)), totals: 'weight' }
  if (isIn(order, 'received')) return { buttons: ['confirm'], totals: 'weightAndAmount' }
  return { buttons: voidIf(isIn(order, 'refused')) }
}

export function footOf(detail: OutOrderDetail, view: View): Foot {
  const foot = footOfViewer(detail, view)
  const addsVoid = awaitsCarOwner(detail.order, detail.receivingOrder.order_status) && !foot.buttons.includes('void')
  return addsVoid ? { ...foot, buttons: ['void', ...foot.buttons] } : foot
}

/** Which inputs of the lines are shut: the pieces of a line that is priced by them, and the count and weight rows. */
export function locksOf({ order, receivingOrder }: OutOrderDetail, view: View) {
  const pieces = awaitsCarOwner(order, receivingOrder.order_status)
  return { pieces, rows: pieces || (isIn(order, 'received') && view.loginuserType === 'ZDS') }
}

/** Whether a debt of the seller has its place on this order. A shop neither grants credit nor collects it. */
export const showsDebt = ({ order, receivingOrder }: OutOrderDetail, view: View) =>
  !isOneOf(receivingOrder.order_status, 1, 3) && !isIn(order, 'complete') && view.loginuserType !== 'ZDS'

/** A shop reads what was kept back before it confirms. */
export const showsRepaid = (order: OutOrderHeader, view: View) =>
  view.loginuserType === 'ZDS' && isIn(order, 'received') && !exact(order.hkAmount).eq(0)

/** How the order's amount was paid; nothing while no credit line had a part in it. */
export const moneyOf = (detail: OutOrderDetail, total: Amount, working: boolean) =>
  exact(detail.receivingOrder.amount).eq(0)
    ? undefined
    : paymentSummary(detail, { total, showsRepaid: detail.order.outRecycleType === 'HSWD', isRecord: !working })
