import { expect, test } from 'vitest'
import { lineAmount, lineProblem, newLine, settlementLine, type PricedLine } from '@/recycle/settlement/lines'

test.each<[PricedLine, string | undefined]>([
  [{ og_pay_type: 'ZL', og_goods_weight: '12.50' }, undefined],
  [{ og_pay_type: 'ZL', og_goods_weight: '' }, '请输入重量'],
  [{ og_pay_type: 'ZL', og_goods_weight: '12,5' }, '填写的重量格式不正确'],
  [{ og_pay_type: 'ZL', og_goods_weight: '0.5' }, '填写的重量格式不正确'],
  [{ og_pay_type: 'AH', og_goods_weight: 12 }, '请输入安时数'],
  [{ og_pay_type: 'AH', og_goods_ah: '12.5' }, '填写的安时数格式不正确'],
  [{ og_pay_type: 'JB', og_goods_jbs: '-3' }, '填写的极板数格式不正确'],
  [{ og_pay_type: 'ZS', og_goods_weight: 12 }, '请输入对应计价数量'],
])('the check of %j', (line, problem) => expect(lineProblem(line)).toBe(problem))

test.each<[PricedLine, shown: string, count: string, sent: string]>([
  [{ og_pay_type: 'ZL', og_goods_weight: '1500', og_goods_price: 1200 }, '1800.00', '1.500', '1800.00'],
  [{ og_pay_type: 'ZL', og_goods_weight: '12.3', og_goods_price: 8350 }, '102.71', '0.012', '100.20'],
  [{ og_pay_type: 'AH', og_goods_ah: '45', og_goods_price: '2.105' }, '94.73', '45', '94.73'],
  [{ og_pay_type: 'JB', og_goods_jbs: 48, og_goods_price: '' }, '0.00', '48', '0.00'],
])('the amounts of %j', (line, shown, totalGoodsCount, payPrice) => {
  expect(lineAmount(line)).toBe(shown)
  expect(settlementLine(line)).toMatchObject({ totalGoodsCount, payPrice, goodsPrice: line.og_goods_price || 0 })
})

test('an added line takes the later of its prices, and needs one', () => {
  const own = { gpRuleName: 'UPS', gpSaleRuleCode: 'AH', gpPrice: 2 }
  const unified = { gpRuleName: '全部类型', gpSaleRuleCode: 'ZL', gpPrice: 8000 }
  expect(newLine('UPS', [own, unified])).toMatchObject({ og_pay_type: 'ZL', og_goods_price: 8000 })
  expect(newLine('UPS', [unified, own])).toMatchObject({ og_pay_type: 'AH', og_goods_price: 2 })
  expect(newLine('摩托车电池', [own])).toBeUndefined()
  expect(newLine('UPS', [{ ...own, gpPrice: '' }])).toBeUndefined()
})
