import { expect, test } from 'vitest'
import { obtainedMonths, providerMonths } from '@/recycle/coupons/months'
import { mayGrant, typedLimit } from '@/recycle/credit/rules'

test.each([
  [{ amount: '500', type: '支付到车主' }, 'FWS', true],
  [{ amount: 500, type: '支付到转运点' }, 'FWS', true],
  [{ amount: 500, type: '支付到终端' }, 'FWS', false],
  [{ amount: 500, type: '支付到车主' }, 'ZDS', false],
  [{ amount: '0', type: '支付到车主' }, 'FWS', false],
  [undefined, 'FWS', false],
])('the right to grant with %j as %s: %s', (edMap, userType, may) => {
  expect(mayGrant(edMap, userType)).toBe(may)
})

test.each([
  ['12.', ['12.']],
  ['12.34', ['12.34']],
  ['12.345', ['12.34', '最多保留两位小数']],
  ['.129', ['.12', '最多保留两位小数']],
  ['1.2.', ['', '只能输入小数或者正整数']],
  ['-5', ['', '只能输入小数或者正整数']],
  ['1e3', ['', '只能输入小数或者正整数']],
])('a grant typed as %s', (text, outcome) => {
  expect(typedLimit(text)).toEqual(outcome)
})

test('a month of coupons gathers its later rows, and takes its figures from the first', () => {
  const months = obtainedMonths([
    { addMonth: '2023-05', add_time: '2023-05-07 10:00:00', goodsWeight: 2.718281, canuseWeight: '0.50' },
    { addMonth: '2023-04', add_time: '2023-04-30 10:00:00', goodsWeight: '', canuseWeight: null },
    { addMonth: '2023-05', add_time: '2023-05-02 10:00:00', goodsWeight: 9 },
  ])
  expect(months.map(({ month, summary, entries }) => [month, summary, entries.map(entry => entry.day)])).toEqual([
    ['2023-05', '共获券2.71828吨，可用吨位0.5吨', ['07', '02']],
    ['2023-04', '共获券0吨，可用吨位0吨', ['30']],
  ])
})

test("a provider's month comes from the row's time, its figures as they were sent", () => {
  expect(
    providerMonths([{ add_time: '2023-05-07 10:00:00', goodsWeight: '2.50', goodsPrice: '300.00' }]),
  ).toMatchObject([{ month: '2023-05', summary: '已使用2.50吨，共兑现￥300.00' }])
})
