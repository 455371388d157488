/** What the intake weight, prices and settlements accept: a whole number from 1, with at most two decimals behind it. */
export const isTypedAmount = (text: unknown) => /^[1-9]\d*(\.\d{1,2})?$/.test(String(text ?? ''))

/** A whole number from 1. */
export const isCount = (text: unknown) => /^[1-9]\d*$/.test(String(text ?? ''))

/** Digits, optionally with a point and digits: only these count in totals. */
export const isDecimal = (text: unknown) => /^\d+(\.\d+)?$/.test(String(text ?? ''))

/** No sign, no leading zero, no "--". */
export const isPlainNumber = (value: unknown) => /^(0|[1-9]\d*)(\.\d+)?$/.test(String(value ?? ''))

/** No sign, and at most so many decimals. */
export const hasDecimals = (text: string, most: number) => new RegExp(`^\\d+(\\.\\d{0,${most}})?$`).test(text)

/** Also what is only half typed, as "1." is; an empty field counts as 0. */
export const isNumber = (text: string) => /^(-?(\d+\.?\d*|\.\d+))?$/.test(text.trim())

export const isEmpty = (value: unknown) => value == null || value === ''
