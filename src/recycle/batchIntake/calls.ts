import type { Change } from '@/common/records/action'
import { orderIn } from '@/common/records/lostOrder'
import { sameCode } from '@/common/values/codes'
import { callOrders } from '../orders/calls'
import type { Figure } from '../orders/records'
import type { RecyclerChoice } from '../units/units'
import { sentLine, type IntakeLine } from './lines'

/** Tonnes and yuan. */
export interface IntakeResult {
  totalWeigth?: Figure
  totalPrice?: Figure
  addTime?: string
}

/** Takes a channel's batteries into the own stock at once; no order is left to confirm. */
export const takeBatchIn = ({ dgType, dgId }: RecyclerChoice, lines: IntakeLine[]): Change<IntakeResult> => ({
  ...orderIn('stock'),
  send: () =>
    callOrders('recycleAddOutOrderBatch', {
      saleRecordType: sameCode(dgType, 1) ? '1' : '2',
      saleRecordId: dgId,
      goodsInfo: JSON.stringify(lines.map(sentLine)),
    }),
})
