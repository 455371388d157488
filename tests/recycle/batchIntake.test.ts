import { expect, test } from 'vitest'
import { emptyLine, linesProblem, sentLine, totalsOf, type IntakeLine } from '@/recycle/batchIntake/lines'

const line = (entries: Partial<IntakeLine> = {}): IntakeLine => ({
  ...emptyLine(1),
  goodsType: '电动车电池',
  payType: 'ZL',
  goodsWeigth: '12.30',
  goodsPayPrice: '100',
  ...entries,
})

test.each<[Partial<IntakeLine>, string | undefined]>([
  [{ goodsType: '', payType: '' }, '数据中未选择电池类型'],
  [{ payType: '' }, '数据中未选择计价方式'],
  [{ payType: 'AH', goodsCount: '3' }, '数据中未填写安时数'],
  [{ payType: 'AH', payTypeCount: '1.5' }, '安时只能是整数'],
  [{ payType: 'JB' }, '数据中未填写极板数'],
  [{ payType: 'JB', payTypeCount: '07' }, '极板数只能是整数'],
  [{ payType: 'ZS', payTypeCount: '3' }, '数据中未填写只数'],
  [{ payType: 'ZS', goodsCount: ' ' }, '只数只能是整数'],
  [{ payType: 'ZS', goodsCount: '00' }, undefined],
  [{ goodsWeigth: '' }, '数据中未填写重量'],
  [{ goodsWeigth: '1.0' }, '数据中重量不是数字类型'],
  [{ goodsWeigth: '1.234' }, '重量只能是整数或2位小数'],
  [{ goodsPayPrice: '' }, '数据中未填写价格'],
  [{ goodsPayPrice: '.5' }, '数据中价格不是数字类型'],
  [{ goodsPayPrice: '0.001' }, '价格只能是整数或2位小数'],
  [{ goodsWeigth: '0', goodsPayPrice: '0' }, undefined],
])('a line with %o', (entries, tail) => {
  expect(linesProblem([line(), line(entries)])?.message).toBe(tail && `第2条${tail}`)
})

test('only numbers count in the totals', () => {
  const { allWeight } = totalsOf(['0.1', '0.2', '1.234', '1.0', '01', 'x'].map(goodsWeigth => line({ goodsWeigth })))
  expect(allWeight.toString()).toBe('1.534')
})

test('pieces typed under another mode are sent, ampere-hours are not', () => {
  const typed = { goodsCount: '4', payTypeCount: '60' }
  expect(sentLine(line(typed))).toMatchObject({ goodsCount: '4', payTypeCount: 0 })
  expect(sentLine(line({ ...typed, payType: 'JB' }))).toMatchObject({ goodsCount: '4', payTypeCount: 60 })
})
