import { expect, test } from 'vitest'
import { brandWord } from '@/home/warranty/rules'
import { traceCards } from '@/home/warranty/trace'

const values = (cards: ReturnType<typeof traceCards>, label: string) =>
  cards.map(card => card.find(([name]) => name === label)?.[1])

test('a trace begins with the dealers’ movements and goes back through the warehouses', () => {
  const trace = {
    barcodeCPK: [
      { 电池码: 'A', 出库单据号: 'CK1', 仓库: '成品库' },
      { 电池码: 'B', 出库单据号: '', 仓库: '中转库' },
      { 电池码: 'C', 出库单据号: 3, 仓库: '区域仓' },
    ],
    data: [
      { dh: 'X1', cj: '销售出库' },
      { dh: 'X2', cj: '其他场景扫码入库' },
      { dh: 'X3', cj: '其他场景扫码出库' },
      { dh: 'CK1', cj: '采购入库' },
      { dh: '3', cj: '采购入库' },
      // Warehouses have records without a number too: that makes no pair.
      { dh: '', cj: '终端商已入库' },
      {},
    ],
  }
  // The same answer may be drawn again.
  for (const cards of [traceCards(trace), traceCards(trace)]) {
    expect(values(cards, '出库/入库单号')).toEqual(['X1', '', undefined, undefined, undefined, undefined])
    expect(values(cards, '仓库')).toEqual([undefined, undefined, undefined, '区域仓', '中转库', '成品库'])
    expect(values(cards, '电池编码')).toEqual(['C', 'C', 'C', 'C', 'B', 'A'])
  }
  expect(values(traceCards({ barcodeCPK: '', data: [{ dh: 'X1' }] }), '电池编码')).toEqual([undefined])
  expect(traceCards({ barcodeCPK: null, data: '' })).toEqual([])
})

test.each([
  ['Orvel蓄电池（Karsto代工）', 'Karsto'],
  ['ZV商用车', 'ZV'],
  ['其他品牌', '其他品牌'],
  [undefined, ''],
])('the brand %s is shown as "%s"', (text, word) => expect(brandWord(text)).toBe(word))
