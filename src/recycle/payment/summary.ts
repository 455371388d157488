import { isSet } from '@/common/values/codes'
import { exact, rounded, type Amount } from '@/common/values/numbers'
import type { Figure, OutOrderDetail } from '../orders/records'
import { toCarOwner } from './calls'

export interface PaymentSummary {
  total: string
  rows: [label: string, value: Figure | undefined][]
  /** The factory's vouchers, which stand before the last row. */
  vouchers?: string
}

interface SummaryOptions {
  /** What the order comes to; nothing while that is not known. */
  total: Amount
  /** The amount against which a factory's part is held, where it is another. */
  settled?: Amount
  /** A repayment of the seller's credit is shown in place of a factory's part. */
  showsRepaid: boolean
  /** A factory's part stands as it was stored. */
  isRecord?: boolean
}

/** How an order's amount was paid; nothing while no credit line had a part in it. */
export function paymentSummary(
  { order, receivingOrder: paid }: Pick<OutOrderDetail, 'order' | 'receivingOrder'>,
  { total, settled = total, showsRepaid, isRecord }: SummaryOptions,
): PaymentSummary | undefined {
  const rest = (whole: Amount, part?: Amount) => (whole == null ? '--' : rounded(exact(whole).minus(exact(part))))
  if (paid.receipt_order_type === toCarOwner && order.outRecycleType === 'CZ')
    return {
      total: rest(total),
      rows: [
        ['额度支付（支付给车主）：', rounded(paid.amount)],
        ['代付工厂：', paid.gcName],
      ],
    }
  if (showsRepaid && !exact(order.hkAmount).eq(0))
    return {
      total: rest(total),
      rows: [
        ['本次额度回款：', rounded(order.hkAmount)],
        ['线下结算：', rest(total, order.hkAmount)],
      ],
    }
  if (exact(paid.amount).eq(0)) return undefined
  const unit = isRecord ? '(元)' : ''
  return {
    total: isRecord ? exact(settled).toString() : rest(settled),
    rows: [
      [`工厂代付金额${unit}：`, isRecord ? paid.amount : rounded(paid.amount)],
      ['代付工厂：', paid.gcName],
      [`自己支付金额${unit}：`, rest(settled, paid.amount)],
    ],
    vouchers: isSet(paid.img_id) ? paid.img_id : undefined,
  }
}
