import type { Winner } from './calls'

/** A winner's name, of which the first and the last sign stay. */
export function tostr(name: string | null | undefined) {
  const signs = [...(name ?? '')]
  if (signs.length < 2) return signs.join('')
  return `${signs[0]}*${signs.length > 2 ? signs.at(-1) : ''}`
}

/** Made for phone numbers: the first two and the last four digits stay. */
export function handleTel(name: string | null | undefined) {
  const signs = [...(name ?? '')]
  return `${signs.slice(0, 2).join('')}*****${signs.slice(7).join('')}`
}

export const winnerText = ({ contactName, prizeText }: Winner) => `用户${tostr(contactName)}抽中${prizeText ?? ''}`
