import { describe, expect, test } from 'vitest'
import { above80, below80 } from '@/recycle/orders/reward'
import { cardsFor, cardTotals, dealCards } from '@/recycle/transferForm/cards'
import { lineProblems } from '@/recycle/transferForm/checks'
import { carriedTonnes, couponShare, usableTonnes } from '@/recycle/transferForm/coupons'
import {
  groupsOf,
  newAmong,
  totalsOf,
  withPlainWeight,
  withPrice,
  withWeight,
  type LineRules,
  type TransferStockLine,
} from '@/recycle/transferForm/lines'

const line = (about: Partial<TransferStockLine> = {}): TransferStockLine => ({
  goodsId: '1',
  goodsType: above80,
  goodsCanuseWeight: 5,
  gpPrice: 1500,
  outBat: '1',
  priceBat: '1500.00',
  goodsCount: '2',
  usewarr: [],
  ...about,
})

describe('a stock line', () => {
  test.each([
    ['1.25', 1500, '1875.00', '63'],
    ['0.14', 8900, '1246.00', '7'],
    ['0.37', '8900', '3293.00', '19'],
    ['0.0123', 8350, '102.71', '1'],
    ['', 1500, '0.00', ''],
    ['1,5', 1500, '', ''],
    ['2', 0, '--', '100'],
    ['2', '', '--', '100'],
  ])(
    'of "%s" t at %s yuan costs "%s" and counts "%s" for a transfer point',
    (weight, gpPrice, priceBat, goodsCount) => {
      expect(withWeight(line({ gpPrice }), weight, { countFollowsWeight: true })).toMatchObject({
        priceBat,
        goodsCount,
      })
      expect(withWeight(line({ gpPrice }), weight, {}).goodsCount).toBe('2')
    },
  )

  test('takes the price of its own type, or the one for all; the short form writes no price as 0.00', () => {
    const prices = [{ gpRuleName: below80, gpPrice: 8800 }]
    expect(withPrice(line({ goodsType: below80 }), prices, {})).toMatchObject({ gpPrice: 8800, priceBat: '8800.00' })
    expect(withPrice(line(), prices, {})).toMatchObject({ gpPrice: 0, priceBat: '--' })
    expect(withPrice(line(), prices, { short: true }).priceBat).toBe('0.00')
    expect(withPrice(line(), [{ gpRuleName: '全部类型', gpPrice: 9000 }], {}).priceBat).toBe('9000.00')
  })

  test('enters the totals exactly, and only with plain numbers', () => {
    const lines = [
      line({ outBat: '0.1', priceBat: '--' }),
      line({ outBat: '0.2', priceBat: '100.50' }),
      line({ outBat: '02', priceBat: '' }),
      line({ outBat: '0.0001', priceBat: '-3.00' }),
    ]
    expect(totalsOf(lines)).toEqual({ weight: '0.3001', amount: '100.5' })
    expect(totalsOf(lines.map(withPlainWeight)).weight).toBe('2.3001')
    expect(totalsOf(lines, { short: true }).weight).toBe('2.3')
  })

  test('is not taken a second time', () => {
    expect(newAmong([line({ outBat: '3' }), line({ goodsId: '2' })], [line()])).toEqual([line({ goodsId: '2' })])
  })
})

describe('the line checks', () => {
  const messages = (lines: TransferStockLine[], rules: LineRules) =>
    lineProblems(groupsOf([above80, below80], lines), rules).map(problem => problem.message)
  const counted = { needsCount: true }
  const short = { short: true }

  test.each<[Partial<TransferStockLine>, LineRules, string?]>([
    [{ priceBat: '', outBat: 'x' }, {}, '电池价格不可为空'],
    [{ priceBat: '-1.00' }, {}, '价格只能是整数或2位小数'],
    [{ priceBat: '--' }, {}],
    [{ outBat: '' }, {}, '电池重量不可为空'],
    [{ outBat: '0.00' }, {}, '电池重量不可为空'],
    [{ outBat: '1.123456' }, {}, '重量只能是整数或5位小数'],
    [{ outBat: '5' }, {}],
    [{ outBat: '10' }, {}, '电池重量不可超过库存量'],
    [{ goodsCount: '' }, {}],
    [{ goodsCount: '' }, counted, '只数不可为空'],
    [{ goodsCount: '0' }, counted, '只数不可为0'],
    [{ goodsCount: '2.5' }, counted, '只数只能是整数'],
    [{ goodsCount: undefined }, counted],
    [{ outBat: '0' }, short],
    [{ outBat: '1.1234' }, short, '重量只能是整数或3位小数'],
  ])('answer %j under %j with %s', (about, rules, ending) => {
    expect(messages([line(about)], rules)).toEqual(ending ? [`${above80}第1条${ending}`] : [])
  })

  test('number the lines within their type, in the order of the types', () => {
    const lines = [line({ goodsType: below80, outBat: '' }), line(), line({ outBat: '9' })]
    expect(messages(lines, {})).toEqual([`${above80}第2条电池重量不可超过库存量`, `${below80}第1条电池重量不可为空`])
  })
})

describe('warranty cards', () => {
  const cards = (...ids: number[]) => ids.map(warranty_id => ({ warranty_id }))
  const holding = (goodsCount: string, ...ids: number[]) => line({ goodsCount, warrantList: cards(...ids) })

  test.each([
    ['2', '2', [1, 2], [4]],
    ['1', '2', [1], [2, 4]],
    ['', '1', [], [2]],
    ['9', '9', [1, 2, 3], [4]],
  ])('go to the earlier line first: counts "%s" and "%s"', (first, second, ofFirst, ofSecond) => {
    const lines = dealCards([holding(first, 1, 2, 3), line({ warrantList: '' }), holding(second, 2, 4)])
    expect(lines.map(({ usewarr }) => usewarr)).toEqual([cards(...ofFirst), [], cards(...ofSecond)])
    expect(cardTotals(lines)).toEqual({ used: cards(...ofFirst, ...ofSecond), total: 4 })
  })

  test('are taken once, however a reply writes or repeats their ids', () => {
    expect(cardsFor(holding('3', 1, 2, 2, 3), [{ warranty_id: '1' }])).toEqual(cards(2, 3))
  })
})

describe('coupons', () => {
  const groups = [
    { typeName: below80, weight: '4' },
    { typeName: '电动车电池', weight: '9' },
    { typeName: above80, weight: '3' },
  ]

  test.each([
    [5, 0.5, ['3.00000', '180.00000', '2.00000', '120.00000']],
    [2, 0.5, ['2.00000', '120.00000', '0.00000', '0.00000']],
    [20, 1, ['3.00000', '360.00000', '4.00000', '480.00000']],
    [3.1, '', ['3.00000', '0.00000', '0.10000', '0.00000']],
    [0, 1, []],
  ])('of %s t at a ratio of "%s" go to the larger batteries first', (tonnes, ratio, figures) => {
    expect(couponShare(tonnes, ratio, groups).flatMap(row => [row.goodsWeigth, row.dzqPrice])).toEqual(figures)
  })

  test.each([
    [{ useWeight: '0.3', freezeWeight: 0.1 }, '0.2'],
    [{ useWeight: 0, freezeWeight: 2 }, '0'],
    [{}, '0'],
  ])('of %j leave %s t', (balance, tonnes) => expect(usableTonnes(balance)).toBe(tonnes))

  test('of a transfer point are the weight of the lines that carry some', () => {
    const lines = [
      line({ hasCashCoupon: '1' }),
      line({ hasCashCoupon: 1, outBat: '0.25' }),
      line({ hasCashCoupon: '0' }),
    ]
    expect(carriedTonnes(lines)).toBe('1.25')
  })
})
