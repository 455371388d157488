import { expect, test } from 'vitest'
import {
  canAssign,
  canVoid,
  detailPage,
  isEnded,
  stateOf,
  weightOf,
  type ManagerOrderRow,
} from '@/recycle/manager/orders'
import { reportGroups } from '@/recycle/manager/report'

const order = (more: Partial<ManagerOrderRow>): ManagerOrderRow => ({
  orderType: 'OUT',
  outId: '7',
  outRecycleType: 'HSWD',
  outTotalWeight: '1.2',
  outTotalActualWeight: 1.1,
  ...more,
})

const [expected, actual] = ['预计重量：1.2吨', '实际重量：1.1吨']

test.each<[Partial<ManagerOrderRow>, string, string, string]>([
  [{ outStatus: '10', receivingOrderStatus: '0' }, '待入库', expected, 'void assign'],
  [{ outStatus: 15, receivingOrderStatus: 1 }, '待入库', expected, 'assign'],
  [{ outStatus: 15, outRecycleType: 'SCZX', outTotalWeight: null }, '待入库', '预计重量：--吨', 'void'],
  [{ outStatus: 30 }, '已完成', actual, ''],
  [{ outStatus: 5 }, '已作废', expected, 'grey'],
  [{ outStatus: 50 }, '', expected, ''],
  [{ orderType: 'TRANS', outStatus: 10 }, '待入库', expected, ''],
  [{ orderType: 'TRANS', outStatus: '30' }, '待入库', expected, ''],
  [{ orderType: 'TRANS', outStatus: '40' }, '已完成', actual, ''],
  [{ orderType: 'TRANS', outStatus: 50 }, '已作废', expected, 'grey'],
])('the row %j reads %s, %s', (fields, state, weight, traits) => {
  const row = order(fields)
  const found = [canVoid(row) && 'void', canAssign(row) && 'assign', isEnded(row) && 'grey'].filter(Boolean)
  expect([stateOf(row), weightOf(row), found.join(' ')]).toEqual([state, weight, traits])
})

test.each([
  ['OUT', 'JZZYD', 'JZZYD', 'JZZYDSale/orderDet', { outId: '7' }],
  ['OUT', 'SCZX', 'JZZYD', 'JZZYDSale/orderDet', { orderType: 'rk', outId: '7' }],
  ['OUT', 'SCZX', 'SCZX', 'batterySale/saleOrderDetail', { orderType: 'rk', outId: '7' }],
  ['OUT', 'HSWD', 'JZZYD', 'batterySale/saleOrderDetail', { orderType: 'rk', outId: '7' }],
  ['TRANS', 'JZZYD', 'HSGC', 'transAcc/transAccDet', { toId: '7' }],
] as const)('%s from %s to %s opens %s', (orderType, outRecycleType, outRecycleNetworkType, path, query) => {
  expect(detailPage(order({ orderType, outRecycleType, outRecycleNetworkType }))).toEqual([
    `/recycle/pages/${path}`,
    { ...query, ywjl: 1 },
  ])
})

test.each([
  [{ reward_price: '80.1', pay_price: 40.2 }, '80.1 40.2 39.9'],
  [{ reward_price: 100.125, pay_price: null }, '100.125 0 100.125'],
  [{ reward_price: '', pay_price: 5 }, '0 5 -5'],
  [{ reward_price: 100 }, '100 0 0'],
  [{ reward_price: 'null', pay_price: 5 }, '0 5 0'],
])('the rewards of %j read %s', (report, figures) => {
  const [, rewards] = reportGroups(report)
  expect(rewards.map(row => row.value).join(' ')).toBe(figures)
})
