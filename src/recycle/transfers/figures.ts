import { quantity } from '@/common/values/figures'
import { exact, fixed, rounded, sum, type Amount } from '@/common/values/numbers'
import { isEmpty, isPlainNumber } from '../amounts'

/** Tonnes: at most five decimals, without zeros added. */
export const tonnesText = (value: Amount) => rounded(value, 5)

/** A weight in one piece with its unit; "--" for one that is not known. */
export const weightText = (value: Amount, unit = '吨') => quantity(isEmpty(value) ? '' : tonnesText(value), unit)

/** Yuan with two decimals; "--" for none. */
export const amountText = (value: Amount) => (exact(fixed(value)).eq(0) ? '--' : fixed(value))

/** The sum of those values that are plain numbers. */
export const plainSum = (values: Amount[]) => sum(...values.filter(isPlainNumber))
