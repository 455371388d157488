/*
 * Checks the small rules behind the reports without a page: the default period, exact sums of
 * tonnes, the text of settled figures and which replies count as an answer. For the last,
 * http.send is replaced by a function with a fixed reply, so that the real calls interpret it; the
 * hook puts the original back.
 */
import { afterEach, expect, test } from 'vitest'
import { http } from '@/platform/http'
import { readDayOrders, readTodaySummary } from '@/recycle/reports/factory/calls'
import { defaultDays } from '@/recycle/reports/orders/filters'
import { settledFigure, waterRate } from '@/recycle/reports/orders/settled'
import { tonnesOfEntries } from '@/recycle/reports/tonnes'

const { send } = http
afterEach(() => void (http.send = send))

// The period covers the current month and the two before it, across the turn of the year: 10
// January 2024 begins on 1 November 2023.
test.each([
  ['2024-03-15', '2024-01-01'],
  ['2024-01-10', '2023-11-01'],
  ['2024-02-29', '2023-12-01'],
  ['2023-04-30', '2023-02-01'],
])('on %s the list of orders begins on %s', (today, first) => {
  expect(defaultDays(today)).toEqual([first, today])
})

test('tonnes are summed exactly over all entries, also one without lines', () => {
  const entry = (...weights: string[]) => ({ bbSupplierGoodsInfoJson: weights.map(bbgWeight => ({ bbgWeight })) })
  // Added as floating-point numbers, 1.1 and 2.2 would give 3.3000000000000003.
  expect(tonnesOfEntries([entry('1.1'), {}, entry('2.2')])).toBe('3.3')
  expect(tonnesOfEntries([entry('5.', '.5', '0.00001')])).toBe('5.50001')
})

test('a settled figure is empty for the number 0, not for the text', () => {
  expect([0, null, undefined, '', false, 'undefined'].map(settledFigure).join('')).toBe('')
  expect(['0', 30.674, -1].map(settledFigure)).toEqual(['0', '30.674', '-1'])
})

test('a water rate has its percent sign, and none is no rate', () => {
  expect([2.5, 0, '0', -1, null, ''].map(waterPercentage => waterRate({ waterPercentage }))).toEqual([
    '2.5%',
    '0%',
    '0%',
    '',
    '',
    '',
  ])
})

test.each([
  [200, 1],
  [300, 1],
  [500, 0],
])('under the status %i a day has %i order', async (status, count) => {
  // The data is the same under each status, so the status alone decides whether the order counts.
  const reply = { status, message: '当日未发布报备吨位', data: { syQcWeight: 1, orderList: [{ bbId: 1 }] } }
  http.send = async () => ({ status: 200, text: JSON.stringify(reply), header: () => null })
  expect((await readTodaySummary(1)).orders).toHaveLength(count)
  expect((await readDayOrders(1, '2025-03-18')) ?? []).toHaveLength(count)
})
