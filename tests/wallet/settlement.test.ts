import { expect, test } from 'vitest'
import { goodsCountOf, payWayText } from '@/cloud/wallet/deliveryOrder'
import { monthQueryIn } from '@/cloud/wallet/filter'
import { orderFound, orderOfMonth, orderOnBill } from '@/cloud/wallet/settledOrders'

const delivery = 'cloud/pages/wallet/orderDetail?dId=7'
const refund = 'cloud/pages/wallet/orderRefund?dId=7'

type Sample = { dType: number | string; amount: number | string; channel?: string }
type Shown = [number: string, amount: string]

test.each<[string, Sample, Shown, Shown, Shown, string]>([
  ['a delivery', { dType: 1, amount: 85 }, ['NO', '+85'], ['OUT', '+85'], ['NO', '+ 85'], delivery],
  ['a delivery that pays nothing', { dType: '1', amount: '0' }, ['NO', '0'], ['OUT', '+0'], ['NO', ' 0'], delivery],
  ['a delivery that costs', { dType: 1, amount: -5 }, ['NO', '-5'], ['OUT', '+-5'], ['NO', ' -5'], delivery],
  ['a key account', { dType: 1, amount: 9, channel: 'KA' }, ['OUT', '+9'], ['OUT', '+9'], ['OUT', '+ 9'], delivery],
  ['a return', { dType: 2, amount: 85 }, ['NO', '85'], ['OUT', '85'], ['NO', ' 85'], refund],
])('the lists show %s', (_, { dType, amount, channel: storeChannel = 'ZY' }, inMonth, found, onBill, detail) => {
  const orderStartTime = '2026-11-30 08:15:00'
  const row = {
    dId: 7,
    dType,
    orderNo: 'NO',
    orderOutId: 'OUT',
    storeChannel,
    soActualSettlementPrice: amount,
    orderStartTime,
  }
  const billed = {
    distributeId: 7,
    ddOrderType: dType,
    ddOrderNo: 'NO',
    ddOutOrderId: 'OUT',
    storeChannel,
    ddMoney: amount,
    orderStartTime,
  }
  const orders = [orderOfMonth(row), orderFound(row), orderOnBill(billed)]
  expect(orders.map(({ number, amount }) => [number, amount])).toEqual([inMonth, found, onBill])
  expect(orders.map(({ time }) => time)).toEqual([orderStartTime, orderStartTime, '11-30'])
  for (const order of orders) {
    expect(order.detail.replace(/^\//, '')).toBe(detail)
    expect(order.isReturn).toBe(detail === refund)
  }
})

test.each([
  ['JD', '1', '货到付款'],
  ['JD', 2, '在线支付'],
  ['orderCloud', '1', '在线支付'],
  ['orderCloud', 2, '货到付款'],
  ['TB', '9', ''],
])('an order of %s with the pay type %s', (orderPlatform, payType, text) => {
  expect(payWayText({ orderInfo: { orderPlatform, payType } })).toBe(text)
})

test('the goods of an order count without what was taken back', () => {
  const goods = { orderNeedSendSumCount: '3', refundedGoodsNum: 1 }
  expect(goodsCountOf({ orderGoodsList: [goods, { orderNeedSendSumCount: 2 }] })).toBe(4)
  // An order without goods comes with an empty text in their place.
  expect(goodsCountOf({ orderGoodsList: '' as never })).toBe(0)
})

test('an address names no operation and no dealer of its own', () => {
  const handed = { yearMonth: '2026-11', payType: '2', optCode: 'updateAll', dealerId: '1' }
  expect(monthQueryIn(JSON.stringify(handed))).toEqual({
    yearMonth: '2026-11',
    payType: '2',
    orderType: '',
    hasSettlement: '',
    noFinish: '',
    finishNoSettlement: '',
  })
  expect(monthQueryIn('{')).toBeUndefined()
})
