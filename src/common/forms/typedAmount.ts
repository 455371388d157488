import { showToast } from '@/app/ui'

/** Cuts a typed amount to two decimals; gives no text when it is no number. */
export function typedAmount(value: unknown) {
  const text = String(value ?? '')
  if (!Number.isFinite(Number(text))) return ''
  const [, cut, rest] = text.match(/^(-?\d+\.\d\d)(\d*)$/) ?? []
  if (rest) showToast('最多保留两位小数')
  return cut ?? text
}
