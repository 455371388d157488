/**
 * What the dialler gets. Shops on the web hide their customers behind a mobile number with an extension,
 * "18400000000-1234": that is dialled after a pause. With "*" and "#" begin commands to the network, such as one that
 * forwards the user's calls.
 */
function digitsOf(entry: string) {
  const [text] = entry.split(/[*#]/)
  const [, mobile, extension] = /^\D*(1\d{10})(?!\d)(?:[-转](\d{1,6})(?!\d))?/.exec(text) ?? []
  if (mobile) return extension ? `${mobile},${extension}` : mobile
  return text.replace(/[^\d+,;]/g, '')
}

/** Opens the phone's dialler with a number; without one nothing happens. */
export function dial(number: string | number | undefined | null) {
  const digits = digitsOf(String(number ?? ''))
  if (!digits) return
  const link = document.createElement('a')
  link.href = 'tel:' + digits
  link.click()
}
