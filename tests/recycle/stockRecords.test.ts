import { expect, test } from 'vitest'
import { cappedMonths, grandTotal, signOf } from '@/recycle/stockRecords/records'

test('the grand total is exact, and leaves out the rows without kilograms', () => {
  const total = (...rows: [kilos: number | string | null, tonnes?: number | string][]) =>
    grandTotal(rows.map(([totalWeight, totalInvenotryWeight]) => ({ totalWeight, totalInvenotryWeight })))
  expect(total([1500, 1.5], ['2250', '2.25'], ['', 9], [0, 9], [null, 9], [40])).toBe('3.75')
  expect(total(['0', 1.005])).toBe('1.01')
})

test.each([
  [[300, 200, 50, 10], 3],
  [[500, 1, 1], 2],
  [[100, 100, 100], 3],
  [[400, 0, 1, 1, 1], 4],
  [[0, 401], 2],
])('of months with %j records the first %i show', (counts, shown) => {
  const months = counts.map(length => ({ goodsManagerBillList: length ? Array.from({ length }, () => ({})) : null }))
  expect(cappedMonths(months)).toEqual(months.slice(0, shown))
})

test('an addition has a sign only among the records of all types', () => {
  const signs = (allTypes: boolean) => [1, '2', 3, ''].map(invbType => signOf({ invbType }, allTypes))
  expect(signs(true)).toEqual(['+', '-', '+', ''])
  expect(signs(false)).toEqual(['+', '-', '', ''])
})
