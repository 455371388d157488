import { showToast } from '@/app/ui'
import { typedAmount } from '@/common/forms/typedAmount'
import { cutTo, exact, type Amount } from '@/common/values/numbers'

/** ".5" is "0.5". */
export const withLeadingZero = (text: string) => text.trim().replace(/^(-?)\.(?=\d)/, '$10.')

/** Released tonnes, at every key: digits, the first point, five decimals. */
export function filterTonnes(text: string) {
  const [whole, ...decimals] = text.replace(/[^\d.]/g, '').split('.')
  return decimals.length ? `${whole}.${decimals.join('').slice(0, 5)}` : whole
}

/** Without zeros at either end, and "0" for what is no number. */
const plainForm = (text: string, decimals: number) =>
  Number.isFinite(Number(text)) ? exact(cutTo(text, decimals)).toFixed() : '0'

/** Tells when it cuts decimals off. */
export const plainPrice = (text: string) => plainForm(typedAmount(withLeadingZero(text)), 2)

/** Tells when it cuts decimals off. */
export function plainTonnes(text: string) {
  if (/^-?\d*\.\d{6,}$/.test(text.trim())) showToast('最多保留五位小数')
  return plainForm(text, 5)
}

/** Whether tidying has changed more than the spelling. */
export const isAltered = (typed: unknown, tidied: unknown) => typed !== tidied && Number(typed) !== Number(tidied)

/** Nobody has seen a figure that was corrected by the very tap that sends it. No question without one. */
export const askAboutCorrected = (figures: [label: string, figure: unknown][]) =>
  figures.length ? `${figures.map(([label, figure]) => `${label}已调整为${figure}`).join('，')}，确认提交吗` : undefined

/** "汽车电池 9250 → 9300元/吨", a line for each figure that is another one now. */
export const changesText = (figures: [label: string, old: Amount, now: Amount][], unit: string) =>
  figures
    .filter(([, old, now]) => !exact(old).eq(exact(now)))
    .map(([label, old, now]) => `${label} ${old} → ${now}${unit}`)
    .join('\n')
