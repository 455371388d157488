import { expect, test } from 'vitest'
import { defaultDays } from '@/recycle/reports/list/filters'
import { settledFigure } from '@/recycle/reports/records'
import { tonnesOfEntries } from '@/recycle/reports/tonnes'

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
  expect(tonnesOfEntries([entry('1.1'), {}, entry('2.2')])).toBe('3.3')
  expect(tonnesOfEntries([entry('5.', '.5', '0.00001')])).toBe('5.50001')
})

test('a settled figure is empty for the number 0, not for the text', () => {
  expect([0, null, undefined, '', false, 'undefined'].map(settledFigure).join('')).toBe('')
  expect(['0', 30.674, -1].map(settledFigure)).toEqual(['0', '30.674', '-1'])
})
