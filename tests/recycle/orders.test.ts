import { expect, test } from 'vitest'
import { reworked, totalsOf, usableStock, workingLine, type WorkingLine } from '@/recycle/orders/lines'
import { receiptOf, receiptProblem } from '@/recycle/orders/receipt'
import { above80, below80, rewardOf, usedCards } from '@/recycle/orders/reward'
import { paymentSuffix } from '@/recycle/orders/states'
import { priceFor } from '@/recycle/prices/prices'

const line = (own: Partial<WorkingLine> = {}): WorkingLine =>
  reworked({ og_goods_type: below80, og_pay_type: 'ZL', og_price: '800元/吨', goodsWeigth: '10', ...own })

test.each<[Partial<WorkingLine>, string, string]>([
  [{ goodsWeigth: '12.345' }, '12.34', '9.87'],
  [{ goodsWeigth: '12.3', og_price: '8350元/吨' }, '12.3', '102.71'],
  [{ goodsWeigth: '12.' }, '12.', '9.60'],
  [{ og_pay_type: 'AH', og_price: '2元/安时', og_goods_ah: '45' }, '10', '90.00'],
  [{ og_pay_type: 'JB', og_price: '1.005', og_goods_jbs: 1 }, '10', '1.01'],
  [{ og_pay_type: 'ZS', og_price: '60元/只', og_goods_num: 3 }, '10', '180.00'],
  [{ og_price: '' }, '10', ''],
])('%j weighs %s and costs %s', (own, weight, amount) => {
  expect(line(own)).toMatchObject({ goodsWeigth: weight, og_goods_price: amount })
})

test('weights and stock are exact in decimal', () => {
  expect(workingLine({ og_goods_weight: 1.001 }).goodsWeigth).toBe('1001.00')
  expect(workingLine({ og_goods_weight: '0' }).goodsWeigth).toBe('')
  expect(String(totalsOf(['0.1', '0.2', '1e3', '-5'].map(goodsWeigth => line({ goodsWeigth }))).weight)).toBe('0.0003')

  const stock = [{ goods_type: below80, goods_canuse_weight: 1.001 }]
  const held = [{ og_goods_type: below80, og_goods_weight: 0.0333 }]
  expect([usableStock(below80, stock, held), usableStock(above80, stock), usableStock(above80, [])]).toEqual([
    '1034.3',
    '0',
    undefined,
  ])
})

test.each<[Partial<WorkingLine>, boolean, string | undefined]>([
  [{}, false, undefined],
  [{}, true, '第1条数据中未填写只数'],
  [{ og_pay_type: 'ZS', og_goods_num: '0' }, false, '第1条只数不可为0'],
  [{ og_goods_num: '1.5' }, true, '第1条只数只能是整数'],
  [{ og_pay_type: 'AH', og_goods_ah: '4x' }, false, '第1条安时只能是整数'],
  [{ goodsWeigth: '0.00' }, false, '第1条数据中未填写重量'],
  [{ goodsWeigth: '12,5' }, false, '第1条重量只能是整数或2位小数'],
  [{ goodsWeigth: '1001', goodsCanuse: '1001' }, false, undefined],
  [{ goodsCanuse: '0' }, false, '第1条重量大于可用库存'],
  [{ og_price: null }, false, '第1条数据中暂无小计旧电金额'],
])('a receipt with %j, all counted: %s', (own, countsAll, message) => {
  expect(receiptProblem([line(own)], countsAll)?.message).toBe(message)
})

test('of several failing lines the last one speaks', () => {
  const empty = line({ goodsWeigth: '' })
  expect(receiptProblem([empty, line(), empty], false)).toEqual({ at: 2, message: '第3条数据中未填写重量' })
})

test('a receipt carries tonnes, and counts only where they are asked for', () => {
  const lines = [
    line({ goodsWeigth: '33.3', og_goods_num: 2 }),
    line({ og_pay_type: 'ZS', og_price: '0.1', og_goods_num: '3' }),
  ]
  expect(receiptOf('7', lines, false)).toEqual({
    outId: '7',
    goodsPayPrice: 26.94,
    priceInfo:
      `[{"goodsCount":0,"payTypeCount":0,"goodsType":"${below80}","payType":"ZL","goodsWeigth":0.0333,"payCityPrice":"800元/吨","goodsPayPrice":"26.64"},` +
      `{"goodsCount":"3","payTypeCount":"3","goodsType":"${below80}","payType":"ZS","goodsWeigth":0.01,"payCityPrice":"0.1","goodsPayPrice":"0.30"}]`,
  })
})

test.each([
  [2, 1, [5, 5, 5], 1, 21],
  [2, 1, [5, 5, 5], 2, 18],
  [2, 1, [5, 5, 5], null, 0],
  [2, 1, [5, '0', 5, 5], 1, 16],
  ['', 0, [5], 1, 0],
  ['', 1, [5], 1, 8],
  ['99999999999', 1, [5, 5], 1, 16],
])('%j above and %j below 80 Ah, cards %j, brand %j: %d yuan', (above, below, prices, isKR, reward) => {
  const lines = [
    { og_goods_type: below80, og_goods_num: below },
    { og_goods_type: above80, og_goods_num: above },
  ]
  const cards = prices.map(reward_price => ({ reward_price }))
  expect(rewardOf(lines, usedCards(cards, lines).length, isKR)).toBe(reward)
})

test.each([
  [10, 1, ''],
  ['15', '1', '/待付款'],
  [15, 3, '/完成'],
  [30, 3, ''],
  [-10, -1, ''],
  [15, '', ''],
])('state %j with payment %j is followed by "%s"', (state, payment, text) => {
  expect(paymentSuffix(state, payment, 'list')).toBe(text)
})

test('of the rows that apply to a type, the last one prices it', () => {
  const [own, unified, other] = [below80, '全部类型', above80].map(gpRuleName => ({ gpRuleName }))
  expect(priceFor(below80, [own, unified, other])).toBe(unified)
  expect(priceFor(below80, [unified, own, other])).toBe(own)
  expect(priceFor(below80, [other])).toBeUndefined()
})
