import { exact, fixed, rounded, type Amount } from '@/common/values/numbers'

/** Whether there is a value; 0 is one. */
export const isKnown = (value: unknown) => value != null && value !== ''

/** An amount of money as it is shown everywhere: "￥12.50", "-￥3.00", or "--" where it is not known. */
export const yuan = (amount: Amount) => (isKnown(amount) ? `￥${fixed(amount)}`.replace('￥-', '-￥') : '--')

/** A weight or count with its unit, or "--" where it is not known. */
export const quantity = (value: Amount, unit: string) => (isKnown(value) ? `${value}${unit}` : '--')

/** A figure as it was sent; 0 for a missing one. */
export const figure = (value: string | number | null | undefined) => (value == null || value === '' ? 0 : value)

/** Two figures that belong together, such as a count and its target. */
export const pair = (one: Parameters<typeof figure>[0], other: Parameters<typeof figure>[0]) =>
  `${figure(one)}/${figure(other)}`

/** The share of `count` in `total` in percent, cut after two decimals; 0 without a total. */
export function rate(count: Amount, total: Amount) {
  const whole = exact(total)
  return whole.eq(0) ? 0 : exact(count).times(10000).div(whole).round(0, 0).div(100).toNumber()
}

/** What a shop signed for a year, by the month. */
export const monthlyVolume = (yearly: Amount) => Number(rounded(exact(yearly).div(12), 0))

/** The number in a field; nothing where it holds none from 0 up. */
export const typedFigure = (text: string) => (/^\d+(\.\d+)?$/.test(text.trim()) ? Number(text) : undefined)

/** Whether a text is a figure, or two, perhaps with a short unit: "￥12.50", "3/5", "4.2吨". */
export const isFigure = (text: string) => /^[￥+-]*\d[\d.,/%￥]*[^\d\s]{0,3}$/.test(text.trim())

/** A figure that says nothing, and steps back among others: "0", "0/0", "￥0.00". */
export const isZero = (text: string | number) => isFigure(String(text)) && !/[1-9]/.test(String(text))
