import { splitCodes } from '@/common/codes'

/** A dealer's order of batteries, as the sales backend lists it. */
export interface PurchaseOrder {
  orderId: string
  orderNo: string
  orderType?: string
  /** The campaign; 1 is the home promotion. */
  actId?: number | string
  orderStatus?: string | number
  supperName?: string
  /** The suppliers who may take the order, joined by ",". */
  supperScope?: string
  submitTime?: string
  goodsCount?: number
  sendCount?: number
}

/** Placed by the shop itself, in this app. */
export const isOwnOrder = ({ orderType }: PurchaseOrder) => orderType === 'ZD_DELI'

const types: Record<string, string> = {
  VISIT_DELI: '拜访-送货',
  VISIT_STAT: '拜访-统计',
  MOBILE: '电话-送货',
  ZD_DELI: 'Velmora-送货',
}
export const purchaseType = ({ orderType = '' }: PurchaseOrder) => types[orderType] ?? ''

const states: Record<string, string> = {
  0: '待确认',
  5: '待派单',
  20: '待发货',
  30: '待收货',
  40: '已完成',
  '-10': '已作废',
}
export function purchaseState(order: PurchaseOrder) {
  const state = String(order.orderStatus)
  if (state === '10') return isOwnOrder(order) ? '待接单' : '待抢单'
  return states[state] ?? ''
}

export const supplierCount = ({ supperScope }: PurchaseOrder) => splitCodes(supperScope).filter(Boolean).length
