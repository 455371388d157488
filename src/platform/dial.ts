/** Opens the phone's dialler with a number; without one nothing happens. */
export function dial(number: string | number | undefined | null) {
  const digits = String(number ?? '').replace(/[^\d+*#,;]/g, '')
  if (!digits) return
  const link = document.createElement('a')
  link.href = 'tel:' + encodeURIComponent(digits)
  link.click()
}
