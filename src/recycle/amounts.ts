/** What the intake weight, prices and settlements accept: a whole number from 1, with at most two decimals behind it. */
export const isTypedAmount = (text: unknown) => /^[1-9]\d*(\.\d{1,2})?$/.test(String(text ?? ''))

/** A whole number from 1. */
export const isCount = (text: unknown) => /^[1-9]\d*$/.test(String(text ?? ''))

/** Digits, optionally with a point and digits: only these count in totals. */
export const isDecimal = (text: unknown) => /^\d+(\.\d+)?$/.test(String(text ?? ''))

export const isEmpty = (value: unknown) => value == null || value === ''
