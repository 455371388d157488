import { showToast } from '@/app/ui'

export const validateTel = (text: unknown) => /^1[3456789]\d{9}$/.test(String(text ?? ''))

const turn = (Math.PI * 3000) / 180

/** From the map service's coordinates to those of stored shops. */
export function txMapToBdMap(longitude: number | string, latitude: number | string) {
  const x = Number(longitude)
  const y = Number(latitude)
  const distance = Math.hypot(x, y) + 0.00002 * Math.sin(y * turn)
  const angle = Math.atan2(y, x) + 0.000003 * Math.cos(x * turn)
  return { longitude: distance * Math.cos(angle) + 0.0065, latitude: distance * Math.sin(angle) + 0.006 }
}

/** And back. The latitude comes first here. */
export function bdMapToTxMap(latitude: number | string, longitude: number | string) {
  const x = Number(longitude) - 0.0065
  const y = Number(latitude) - 0.006
  const distance = Math.hypot(x, y) - 0.00002 * Math.sin(y * turn)
  const angle = Math.atan2(y, x) - 0.000003 * Math.cos(x * turn)
  return { longitude: distance * Math.cos(angle), latitude: distance * Math.sin(angle) }
}

/** Cuts a typed amount to two decimals; gives no text when it is no number. */
export function setValue(value: unknown) {
  const text = String(value ?? '')
  if (!Number.isFinite(Number(text))) return ''
  const [, cut, rest] = text.match(/^(-?\d+\.\d\d)(\d*)$/) ?? []
  if (rest) showToast('最多保留两位小数')
  return cut ?? text
}

const two = (value: number) => String(value).padStart(2, '0')

/** Phones differ on "2024-05-06 10:20:30"; with slashes all of them read it. */
const readDate = (time: number | string) =>
  new Date(typeof time === 'string' && !time.includes('T') ? time.replaceAll('-', '/') : time)

type DateFormat = 'YYYY-MM-DD' | 'YYYY-MM-DD hh:mm:ss'

/**
 * Writes the present moment, or `time`; no text for what is no date. "" and 0 mean now as well, so a record's date,
 * which may be missing, goes through `dates.ts`.
 */
export function dateFormat(format?: DateFormat): string
export function dateFormat(format: DateFormat, time: number | string): string
export function dateFormat(format: DateFormat = 'YYYY-MM-DD', time?: number | string) {
  const date = time ? readDate(time) : new Date()
  if (Number.isNaN(date.getTime())) return ''
  const day = `${String(date.getFullYear()).padStart(4, '0')}-${two(date.getMonth() + 1)}-${two(date.getDate())}`
  if (format === 'YYYY-MM-DD') return day
  return `${day} ${[date.getHours(), date.getMinutes(), date.getSeconds()].map(two).join(':')}`
}
