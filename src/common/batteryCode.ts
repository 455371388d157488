/** The battery's code in the address on its label, which carries it as `s`. Empty for any other text. */
export function labelCode(text: string) {
  const code = /(?:^|&)s=([^&]*)/i.exec(text.split('?')[1] ?? '')?.[1] ?? ''
  try {
    return decodeURIComponent(code)
  } catch {
    return ''
  }
}

/** The battery's code in a scanned text: that of a label, or the text itself where a bar code says no more. */
export const batteryCode = (text: string) => (text.includes('s=') ? labelCode(text) : text)
