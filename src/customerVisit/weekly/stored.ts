import { exact } from '@/common/values/numbers'

/** A number may come back written in another way, a text with other blanks. */
function plain(value: unknown) {
  const text = String(value ?? '').replaceAll(/\s/g, '')
  return text && Number.isFinite(Number(text)) ? exact(text).toFixed() : text
}

/** Whether a stored record says the same as a form: the form itself has arrived. */
export const isStoredAs = (stored: object | undefined, form: object) =>
  stored !== undefined &&
  Object.entries(form).every(([name, value]) => plain((stored as Record<string, unknown>)[name]) === plain(value))
