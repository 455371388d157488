import type { Winner } from './calls'

/** A winner's name, of which the first and the last sign stay. */
export function maskedName(name: string | null | undefined) {
  const signs = [...(name ?? '')]
  if (signs.length < 2) return signs.join('')
  return `${signs[0]}*${signs.length > 2 ? signs.at(-1) : ''}`
}

/** For phone numbers, of which the first two and the last four digits stay. */
export function maskedNumber(name: string | null | undefined) {
  const signs = [...(name ?? '')]
  return `${signs.slice(0, 2).join('')}*****${signs.slice(7).join('')}`
}

export const winnerText = ({ contactName, prizeText }: Winner) => `用户${maskedName(contactName)}抽中${prizeText ?? ''}`
