import { afterEach, expect, test, vi } from 'vitest'
import { dateText, daysAgo, monthOf, monthRange, serverTime, weekRange } from '@/common/values/dates'

afterEach(() => void vi.useRealTimers())

test.each([[undefined], [null], [''], [0], ['0'], ['-'], ['null'], ['0000-00-00 00:00:00'], [NaN]])(
  '%j is no date, and never today',
  nothing => {
    expect([dateText(nothing), monthOf(nothing, 1)]).toEqual(['', ''])
    expect([monthRange(nothing), weekRange(nothing)]).toEqual([undefined, undefined])
    expect(serverTime(nothing)).toBeNaN()
  },
)

test.each([
  ['2024-05-06 07:08:09', new Date(2024, 4, 6, 7, 8, 9)],
  ['2024-05-06 07:08:09.0', new Date(2024, 4, 6, 7, 8, 9)],
  ['2024/5/6 7:08', new Date(2024, 4, 6, 7, 8)],
  ['2024-05-06', new Date(2024, 4, 6)],
  ['2024-05', new Date(2024, 4, 1)],
])('"%s" is read in the phone’s own time', (text, date) => {
  expect(serverTime(text)).toBe(date.getTime())
})

test('days, weeks and months cross the ends of months and years', () => {
  vi.setSystemTime(new Date(2024, 2, 1, 0, 30))
  expect([daysAgo(0), daysAgo(1)]).toEqual(['2024-03-01', '2024-02-29'])
  expect([monthOf('2024-03-31', -1), monthOf('2024-12', 1)]).toEqual(['2024-02', '2025-01'])
  expect(monthRange('2024-02')).toEqual(['2024-02-01', '2024-02-29'])
  for (const day of ['2024-12-30', '2025-01-05 23:59:59']) expect(weekRange(day)).toEqual(['2024-12-30', '2025-01-05'])
})
