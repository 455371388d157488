import { sameCode } from '../values/codes'
import { settings } from '@/app/settings'

const escapedCodeIn = (query = '') => /(?:^|&)s=([^&]*)/i.exec(query)?.[1] ?? ''

/** The battery's code in the address on its label, which carries it as `s`. Empty for any other text. */
export function labelCode(text: string) {
  const code = escapedCodeIn(text.split('?')[1])
  try {
    return decodeURIComponent(code)
  } catch {
    return ''
  }
}

/** The battery's code in a scanned text: that of a label, or the text itself where a bar code says no more. */
export const batteryCode = (text: string) => (text.includes('s=') ? labelCode(text) : text)

/** The code by which the sales backend knows a scanned battery; empty when the text gives none. */
export function batteryCodeFromScan(text: string, wholeTextFallback = true) {
  const domain = settings.warrantyDomain.toLowerCase()
  const isLabel = Boolean(domain) && text.toLowerCase().includes(domain)
  const [start, end] = [text.indexOf('=') + 1, text.indexOf('&')]
  if (!start && !isLabel) return wholeTextFallback ? text.toUpperCase() : ''
  if (end >= 0) return text.substring(start, end).toUpperCase()
  return isLabel ? text.slice(start) : text.slice(start).toUpperCase()
}

/**
 * `labelCode` as the sales pages search and stock by it: each escape stands for one character. Nothing for a text
 * without a query, whose scan is dropped; empty for a query without a code.
 */
export function batteryCodeFromQuery(text: string): string | undefined {
  const query: string | undefined = text.slice(1).split('?')[1]
  if (query === undefined) return undefined
  return escapedCodeIn(query).replace(/%u([\da-fA-F]{4})|%([\da-fA-F]{2})/g, (_escape, unit?: string, byte = '') =>
    String.fromCharCode(parseInt(unit ?? byte, 16)),
  )
}

const inCapitals = (code: unknown) =>
  String(code ?? '')
    .trim()
    .toUpperCase()

/** Whether two codes name the same battery: most scans come in capitals, the backends' codes as they were entered. */
export const sameBarcode = (one: unknown, other: unknown) => sameCode(inCapitals(one), inCapitals(other))

export const hasBarcode = (codes: string[], code: unknown) => codes.some(other => sameBarcode(other, code))
