/*
 * Checks two rules without a page: the range of days behind the statistics, and which new entries
 * have not arrived, compared by value.
 */
import { expect, test } from 'vitest'
import { notAmong } from '@/recycle/reports/orders/entries'
import { lastThreeMonths } from '@/recycle/reports/statistics/period'

// Three months before 31 May 2023 would be 31 February, which runs over to 3 March, or to 2 March
// in a leap year.
test.each([
  ['2024-01-10', '2023-10-10'],
  ['2023-05-31', '2023-03-03'],
  ['2024-05-31', '2024-03-02'],
])('on %s the statistics begin on %s', (today, first) => {
  expect(lastThreeMonths(new Date(`${today}T12:00:00`))).toEqual([first, today])
})

const entry = (supplierId: string | number, bbgWeight: string | number, willArrivalTime = '2025-03-18') => ({
  supplierId,
  willArrivalTime,
  bbSupplierGoodsInfoJson: [{ bbgType: '电动车电池', bbgWeight }],
})

// Spelling does not count, but number does: one arrived entry accounts for one of two equal new
// ones.
test.each([
  ['written in the backend’s way', [entry('7', '2.50')], [entry(7, 2.5, '2025-03-18 00:00:00')], 0],
  ['another supplier', [entry('7', '2.5')], [entry('8', '2.5')], 1],
  ['other tonnes', [entry('7', '2.5')], [entry('7', '25')], 1],
  ['another day', [entry('7', '2.5')], [entry('7', '2.5', '2025-03-19')], 1],
  ['one of two equal entries', [entry('7', '2.5'), entry('7', '2.5')], [entry('7', '2.5')], 1],
])('new entries that have not arrived: %s', (_name, added, arrived, left) => {
  expect(notAmong(added, arrived)).toHaveLength(left)
})
