/**
 * What the dialler gets. Shops on the web hide their customers behind a mobile number with an extension,
 * "18400000000-1234": that is dialled after a pause.
 */
function digitsOf(text: string) {
  const [, mobile, extension] = /^\D*(1\d{10})(?!\d)(?:[-转](\d{1,6})(?!\d))?/.exec(text) ?? []
  if (mobile) return extension ? `${mobile},${extension}` : mobile
  return text.replace(/[^\d+*#,;]/g, '')
}

/** Opens the phone's dialler with a number; without one nothing happens. */
export function dial(number: string | number | undefined | null) {
  const digits = digitsOf(String(number ?? ''))
  if (!digits) return
  const link = document.createElement('a')
  link.href = 'tel:' + digits.replaceAll('#', '%23')
  link.click()
}
