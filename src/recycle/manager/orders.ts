import type { PagePath } from '@/app/registry'
import type { QueryValues } from '@/app/stack'
import { isSet, sameCode } from '@/common/values/codes'
import { isEmpty } from '../amounts'
import type { OutOrderRow } from '../orders/records'
import { isIn, stateText } from '../orders/states'
import { transferStateText, transferStatus } from '../transfers/states'

/** Out-orders and transfers share one list. On a transfer, `outId` and `outStatus` are the transfer's own. */
export interface ManagerOrderRow extends OutOrderRow {
  orderType?: 'OUT' | 'TRANS'
}

const isTransfer = (row: ManagerOrderRow) => row.orderType === 'TRANS'

/** The two kinds count their ids apart. */
export const idOf = (row: ManagerOrderRow) => row.outId && `${row.orderType} ${row.outId}`

export const kindOf = (row: ManagerOrderRow) => (isTransfer(row) ? '【转运单】' : '【收旧订单】')

export const stateOf = (row: ManagerOrderRow) =>
  (isTransfer(row) ? transferStateText : stateText)(row.outStatus, 'manager')

export const isEnded = (row: ManagerOrderRow) =>
  isTransfer(row) ? sameCode(row.outStatus, transferStatus.void) : isIn(row, 'void', 'refused')

export function weightOf(row: ManagerOrderRow) {
  const isDone = sameCode(row.outStatus, transferStatus.done) || (!isTransfer(row) && isIn(row, 'complete'))
  const tonnes = isDone ? row.outTotalActualWeight : row.outTotalWeight
  return `${isDone ? '实际重量：' : '预计重量：'}${isEmpty(tonnes) ? '--' : tonnes}吨`
}

const isUnfinished = (row: ManagerOrderRow) => !isTransfer(row) && isIn(row, 'open', 'received')

export const canVoid = (row: ManagerOrderRow) => isUnfinished(row) && !isSet(row.receivingOrderStatus)

export const canAssign = (row: ManagerOrderRow) => isUnfinished(row) && row.outRecycleType === 'HSWD'

/** Where a row opens, in the manager's view. */
export function detailPage(row: ManagerOrderRow): [page: PagePath, query: QueryValues] {
  const { outId, outRecycleType: seller, outRecycleNetworkType: buyer } = row
  if (isTransfer(row)) return ['/recycle/pages/transAcc/transAccDet', { toId: outId, ywjl: 1 }]
  if (seller === 'JZZYD') return ['/recycle/pages/JZZYDSale/orderDet', { outId, ywjl: 1 }]
  const query = { orderType: 'rk', outId, ywjl: 1 }
  return seller === 'SCZX' && buyer === 'JZZYD'
    ? ['/recycle/pages/JZZYDSale/orderDet', query]
    : ['/recycle/pages/batterySale/saleOrderDetail', query]
}
