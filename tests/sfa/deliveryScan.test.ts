import { expect, test } from 'vitest'
import {
  confirmQuestion,
  deliveredCodes,
  restorable,
  rowFor,
  scanProblem,
  type HeldBy,
  type PendingRow,
} from '@/sfa/delivery/rules'
import type { SfaOrderLine } from '@/sfa/orders/records'

const line = (orderGoodsId: number, goodsSku: string, freeCount: number | string, goodsModel?: string) => ({
  orderGoodsId,
  goodsSku,
  freeCount,
  goodsModel,
})

/** Scans one battery for each letter, which is its SKU, until one is refused. */
function scan(lines: SfaOrderLine[], skus: string, heldBy: HeldBy = 'nobody') {
  const rows: PendingRow[] = []
  for (const goodsSku of skus) {
    const battery = { barcode: `code${rows.length}`, goodsSku, goodsModel: 'M', goodsName: '电池' }
    const problem = scanProblem({ lines, rows, delivered: [] }, battery, heldBy)
    if (problem) return { rows, problem }
    rows.push(rowFor(lines, rows, battery))
  }
  return { rows }
}

const tooMany = '扫码数量超过未配送数量，无法添加'
const ofGoods = `该条码匹配的产品【电池】${tooMany}`
const notOrdered = '订单不存在该条码对应的产品，该条码对应产品【电池】'

test.each<[string, SfaOrderLine[], string, HeldBy, number, string?]>([
  ['open lines of one model add up', [line(1, 'a', '5', 'M'), line(2, 'b', 2, 'M')], 'aaaaabbb', 'nobody', 7, ofGoods],
  ['two SKUs share their model', [line(1, 'a,b', 2, 'M'), line(2, 'c', 5, 'N')], 'aba', 'nobody', 2, ofGoods],
  ['without a model the total holds', [line(1, 'a,b', 2)], 'aba', 'nobody', 2, tooMany],
  ['a full line takes nothing', [line(1, 'a', '0', 'M'), line(2, 'b', 1, 'M')], 'a', 'nobody', 0, notOrdered],
  ["another order's codes meet the SKU's limit only", [line(1, 'a,b', 1, 'M')], 'abb', 'otherOrder', 2, ofGoods],
  ['own codes meet no limit', [line(1, 'a', 1, 'M')], 'aaa', 'thisOrder', 3],
  ['own codes need an open line', [line(1, 'a', 1, 'M')], 'b', 'thisOrder', 0, notOrdered],
])('%s', (_name, lines, skus, heldBy, count, problem) => {
  const outcome = scan(lines, skus, heldBy)
  expect([outcome.rows.length, outcome.problem]).toEqual([count, problem])
})

test('a limit that own codes have exceeded stays reached', () => {
  const lines = [line(1, 'a', 1, 'M')]
  const { rows } = scan(lines, 'aa', 'thisOrder')
  expect(
    scanProblem({ lines, rows, delivered: [] }, { barcode: 'x', goodsSku: 'a', goodsName: '电池' }, 'nobody'),
  ).toBe(ofGoods)
  expect(confirmQuestion(lines, 2)).toBe('是否确认扫码这2只电池')
})

test('two lines of one SKU each get what they have room for', () => {
  const { rows, problem } = scan([line(1, 'a', 2, 'M'), line(2, 'a', 1, 'M')], 'aaaa')
  expect([rows.map(row => row.orderGoodsId), problem]).toEqual([[2, 1, 1], ofGoods])
})

test('a battery that has come back can go out again, one under audit cannot', () => {
  const lines = [{ ...line(1, 'a', 1), barcode: 'x,y,z', afterSaleBarcode: 'y,z', afterSaleCountAuditBarcode: 'z' }]
  const delivery = { lines, rows: [], delivered: deliveredCodes(lines) }
  const again = '订单中此电池已经配送完成，请勿重复配送'
  expect([...'xyz'].map(barcode => scanProblem(delivery, { barcode, goodsSku: 'a' }, 'nobody'))).toEqual([
    again,
    undefined,
    again,
  ])
})

test('saved rows come back once each, only to an open line, and not once they are delivered', () => {
  const saved = ['a1', 'a1', 'b1', 'a2'].map(barcode => ({ orderGoodsId: 1, barcode, goodsSku: barcode[0] }))
  const lines = [{ ...line(1, 'a', 2, 'M'), barcode: 'a2' }, line(2, 'b', 0)]
  expect(restorable(lines, saved)).toEqual([{ ...saved[0], goodsModel: 'M' }])
})

test('a row whose line is full by now goes on the other line of its goods', () => {
  const saved = [{ orderGoodsId: 2, barcode: 'a1', goodsSku: 'a' }]
  expect(restorable([line(1, 'a', 1), line(2, 'a', 0)], saved)).toMatchObject([{ orderGoodsId: 1 }])
})

test('a code is the same battery in capitals and small letters', () => {
  const lines = [line(1, 'a', 3)]
  const pending = [{ orderGoodsId: 1, barcode: 'ks-1', goodsSku: 'a' }]
  const problemOf = (barcode: string) =>
    scanProblem({ lines, rows: pending, delivered: ['ks-2'] }, { barcode, goodsSku: 'a' }, 'nobody')
  expect([problemOf('KS-1'), problemOf('KS-2'), problemOf('KS-3')]).toEqual([
    '此电池已扫描，请勿重复扫描',
    '订单中此电池已经配送完成，请勿重复配送',
    undefined,
  ])
})
