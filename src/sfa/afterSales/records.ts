import { sameCode, splitCodes } from '@/common/values/codes'
import { exact } from '@/common/values/numbers'

type Figure = number | string

export const afterSaleStates = { open: 0, passed: 1, rejected: -1, cancelled: -2 } as const
export type AfterSaleState = keyof typeof afterSaleStates

/** Batteries of one order that its buyer or its supplier wants to take back. */
export interface AfterSaleOrder {
  sfaAfterSaleOrderId: string
  sfaAfterSaleOrderNo?: string
  status?: Figure
  /** For the dealer who asked: 1 it audits, -1 it has applied. */
  canAudit?: Figure
  orderNo?: string
  /** The applicant. */
  dealerName?: string
  addTime?: string
  goodsCount?: Figure

  // In the detail only
  /** The buyer. */
  custName?: string
  supperName?: string
  remark?: string
  cancelTime?: string
  auditTime?: string
  refuseReason?: string
}

export interface AfterSaleGoods {
  goodsName?: string
  goodsCount?: Figure
  /** The delivered ones among them, joined by ",". */
  barcode?: string
}

export const isIn = ({ status }: Pick<AfterSaleOrder, 'status'>, state: AfterSaleState) =>
  sameCode(status, afterSaleStates[state])

const labels: [AfterSaleState, string][] = [
  ['open', '待审核'],
  ['passed', '已完成'],
  ['rejected', '审核不通过'],
  ['cancelled', '已取消'],
]

export const afterSaleLabel = (order: AfterSaleOrder) => labels.find(([state]) => isIn(order, state))?.[1] ?? ''

/** Cancelled orders stand under "全部" alone. */
export const afterSaleTabs = [
  { title: '全部', status: '' },
  ...labels.flatMap(([state, title]) => (state === 'cancelled' ? [] : { title, status: `${afterSaleStates[state]}` })),
]

export const mayAudit = (order: AfterSaleOrder) => isIn(order, 'open') && sameCode(order.canAudit, 1)
export const mayCancel = (order: AfterSaleOrder) => isIn(order, 'open') && sameCode(order.canAudit, -1)

export const codesIn = (list: unknown) => splitCodes(list).filter(Boolean)

export function splitByDelivery({ goodsName, goodsCount, barcode }: AfterSaleGoods) {
  const codes = codesIn(barcode)
  return { goodsName, codes, undelivered: exact(goodsCount).minus(codes.length).toNumber() }
}

/** The rows of "售后信息" that the order has something for. */
export function afterSaleFacts(order: AfterSaleOrder) {
  const facts: [label: string, value: string | false | undefined][] = [
    ['售后原因：', order.remark],
    ['申请人：', order.dealerName],
    ['申请时间：', order.addTime],
    ['取消时间：', isIn(order, 'cancelled') && order.cancelTime],
    ['审核时间：', order.auditTime],
    ['审核不通过原因：', isIn(order, 'rejected') && order.refuseReason],
  ]
  return facts.flatMap(([label, value]) => (value ? { label, value } : []))
}
