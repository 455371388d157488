import { expect, test } from 'vitest'
import {
  emptyLine,
  goodsInfoOf,
  linesProblem,
  questionOf,
  subtotalText,
  totalsOf,
  withType,
  workedOut,
  type LineEntry,
} from '@/recycle/orderForm/lines'

const price = (gpRuleName: string, gpPrice: number | string) => ({ gpRuleName, gpSaleRuleCode: gpRuleName, gpPrice })
// Each type is named after its mode.
const prices = [price('ZL', 1000), price('AH', 2.1), price('JB', 4.5), price('ZS', 18), price('blank', '')]
const line = (type: string, entry: LineEntry = {}) =>
  workedOut({ ...withType(emptyLine(1), type, prices), ...entry }, prices)

test.each([
  ['ZL', { goodsWeigth: '12.345' }, { goodsPayPrice: '12.35', goodsWeigth: '12.34', payCityPrice: '1000元/吨' }],
  ['AH', { payTypeCount: '180' }, { goodsPayPrice: '378.00' }],
  ['JB', { payTypeCount: '3' }, { goodsPayPrice: '13.50' }],
  ['ZS', { goodsCount: '5' }, { goodsPayPrice: '90.00' }],
  ['ZS', {}, { goodsPayPrice: '0.00' }],
  ['blank', { goodsWeigth: '5' }, { goodsPayPrice: '', payCityPrice: '' }],
])('a line of %s with %o', (type, entry, expected) => expect(line(type, entry)).toMatchObject(expected))

test.each([
  ['ZL', { goodsWeigth: '50' }, '1000 × 0.05吨'],
  ['AH', { payTypeCount: '60' }, '2.1 × 60安时'],
  ['JB', {}, '4.5 × 0片'],
])('the subtotal of %s with %o tells how it comes about: %s', (type, entry, text) =>
  expect(subtotalText(line(type, entry))).toBe(text),
)

test('another type takes nothing of the former price along', () => {
  const plates = line('JB', { payTypeCount: '48', goodsWeigth: '25' })
  expect(withType(plates, 'AH', prices)).toMatchObject({ payTypeCount: '', goodsPayPrice: '0.00', goodsWeigth: '25' })
  expect(withType(plates, 'other', prices)).toMatchObject({ payType: '', payCityPrice: '', goodsPayPrice: '' })
})

test('the unified price is that of every type', () =>
  expect(withType(emptyLine(1), 'other', [{ ...price('ZL', 8600), gpRuleName: '全部类型' }]).payCityPrice).toBe(
    '8600元/吨',
  ))

test('totals are exact, and leave out what is no plain decimal', () => {
  const lines = ['0.1', '0.2', '', '.5'].map(goodsWeigth => ({
    ...emptyLine(1),
    goodsWeigth,
    goodsPayPrice: goodsWeigth,
  }))
  expect(totalsOf(lines)).toEqual({ allWeight: '0.3', allPrice: '0.3' })
})

const weighed = { goodsWeigth: '500' }
test.each([
  ['', weighed, false, '数据中未选择电池类型'],
  ['other', weighed, false, '数据中电池类型暂未维护价格，请选择其他有价格的类型'],
  ['JB', weighed, false, '数据中未填写极板数'],
  ['JB', { payTypeCount: '0' }, false, '极板数只能是整数'],
  ['AH', weighed, false, '数据中未填写安时'],
  ['AH', { payTypeCount: '1.5' }, false, '安时只能是整数'],
  ['ZS', weighed, false, '数据中未填写只数'],
  ['ZL', weighed, true, '数据中未填写只数'],
  ['ZL', { goodsCount: '05' }, true, '只数只能是整数'],
  ['ZL', { goodsWeigth: '1..2' }, false, '数据中未填写重量'],
  ['ZL', { goodsWeigth: '500.01' }, false, '重量大于可用库存'],
  ['ZL', weighed, false, undefined],
  ['ZL', { goodsWeigth: '0' }, false, undefined],
])('checks %s with %o', (type, entry, countsAll, text) =>
  expect(linesProblem([line(type, entry)], countsAll, () => '500.00')?.message).toBe(text && `第1条${text}`),
)

test('the lines go out in tonnes, with a count only where one was asked for', () => {
  const lines = [
    line('ZL', { goodsWeigth: '12.3', goodsCount: '2' }),
    line('ZS', { goodsWeigth: '7', goodsCount: '5' }),
  ]
  expect(goodsInfoOf(lines, false)).toBe(
    '[{"goodsCount":0,"payTypeCount":0.0123,"goodsType":"ZL","payType":"ZL","goodsWeigth":0.0123,"payCityPrice":"1000元/吨","goodsPayPrice":"12.30"},' +
      '{"goodsCount":"5","payTypeCount":"5","goodsType":"ZS","payType":"ZS","goodsWeigth":0.007,"payCityPrice":"18元/只","goodsPayPrice":"90.00"}]',
  )
})

test.each([
  [undefined, '合计￥987.6确认提交？'],
  ['sale', '合计￥987.60，确定提交?'],
  ['collection', '合￥987.60?'],
] as const)('the question with cards of %s', (form, end) =>
  expect(questionOf({ allWeight: '1234.5', allPrice: '987.6' }, form)).toBe(`旧电共1234.5千克（1.2345吨），${end}`),
)
