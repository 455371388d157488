import { expect, test } from 'vitest'
import type { OutOrderHeader } from '@/recycle/orders/records'
import { above80, below80 } from '@/recycle/orders/reward'
import type { Viewer } from '@/recycle/orders/states'
import { actualTotals, expectedTotals, ledgerOf, twoDecimals } from '@/recycle/transferPointOrder/goods'
import { buttonsOf, moneyOf, summaryOf, transferPointView } from '@/recycle/transferPointOrder/rules'
import type { TransferPointOrderDetail } from '@/recycle/transferReceipt/records'

const expected = { totalWeight: '3.2', totalPrice: '28460', couponWeight: '2.000001' }
const weighed = [
  { goodsModel: above80, goodsWeight: 1.98, opgCityPrice: 8900, txjWeight: 1.5 },
  { goodsModel: '电动车电池', goodsWeight: '0.1', opgCityPrice: '9300', txjWeight: 0.1 },
  { goodsModel: below80, goodsWeight: '', opgCityPrice: 8800 },
]

const info = (
  order: Partial<OutOrderHeader>,
  rest: Partial<TransferPointOrderDetail> = {},
): TransferPointOrderDetail => ({
  order: { outId: '1', outRecycleType: 'SCZX', outRecycleNetworkId: 'buyer', ...order },
  goodsList: [],
  goodsListInfo: [],
  receivingOrder: {},
  warrantyList: [],
  recordInvoice: {},
  cashCoupon: { occWeight: 2, usedWeight: '1.50' },
  ...rest,
})

const estimate = '共3.2吨,旧电预计结算：￥28460'
const actual = '共2.08吨,旧电实际结算：￥18552 电子券实际使用 1.50吨 电子券实际使用1.5吨'

test.each<[Viewer, number | string, string, string]>([
  ['buyer', 10, 'refuse receive', `${estimate} 电子券预计使用 2吨`],
  ['buyer', '15', 'void', ''],
  ['buyer', 5, '', `${estimate} 电子券预计使用2吨`],
  ['buyer', 30, '', actual],
  ['manager', 10, 'void', ''],
  ['manager', 15, 'void', ''],
  ['manager', -10, '', `${estimate} 电子券预计使用2吨`],
  ['seller', '10', 'void', `${estimate} 电子券预计使用 2吨`],
  ['seller', 5, 'void', `${estimate} 电子券预计使用2吨`],
  ['seller', 15, 'confirm', `${estimate} 电子券预计使用2.000001吨`],
  ['seller', 30, '', actual],
  ['seller', '', '', ''],
])('the foot of a %s at "%s", with a payment record', (viewer, outStatus, buttons, line) => {
  const order = info({ outStatus }, { goodsListInfo: weighed, receivingOrder: { order_status: 1, amount: 100 } })
  const summary = summaryOf(order, viewer, expected)
  expect(buttonsOf(order.order, viewer).join(' ')).toBe(buttons)
  expect(summary ? [summary.text + summary.amount, ...summary.coupons].join(' ') : '').toBe(line)
})

test('a seller who has got its new batteries cannot void', () => {
  expect(buttonsOf(info({ outStatus: 10, purchaseOrderStatus: '40' }).order, 'seller')).toEqual([])
})

test('figures that are not plain count nothing, and rows that were not read give no estimate', () => {
  const rows = ['-1', '2吨', '01', '1e3', '', null].map(text => ({ og_goods_weight: text, og_goods_price: text }))
  const open = info({ outStatus: 10 }, { cashCoupon: { occWeight: '0' } })
  expect(summaryOf(open, 'buyer', expectedTotals(rows))).toEqual({
    text: '共0吨,旧电预计结算：',
    amount: '￥--',
    coupons: [],
  })
  expect(summaryOf(open, 'buyer')).toBeUndefined()
  expect(actualTotals([{ goodsWeight: 0.1 }, { goodsWeight: 0.2 }]).totalWeight).toBe('0.3')
  expect(['8900.505元/吨', null, '面议'].map(twoDecimals)).toEqual(['8900.51', '0', '面议'])
})

const factory = { amount: 15000, gcName: '绿循' }

test.each<[string, Partial<OutOrderHeader>, Partial<TransferPointOrderDetail>, string, string | undefined]>([
  ['no credit', { outStatus: 30, hkAmount: '0' }, {}, 'FWS', undefined],
  ['repaid, complete', { outStatus: 30, hkAmount: 1200 }, { receivingOrder: factory }, 'FWS', '28460 1200 27260'],
  ['repaid, still open', { outStatus: 10, hkAmount: 1200 }, {}, 'FWS', undefined],
  ['repaid, a provider at 15', { outStatus: 15, hkAmount: 1200 }, {}, 'FWS', undefined],
  ['repaid, a manager at 15', { outStatus: 15, hkAmount: 1200 }, {}, 'YWJL', '28460 1200 27260'],
  ['repaid by a shop', { outStatus: 10, hkAmount: 0.1, outRecycleType: 'HSWD' }, {}, 'FWS', '28460 0.1 28459.9'],
  [
    'factory, complete',
    { outStatus: 30 },
    { receivingOrder: factory, goodsListInfo: weighed },
    'FWS',
    '18552 15000 绿循 3552',
  ],
  [
    'factory, weighed',
    { outStatus: 15 },
    { receivingOrder: factory, goodsListInfo: weighed },
    'FWS',
    '18552 15000 绿循 3552',
  ],
  ['factory, not weighed', { outStatus: 10 }, { receivingOrder: factory }, 'FWS', '28460 15000 绿循 13460'],
  [
    'car owner',
    { outStatus: 10, outRecycleType: 'CZ' },
    { receivingOrder: { ...factory, receipt_order_type: '支付到车主' } },
    'FWS',
    '28460 15000 绿循',
  ],
])('the money box: %s', (_name, order, rest, userType, figures) => {
  const detail = info(order, rest)
  const money = moneyOf(detail, transferPointView(detail.order, undefined, 'buyer', userType), expected)
  expect(money && [money.total, ...money.rows.map(([, value]) => value)].join(' ')).toBe(figures)
})

test('the ledger follows the order of the types, and leaves out empty groups and unknown types', () => {
  const line = (og_goods_type: string, og_goods_weight: number) => ({ og_goods_type, og_goods_weight })
  const groups = ledgerOf(['a', 'b', 'c'], [line('c', 0.1), line('x', 9), line('a', 1), line('c', 0.2)])
  expect(groups.map(group => [group.typeName, group.totalWeight])).toEqual([
    ['a', '1'],
    ['c', '0.3'],
  ])
})
