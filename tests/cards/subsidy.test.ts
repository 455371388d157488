import { expect, test } from 'vitest'
import { incomingPage, onwardPage, onwardState, shopOrderPage } from '@/zbkhd/subsidy/subsidy'

test.each([
  ['GC', 10, '待入库'],
  ['GC', '30', '待入库'],
  ['GC', 15, '待确认'],
  ['GC', 40, '已完成'],
  ['JZZYD', 30, '已完成'],
  ['JZZYD', 15, '待入库'],
  [undefined, '30', '已完成'],
  ['', null, '待入库'],
])('batteries passed on to %j in state %j: %s', (recycle_type, out_status, text) => {
  expect(onwardState({ recycle_type, out_status })).toBe(text)
})

const saleDetail = '/recycle/pages/batterySale/saleOrderDetail'

test('each order opens its own detail', () => {
  const orderId = '7'
  expect([
    shopOrderPage({ orderId, out_status: '15' }),
    shopOrderPage({ orderId, out_status: 10 }),
    incomingPage({ orderId, recycle_type: 'SCZX' }),
    incomingPage({ orderId, recycle_type: 'JZZYD' }),
    onwardPage({ orderId, recycle_type: 'JZZYD' }),
    onwardPage({ orderId, recycle_type: 'GC' }),
    onwardPage({ orderId }),
  ]).toEqual([
    [saleDetail, { outId: '7', nochange: 1 }],
    [saleDetail, { outId: '7' }],
    [saleDetail, { orderType: 'rk', scan: 1, outId: '7' }],
    ['/recycle/pages/JZZYDSale/orderDet', { outId: '7' }],
    ['/recycle/pages/JZZYDSale/orderDet', { outId: '7' }],
    ['/recycle/pages/transAcc/transAccDet', { toId: '7' }],
    [saleDetail, { orderType: 'rk', outId: '7' }],
  ])
})
