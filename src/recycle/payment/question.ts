import { yuan } from '@/common/values/figures'
import { exact, type Amount } from '@/common/values/numbers'
import { bothUnits } from '../orders/lines'

interface Payment {
  total: Amount
  /** What a factory pays of it. */
  byFactory?: Amount
  /** What of it repays the seller's credit. */
  repaid?: Amount
}

/** Who pays which part of an order, a line for each; nothing where the buyer pays all of it. */
export function partsText({ total, byFactory, repaid }: Payment) {
  const parts = [
    ['工厂代付', exact(byFactory)],
    ['本次额度回款', exact(repaid)],
  ] as const
  const lines = parts.flatMap(([name, part]) => (part.eq(0) ? [] : `${name}${yuan(part)}`))
  if (!lines.length) return ''
  const rest = parts.reduce((left, [, part]) => left.minus(part), exact(total))
  return [...lines, rest.lt(0) ? `超出订单金额${yuan(rest.abs())}` : `自己支付${yuan(rest)}`, ''].join('\n')
}

/**
 * The last question before an order is received: how heavy it is, what it costs and who pays that.
 *
 * @param weight tonnes
 */
export const paymentQuestion = (weight: Amount, payment: Payment) =>
  `旧电共${bothUnits(weight)}\n合计${yuan(payment.total)}\n${partsText(payment)}确认提交？`
