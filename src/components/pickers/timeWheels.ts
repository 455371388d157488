import type { PickerOption } from 'vant'

const pad = (value: number) => String(value).padStart(2, '0')
function wheel(from: number, to: number, unit: string, below?: (value: number) => PickerOption[] | undefined) {
  const values = Array.from({ length: to - from + 1 }, (_, at) => from + at)
  return values.map((value): PickerOption => ({ text: pad(value) + unit, value, children: below?.(value) }))
}

/** Year to minute, or to second, up to the end of next year; each month has its own days. */
export function timeWheels(withSeconds = false) {
  const seconds = withSeconds ? wheel(0, 59, '秒') : undefined
  const minutes = wheel(0, 59, '分', () => seconds)
  const hours = wheel(0, 23, '时', () => minutes)
  const days = [28, 29, 30, 31].map(last => wheel(1, last, '日', () => hours))
  // Six wheels leave the year no room for its unit.
  return wheel(2020, new Date().getFullYear() + 1, withSeconds ? '' : '年', year =>
    wheel(1, 12, '月', month => days[new Date(year, month, 0).getDate() - 28]),
  )
}

/** The server's form of what the wheels show: "2026-05-06 07:08:09". */
export function pickedTime(picked: PickerOption[]) {
  const [year, month, day, hour, minute, second = '00'] = picked.map(({ value }) => pad(Number(value)))
  return `${year}-${month}-${day} ${hour}:${minute}:${second}`
}
