import Big, { type RoundingMode } from 'big.js'

/**
 * Amounts and weights, computed in exact decimals: 8350 × 12.3 kg ÷ 1000 is 102.71, where binary fractions say 102.70.
 * Whatever is no number counts as 0.
 */
export type Amount = string | number | Big | null | undefined

export function exact(value: Amount) {
  try {
    return new Big(typeof value === 'string' ? value.trim() : (value ?? 0))
  } catch {
    return new Big(0)
  }
}

export const sum = (...values: Amount[]) => values.reduce<Big>((total, value) => total.plus(exact(value)), new Big(0))

export const smallerOf = (one: Amount, other: Amount) => (exact(one).lt(exact(other)) ? exact(one) : exact(other))

const cut: RoundingMode = 0
const halfUp: RoundingMode = 1

/** Rounded to so many decimals, without zeros added: 25 stays 25. */
export const rounded = (value: Amount, decimals = 2) => exact(value).round(decimals, halfUp).toString()

/** Cut after so many decimals, without zeros added. */
export const cutTo = (value: Amount, decimals = 2) => exact(value).round(decimals, cut).toString()

/** Cuts a text as it was typed after so many decimals: "0.001" reads "0.00". Any other text stays as it is. */
export const cutTyped = (text: string, decimals: number) =>
  text.replace(new RegExp(`^(-?\\d*\\.\\d{${decimals}}).+$`), '$1')

/** Rounded, and always written with so many decimals: 25 reads 25.00. */
export const fixed = (value: Amount, decimals = 2) => exact(value).toFixed(decimals, halfUp)
