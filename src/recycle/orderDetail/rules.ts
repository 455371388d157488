import { isOneOf, sameCode } from '@/common/values/codes'
import { exact, type Amount } from '@/common/values/numbers'
import type { OutOrderDetail, OutOrderHeader } from '../orders/records'
import { awaitsCarOwner, isIn, isPurchaseDelivered, type OrderSide, type Viewer } from '../orders/states'
import { paymentSummary } from '../payment/summary'

/** Who looks at an order, and how they came to it. */
export interface View {
  side: OrderSide
  /** The user is the buyer, or has scanned the order's code. */
  scan: boolean
  /** A manager looks on from outside. */
  isManager: boolean
  /** A provider may still work on the lines of an order that awaits confirmation. */
  mayRework: boolean
  /** The user type of the session. */
  role: string
}

export interface DetailQuery {
  outId: string
  scan: string
  nochange: string
  suFlag: string
  ywjl: string
}

export const sideOf = (order: OutOrderHeader, companyId: string): OrderSide =>
  sameCode(companyId, order.outRecycleNetworkId) ? 'buyer' : 'seller'

/** The side follows the order, whatever the opener believed. */
export function viewOf(order: OutOrderHeader, query: Partial<DetailQuery>, companyId: string, userType: string): View {
  const side = sideOf(order, companyId)
  return {
    side,
    scan: Boolean(query.scan) || side === 'buyer',
    isManager: query.ywjl === '1',
    mayRework: query.nochange !== '1',
    role: userType,
  }
}

export const viewerOf = ({ isManager, side }: Pick<View, 'isManager' | 'side'>): Viewer =>
  isManager ? 'manager' : side

/** The working layout, in which the lines are still open; otherwise the order is shown as a record. */
export const isWorking = (order: OutOrderHeader, view: View) =>
  isIn(order, 'open') ||
  (isIn(order, 'refused') && view.side === 'seller') ||
  (isIn(order, 'received') && view.role === 'FWS' && view.mayRework)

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
  if (view.isManager) return { buttons: voidIf(unpaid && isIn(order, 'open', 'received')) }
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
  return { pieces, rows: pieces || (isIn(order, 'received') && view.role === 'ZDS') }
}

/** Whether a debt of the seller has its place on this order. A shop neither grants credit nor collects it. */
export const showsDebt = ({ order, receivingOrder }: OutOrderDetail, view: View) =>
  !isOneOf(receivingOrder.order_status, 1, 3) && !isIn(order, 'complete') && view.role !== 'ZDS'

/** A shop reads what was kept back before it confirms. */
export const showsRepaid = (order: OutOrderHeader, view: View) =>
  view.role === 'ZDS' && isIn(order, 'received') && !exact(order.hkAmount).eq(0)

/** How the order's amount was paid; nothing while no credit line had a part in it. */
export const moneyOf = (detail: OutOrderDetail, total: Amount, working: boolean) =>
  exact(detail.receivingOrder.amount).eq(0)
    ? undefined
    : paymentSummary(detail, { total, showsRepaid: detail.order.outRecycleType === 'HSWD', isRecord: !working })
