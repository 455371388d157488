import { expect, test, vi } from 'vitest'
import { pickedTime, timeWheels } from '@/components/pickers/timeWheels'

test('months have their own days, and the years never end', () => {
  vi.useFakeTimers({ now: new Date(2031, 11, 31) })
  const years = timeWheels()
  const lastDay = (year: number, month: number) =>
    years.find(({ value }) => value === year)!.children![month - 1].children!.length
  expect([lastDay(2024, 2), lastDay(2026, 2), lastDay(2026, 4), lastDay(2032, 1)]).toEqual([29, 28, 30, 31])
})

test.each([
  ['2026-05-06 07:08:00', [2026, 5, 6, 7, 8]],
  ['2026-05-06 07:08:09', [2026, 5, 6, 7, 8, 9]],
])('the server’s form of a picked time: %s', (text, picked) => {
  expect(pickedTime(picked.map(value => ({ value })))).toBe(text)
})
