import { isSet } from '@/common/values/codes'
import type { Figure, OutOrderRow } from '../orders/records'
import { awaitsCarOwner, awaitsPurchase, isIn, isPurchaseDelivered, type OrderSide } from '../orders/states'

/** Whom the user deals with. */
export const partyOf = (row: OutOrderRow, side: OrderSide) =>
  side === 'buyer' ? row.outRecycleName : row.outRecycleNetworkName

export type RowOperation = 'refuse' | 'receive' | 'void' | 'tradeIn' | 'pay' | 'confirm'

/** Each side's buttons in their order, and when they stand. */
const buttons: Record<OrderSide, [RowOperation, (row: OutOrderRow) => boolean][]> = {
  buyer: [
    ['refuse', row => isIn(row, 'open')],
    ['receive', row => isIn(row, 'open')],
    [
      'void',
      row =>
        (isIn(row, 'received') && !isSet(row.receivingOrderStatus)) || awaitsCarOwner(row, row.receivingOrderStatus),
    ],
    ['tradeIn', awaitsPurchase],
    ['pay', row => awaitsCarOwner(row, row.receivingOrderStatus)],
  ],
  seller: [
    ['void', row => (isIn(row, 'open') && !isPurchaseDelivered(row)) || isIn(row, 'refused')],
    ['tradeIn', row => isIn(row, 'open', 'complete') && awaitsPurchase(row)],
    ['confirm', row => isIn(row, 'received')],
  ],
}

export const rowOperations = (row: OutOrderRow, side: OrderSide) =>
  buttons[side].filter(([, applies]) => applies(row)).map(([operation]) => operation)

/** A month's amount; the backend writes "null" for a month without one. */
export const monthAmount = (amount: Figure | undefined) => (!amount || amount === 'null' ? 0 : amount)

/** The day of "YYYY-MM-DD hh:mm:ss". */
export const dayOf = (time?: string | null) => (time && time.length >= 10 ? time.slice(8, 10) : '')
