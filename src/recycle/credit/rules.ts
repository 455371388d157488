import { exact } from '@/common/values/numbers'
import type { CreditLineSummary } from '@/common/session/records'
import { toRepay, type CreditLineRecord } from '../payment/calls'

/** What is taken up besides the amount to repay. */
export const occupied = (line: CreditLineRecord) => exact(line.occupy_quota).minus(toRepay(line))

export const mayGrant = (summary: CreditLineSummary | undefined, userType: string) =>
  !exact(summary?.amount).eq(0) && summary?.type !== '支付到终端' && userType !== 'ZDS'

/** What the grant form's field makes of a typed text, and what it says about that. */
export function typedLimit(text: string): [value: string, warning?: string] {
  if (!/^\d*\.?\d*$/.test(text)) return ['', '只能输入小数或者正整数']
  const cut = text.replace(/(\.\d\d)\d+$/, '$1')
  return cut === text ? [text] : [cut, '最多保留两位小数']
}
