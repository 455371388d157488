import { exact, fixed, rounded, sum, type Amount } from '@/common/values/numbers'

/** Tonnes: at most five decimals, without zeros added. */
export const fix3 = (value: Amount) => rounded(value, 5)

/** Yuan with two decimals; "--" for none. */
export const fix2 = (value: Amount) => (exact(fixed(value)).eq(0) ? '--' : fixed(value))

/** No sign, no leading zero, no "--". */
export const isPlainNumber = (value: unknown) => /^(0|[1-9]\d*)(\.\d+)?$/.test(String(value ?? ''))

/** The sum of those values that are plain numbers. */
export const plainSum = (values: Amount[]) => sum(...values.filter(isPlainNumber))
