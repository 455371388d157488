import type { PickerOption } from 'vant'
import { serverTime } from '@/common/values/dates'

const pad = (value: number) => String(value).padStart(2, '0')
const wheel = (from: number, to: number, unit: string, below?: (value: number) => PickerOption[]): PickerOption[] =>
  Array.from({ length: to - from + 1 }, (_, at) => ({
    text: pad(from + at) + unit,
    value: from + at,
    children: below?.(from + at),
  }))

const seconds = wheel(0, 59, '秒')
const minutes = wheel(0, 59, '分', () => seconds)
const hours = wheel(0, 23, '时', () => minutes)
const days = [28, 29, 30, 31].map(last => wheel(1, last, '日', () => hours))

/** Year to second; each month has its own days. Six wheels leave the year no room for its unit. */
export const timeWheels = wheel(2020, new Date().getFullYear() + 1, '', year =>
  wheel(1, 12, '月', month => days[new Date(year, month, 0).getDate() - 28]),
)

/** Where the wheels start: at a moment of the server's form, now without one. */
export function wheelsAt(text: string) {
  const at = new Date(serverTime(text) || Date.now())
  return [at.getFullYear(), at.getMonth() + 1, at.getDate(), at.getHours(), at.getMinutes(), at.getSeconds()]
}

/** The server's form of what the wheels show: "2026-05-06 07:08:09". */
export function pickedTime(picked: PickerOption[]) {
  const [year, month, day, ...time] = picked.map(({ value }) => pad(Number(value)))
  return `${year}-${month}-${day} ${time.join(':')}`
}
