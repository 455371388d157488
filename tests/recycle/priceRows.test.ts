import { expect, test } from 'vitest'
import { listOf, priceChanges, problemOfRows, rowsPerType } from '@/recycle/prices/editRows'

const malformed = '单价格式不正确'

test.each([
  ['12.50', undefined, undefined],
  ['0.5', malformed, undefined],
  ['0', malformed, malformed],
  ['-3', malformed, malformed],
  ['12.505', malformed, malformed],
  ['12,5', malformed, malformed],
  ['请设置', '请在要设置的电池类型后输入价格', '请输入价格'],
])('the price %s, per type and unified', (price, perType, unified) => {
  const rows = [{ typeName: '甲', priceType: 'ZL', price }]
  expect([problemOfRows(rows, false), problemOfRows(rows, true)]).toEqual([perType, unified])
})

test('a question names what a save sets, changes and drops', () => {
  const row = (typeName: string, price: string, priceType = 'ZL') => ({ typeName, price, priceType })
  const before = [row('甲', '8600'), row('乙', '2.10', 'AH'), row('丙', '9')]
  const after = [row('甲', '8600.0'), row('乙', '2.1', 'JB'), row('丁', '18', 'ZS'), row('戊', '请设置')]
  expect(priceChanges(before, after)).toEqual([
    '乙：\n2.1元/安时 → 2.1元/片',
    '丁：\n未设置 → 18元/只',
    '丙：\n9元/吨 → 未设置',
  ])
})

test('the rows follow the battery types: a price of 0 is none, and a type that is gone drops out', () => {
  const list = listOf('2', [
    { gpRuleName: '甲', gpPrice: 8600, gpSaleRuleCode: 'ZL', gpUserType: '1' },
    { gpRuleName: '乙', gpPrice: '0', gpSaleRuleCode: 'AH', gpUserType: 2 },
    { gpRuleName: '丙', gpPrice: 4.5, gpSaleRuleCode: 'JB', gpUserType: 0 },
    { gpRuleName: '丁', gpPrice: 7, gpSaleRuleCode: 'ZL', gpUserType: 2 },
  ])
  const types = ['丙', '乙', '甲'].map((typeName, typeId) => ({ typeId, typeName }))
  expect(rowsPerType(list, types)).toEqual([
    { typeId: 0, typeName: '丙', price: '4.5', priceType: 'JB' },
    { typeId: 1, typeName: '乙', price: '请设置', priceType: 'AH' },
    { typeId: 2, typeName: '甲', price: '请设置', priceType: '' },
  ])
})
