import { expect, test } from 'vitest'
import { problemOf } from '@/common/forms/checks'
import {
  applicationChecks,
  applicationLine,
  claimFields,
  isLocked,
  offersOf,
  wholeNumberIn,
  type ClaimableGoods,
} from '@/sfa/afterSales/application'
import { mayAudit, mayCancel, splitByDelivery } from '@/sfa/afterSales/records'

function lineOf(goods: Partial<ClaimableGoods>, count = '', codes: string[] = []) {
  const { orderGoodsId = 1 } = goods
  const entries = { counts: { [orderGoodsId]: count }, codes: { [orderGoodsId]: codes } }
  return applicationLine({ orderGoodsId, goodsName: '电池', ...goods }, entries)
}

test.each<[Partial<ClaimableGoods>, number, number]>([
  [{ goodsCount: 10, zbcardCount: 1, sendCount: 4, afterSaleCount: 3, barcodeAfterSale: 'A,B' }, 4, 2],
  [{ goodsCount: '10', sendCount: '4', afterSaleCount: '1', barcodeAfterSale: 'A,B,C' }, 6, 1],
  [{ goodsCount: 5, zbcardCount: -1, sendCount: '', afterSaleCount: 2, barcodeAfterSale: '' }, 3, 0],
  [{ goodsCount: 2, zbcardCount: 2, sendCount: 2, afterSaleCount: 2, barcodeAfterSale: 'A,B' }, 0, 0],
])('%j leaves %i undelivered and %i delivered batteries', (goods, undelivered, delivered) => {
  expect(lineOf(goods)).toMatchObject({ undelivered: { most: undelivered }, delivered: { most: delivered } })
})

test('a line is sent with the sum of its entries, and its codes in the order of the list', () => {
  const goods = { goodsCount: 9, sendCount: 4, barcodeNotAFT: 'A,B,C,D', barcodeAfterSaleAudit: 'B' }
  const list = [
    lineOf(goods, '2', ['D', 'B', 'A']),
    lineOf({ ...goods, orderGoodsId: 2 }, '0'),
    lineOf({ ...goods, orderGoodsId: '3' }, '1'),
  ]
  expect(claimFields(list)).toEqual({
    goodsArray: '[{"orderGoodsId":1,"goodsCount":4},{"orderGoodsId":"3","goodsCount":1}]',
    barcodeArray: '[{"orderGoodsId":1,"barcode":"A,D"}]',
  })
})

test('an order offers the same in whatever order its lines and codes come, and less once a code is gone', () => {
  const one = { goodsCount: 3, sendCount: 2, barcodeNotAFT: 'A,B' }
  const other = lineOf({ goodsCount: 1, orderGoodsId: 2 })
  const offers = offersOf([lineOf(one), other])
  expect(offersOf([other, lineOf({ ...one, barcodeNotAFT: 'B,A' }, '1', ['A'])])).toEqual(offers)
  expect(offersOf([lineOf({ ...one, barcodeAfterSaleAudit: 'A' }), other])).not.toEqual(offers)
})

test('only what can be seen and corrected stops an application', () => {
  const problem = (...list: ReturnType<typeof lineOf>[]) => problemOf(applicationChecks(list))
  const usedUp = lineOf({ goodsCount: 2, zbcardCount: 1, sendCount: 2 }, '1')
  expect(problem(usedUp)).toBe('请选择申请产品')
  expect(problem(usedUp, lineOf({ goodsCount: 2 }, '2'))).toBeUndefined()
  expect(problem(lineOf({ goodsCount: 2 }, '3'))).toBe('电池不可超过最大申请数量')
})

test('a count is a whole number', () => {
  expect(['1.5', '-2', '', '007', '0', '1e3'].map(wholeNumberIn)).toEqual(['1', '', '', '7', '0', '1'])
})

test.each([
  ['5', '', true],
  ['2', '1', true],
  ['2', '0', false],
  ['0', '1', false],
])('campaign %s with isShowPrice "%s": codes locked %s', (actId, isShowPrice, locked) => {
  expect(isLocked({ actId, isShowPrice })).toBe(locked)
})

test.each([
  ['0', 1, true, false],
  [0, '-1', false, true],
  [0, '0', false, false],
  ['', '1', false, false],
  [1, '1', false, false],
  [-2, '-1', false, false],
])('state %j with canAudit %j: audit %s, cancel %s', (status, canAudit, audits, cancels) => {
  const order = { sfaAfterSaleOrderId: '1', status, canAudit }
  expect([mayAudit(order), mayCancel(order)]).toEqual([audits, cancels])
})

test('batteries without a code are the undelivered ones', () => {
  expect(splitByDelivery({ goodsCount: '3', barcode: 'A,B' })).toMatchObject({ undelivered: 1, codes: ['A', 'B'] })
  expect(splitByDelivery({ goodsCount: 2, barcode: '' })).toMatchObject({ undelivered: 2, codes: [] })
})
