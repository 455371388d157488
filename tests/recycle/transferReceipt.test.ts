import { expect, test } from 'vitest'
import { above80, below80 } from '@/recycle/orders/reward'
import {
  entriesOf,
  linesProblem,
  receivingLines,
  repriced,
  splitCoupons,
  totalsOf,
  type EnteredLine,
} from '@/recycle/transferReceipt/lines'

const other = '电动车电池'

/** A line that is received as expected, but for `own`. */
function line(type: string, expected: number, own: Partial<EnteredLine> = {}): EnteredLine {
  const row = { og_goods_type: type, og_goods_weight: expected, og_price: '8000元/吨', og_goods_count: 5, ...own }
  return { ...row, ...entriesOf(row), ...own }
}

test.each([
  ['0.0123', '8350', '0.0123', '102.71'],
  // Priced as typed, then cut.
  ['1.000009', '9000', '1.00000', '9000.08'],
  ['1.', '8000', '1.', '8000.00'],
  ['', '8000', '', '0.00'],
  ['1,5', '8000', '1,5', '--'],
  ['1', '8千', '1', '--'],
])('%j t at %j are %j t for %j', (goodsWeigth, payCityPrice, weight, goodsPrice) => {
  expect(repriced({ goodsWeigth, payCityPrice, goodsPrice: '1' })).toMatchObject({ goodsWeigth: weight, goodsPrice })
})

test('the subtotal of the order stands until something is typed', () => {
  const row = { og_goods_weight: 2, og_price: '60元/只' }
  expect(entriesOf({ ...row, og_goods_price: 600 })).toMatchObject({ payCityPrice: '60', goodsPrice: '600' })
  expect(entriesOf({ og_goods_weight: null, og_price: null })).toMatchObject({ goodsWeigth: '', payCityPrice: '' })
})

test.each<[string, EnteredLine[], string[]]>([
  [
    'large batteries first, wherever they stand',
    [line(below80, 1, { divide_ratio: 1 }), line(above80, 2, { goodsWeigth: '1.5', occ_weight: 2, divide_ratio: '1' })],
    ['0.5 t 60', '1.5 t 225'],
  ],
  [
    'never more than was expected',
    [line(above80, 1, { goodsWeigth: '3', occ_weight: 2, divide_ratio: 1 }), line(other, 5)],
    ['1 t 150', '0 t 0'],
  ],
  [
    'a ratio stays in force, also that of a line without weight',
    [line(above80, 1, { goodsWeigth: 'x', divide_ratio: 0.8 }), line(below80, 1, { occ_weight: 1, divide_ratio: '0' })],
    ['0 t 0', '1 t 96'],
  ],
  [
    'exact remainders, and no cash without a ratio',
    [line(above80, 0.1, { occ_weight: '0.3' }), line(below80, 1, { occ_weight: null })],
    ['0.1 t 0', '0.2 t 0'],
  ],
  [
    'a negative weight adds no coupons',
    [line(above80, 1, { goodsWeigth: '-1', occ_weight: 1 }), line(below80, 3)],
    ['0 t 0', '1 t 0'],
  ],
])('coupons: %s', (_name, lines, shares) => {
  expect(splitCoupons(lines).map(line => `${line.occWeigth} t ${line.occPrice}`)).toEqual(shares)
})

test('a line with coupons goes out as two, each with the whole subtotal', () => {
  const lines = [line(above80, 1.5, { occ_weight: 1.6 }), line(below80, 0.3), line(other, 1)]
  const sent = receivingLines(splitCoupons(lines))
  expect(sent.map(entry => [entry.goodsType, entry.status, entry.goodsWeigth, entry.goodsPrice])).toEqual([
    [above80, 2, 1.5, '12000.00'],
    [above80, 1, 0, '12000.00'],
    [below80, 2, 0.1, '2400.00'],
    [below80, 1, 0.2, '2400.00'],
    [other, 1, 1, '8000.00'],
  ])
})

test('totals leave out what is no number, and coupons cover car batteries only', () => {
  const lines = [line(above80, 0.1), line(below80, 1, { goodsWeigth: '-1', goodsPrice: '--' }), line(other, 0.2)]
  expect(totalsOf(lines, 2)).toEqual({ totalWeight: '0.30000', totalPrice: '2400', couponsUsed: '0.1' })
  expect(totalsOf(lines, 0.05).couponsUsed).toBe('0.05')
})

test.each<[Partial<EnteredLine>, boolean, string | undefined]>([
  [{ og_goods_count: 0, goodsWeigth: '0.00001' }, true, undefined],
  [{ og_goods_count: 'x' }, false, undefined],
  [{ payCityPrice: '', goodsWeigth: '' }, false, '单价不可为空'],
  [{ payCityPrice: '1.234' }, false, '单价只能是整数或2位小数'],
  [{ og_goods_count: '' }, true, '电池只数不可为空'],
  [{ og_goods_count: '1.5' }, true, '电池只数只能是整数'],
  [{ goodsWeigth: '0.00' }, false, '电池重量不可为空'],
  [{ goodsWeigth: '1,5' }, false, '重量只能是整数或5位小数'],
])('a line with %j, counted: %s', (own, counted, message) => {
  expect(linesProblem([line(other, 1, own)], counted)).toBe(message && other + message)
})

test('of several failing lines the last one speaks', () => {
  expect(linesProblem([line(above80, 0), line(below80, 0), line(other, 1)], false)).toBe(below80 + '电池重量不可为空')
})
