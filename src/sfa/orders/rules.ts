/*
 * Decides which buttons an order offers, on its detail page and in the rows of the user's own
 * lists. The detail takes them from two tables, one for direct orders and one for those a rep
 * took, looked up by role and then by state. The rows test each button by itself instead. Both
 * return the captions in the order in which they are written here, and nothing is kept between
 * calls.
 */
import { isSet, sameCode } from '@/common/values/codes'
import type { BaseUserRecord } from '@/common/session/records'
import {
  isDirect,
  isIn,
  orderedCount,
  stateOf,
  type ListType,
  type OrderDetail,
  type OrderRole,
  type OrderState,
  type SfaOrderRecord,
} from './records'

export type DetailControl =
  | '申请售后'
  | '联系采购商'
  | '联系供货商'
  | '确认接单'
  | '抢单'
  | '扫码送货'
  | '确认订单'
  | '确认发货'
  | '确认收货'
  | '确认完成'
  | '作废订单'
  | '编辑订单'

export type RowControl = '同步到交易系统' | '申请售后' | '联系供货商' | '扫码送货'

type Controls = Record<OrderRole, Partial<Record<OrderState, DetailControl[]>>>

/**
 * A state that a role lacks here gives it no button of its own; after-sales is in neither table,
 * as it depends on the order rather than on its state.
 */
const ofDirectOrder: Controls = {
  manager: { toTake: ['联系采购商'], toShip: ['联系采购商'] },
  dealer: { toTake: ['联系供货商'], toShip: ['联系供货商'], toReceive: ['联系供货商'] },
  supplier: { toTake: ['确认接单'], toShip: ['扫码送货'] },
}

const ofRepOrder: Controls = {
  manager: {
    toConfirm: ['联系采购商', '作废订单', '编辑订单', '确认完成'],
    toAssign: ['作废订单'],
    toTake: ['作废订单', '编辑订单'],
    toShip: ['联系采购商', '作废订单', '确认发货'],
    toReceive: ['作废订单', '确认收货'],
    closed: ['作废订单'],
  },
  dealer: { toShip: ['联系供货商'], toReceive: ['联系供货商'] },
  supplier: { toConfirm: ['确认订单'], toTake: ['抢单'], toShip: ['确认发货'] },
}

const isVoid = (order: SfaOrderRecord) => isIn(order, 'cancelled', 'closed')

interface DetailView {
  role: OrderRole
  readOnly?: boolean
  /** The opener knows that after-sales can be applied for. */
  afterSales?: boolean
}

/**
 * A missing or unknown type counts as the manager.
 */
export const roleFor = (type?: string): OrderRole => (type === 'cg' ? 'dealer' : type === 'ps' ? 'supplier' : 'manager')

/** The buttons of an order's detail, in their order. */
export function detailControls({ order, orderGoods }: Omit<OrderDetail, 'robDealers'>, view: DetailView) {
  if (view.readOnly) return []
  // Undefined for a status that `orderStates` lacks, which leaves the list of state buttons empty.
  const state = stateOf(order)
  const ofState = (state && (isDirect(order) ? ofDirectOrder : ofRepOrder)[view.role][state]) ?? []
  // Scanning is pointless when the ordered counts add up to 0. The filter also makes a new array,
  // without which the `unshift` below would add its button to the shared table at every call.
  const controls = ofState.filter(control => control !== '扫码送货' || orderedCount(orderGoods) !== 0)
  // A supplier's direct order in state 20 with `afterSaleStatus` "1" thus gives 申请售后, then 扫码送货.
  if ((view.afterSales || sameCode(order.afterSaleStatus, 1)) && !isVoid(order)) controls.unshift('申请售后')
  return controls
}

/** Unless the opener says which, a provider gets its deliveries and everybody else its purchases. */
export const listTypeFor = (home?: string, userType?: string): ListType =>
  home === 'ps' || home === 'cg' ? home : userType === 'FWS' ? 'ps' : 'cg'

/** The buttons of a row in the user's own lists. */
export function rowControls(
  order: SfaOrderRecord,
  listType: ListType,
  master?: Pick<BaseUserRecord, 'userType' | 'userDealerNcNo'>,
) {
  // Only a provider with an NC number can sync, and only a complete order without a `saleOrderId`,
  // so none is offered twice.
  const trades = master?.userType === 'FWS' && isSet(master.userDealerNcNo)
  const offers: [RowControl, boolean][] = [
    ['同步到交易系统', trades && isIn(order, 'complete') && !isSet(order.saleOrderId)],
    ['申请售后', !isVoid(order)],
    ['联系供货商', listType === 'cg' && isIn(order, 'toTake', 'toShip')],
    ['扫码送货', listType === 'ps' && isIn(order, 'toShip')],
  ]
  return offers.filter(([, offered]) => offered).map(([control]) => control)
}
