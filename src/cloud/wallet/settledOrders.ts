import { withQuery, type PageAddress } from '@/app/registry'
import { sameCode } from '@/common/values/codes'
import { exact, type Amount } from '@/common/values/numbers'
import type { MonthBillOrderRow, SettlementOrderRow } from './records'

/** An order as the wallet's lists show it. */
export interface SettledOrder {
  number: string
  money: Amount
  /** As the list writes it. */
  amount: string
  time: string
  isReturn: boolean
  /** It bears the stamp of a settled one. */
  isSettled?: boolean
  detail: PageAddress
}

const isDelivery = (type: unknown) => sameCode(type, 1)
const isReturn = (type: unknown) => sameCode(type, 2)
const isCredit = (type: unknown, amount: Amount) => isDelivery(type) && exact(amount).gt(0)

const detailOf = (type: unknown, jobId: unknown) =>
  withQuery(isDelivery(type) ? '/cloud/pages/wallet/orderDetail' : '/cloud/pages/wallet/orderRefund', { dId: jobId })

/** Among a month's orders. */
export const orderOfMonth = (row: SettlementOrderRow): SettledOrder => ({
  number: (row.storeChannel === 'KA' ? row.orderOutId : row.orderNo) ?? '',
  money: row.soActualSettlementPrice,
  amount: (isCredit(row.dType, row.soActualSettlementPrice) ? '+' : '') + (row.soActualSettlementPrice ?? ''),
  time: row.orderStartTime ?? '',
  isReturn: isReturn(row.dType),
  isSettled: sameCode(row.soStatus, 3),
  detail: detailOf(row.dType, row.dId),
})

/** Among those that a search found: by the selling platform's number, under which they were searched. */
export const orderFound = (row: SettlementOrderRow): SettledOrder => ({
  number: row.orderOutId ?? '',
  money: row.soActualSettlementPrice,
  amount: (isDelivery(row.dType) ? '+' : '') + (row.soActualSettlementPrice ?? ''),
  time: row.orderStartTime ?? '',
  isReturn: isReturn(row.dType),
  detail: detailOf(row.dType, row.dId),
})

/** On a month's bill, with its month and day. */
export const orderOnBill = (row: MonthBillOrderRow): SettledOrder => ({
  number: (row.storeChannel === 'KA' ? row.ddOutOrderId : row.ddOrderNo) ?? '',
  money: row.ddMoney,
  amount: `${isCredit(row.ddOrderType, row.ddMoney) ? '+' : ''} ${row.ddMoney ?? ''}`,
  time: row.orderStartTime?.slice(5, 10) ?? '',
  isReturn: isReturn(row.ddOrderType),
  detail: detailOf(row.ddOrderType, row.distributeId),
})
