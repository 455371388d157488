import { expect, test } from 'vitest'
import { cutTonnes, emptyGoods, lacksGoods } from '@/recycle/reports/form/goods'

test.each([
  ['12.3456789', 5, '12.34567'],
  ['12.3456789', 3, '12.345'],
  ['1.2.3', 5, '1.2'],
  [' 0.5 ', 5, '0.5'],
  ['5.', 5, '5.'],
  ['120', 5, '120'],
  ['', 5, ''],
])('"%s" typed with %i decimals stands as "%s"', (typed, decimals, shown) => {
  expect(cutTonnes(typed, decimals)).toBe(shown)
})

test.each([
  ['0', false],
  ['.5', false],
  ['5.', false],
  ['', true],
  ['.', true],
  ['abc', true],
  ['-1', true],
  ['1e3', true],
])('a weight of "%s" is missing: %s', (bbgWeight, missing) => {
  expect(lacksGoods([{ ...emptyGoods(), bbgType: '电动车电池', bbgWeight }])).toBe(missing)
})
