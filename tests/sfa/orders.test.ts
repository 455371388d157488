import { expect, test } from 'vitest'
import { orderMonthWindow } from '@/sfa/orders/monthWindows'
import { orderStates, type OrderRole, type SfaOrderRecord } from '@/sfa/orders/records'
import { detailControls, listTypeFor, rowControls } from '@/sfa/orders/rules'
import { deliveryDuration, linePrice, orderFacts, stateLabel, statusLine } from '@/sfa/orders/texts'

const order = (orderType: string, orderStatus: number | string, more?: Partial<SfaOrderRecord>) => ({
  orderId: '1',
  orderType,
  orderStatus,
  ...more,
})
/** 0, 5, 10, 20, 30, 40, -10 and 99, as a list sends them. */
const states = Object.values(orderStates).map(String)
const orderGoods = [{ goodsCount: '2' }]

test.each([
  ['2024-01-15', 1, '2023-12-15 00:00:01', '2024-01-15 23:59:59'],
  ['2024-01-15', 2, '2023-11-15 00:00:01', '2023-12-15 00:00:00'],
  ['2024-01-15', 12, '2023-01-15 00:00:01', '2023-02-15 00:00:00'],
  ['2024-03-31', 1, '2024-03-02 00:00:01', '2024-03-31 23:59:59'],
  ['2024-03-31', 2, '2024-01-31 00:00:01', '2024-03-02 00:00:00'],
  ['2024-03-31', 4, '2023-12-01 00:00:01', '2023-12-31 00:00:00'],
  ['2023-03-31', 1, '2023-03-03 00:00:01', '2023-03-31 23:59:59'],
])('on %s month %i runs from %s to %s', (day, n, submitDateStart, submitDateEnd) => {
  expect(orderMonthWindow(n, new Date(`${day}T00:30`))).toEqual({ submitDateStart, submitDateEnd })
})

test.each([
  ['detail', 'MOBILE', '待确认|待派单|待抢单|待发货|待收货|已完成|已作废|交易关闭'],
  ['list', 'ZD_DELI', '待确认||待接单|待发货||已完成|已作废|交易关闭'],
  ['list', 'MOBILE', '待确认|||待发货||已完成|已作废|交易关闭'],
  ['afterSales', 'ZD_DELI', '待确认|待派单|待接单|待发货|待收货|已完成|已作废|'],
  ['managerList', 'ZD_DELI', '|||待发货||已完成||交易关闭'],
] as const)('the states that the %s names of a %s order', (place, type, labels) => {
  expect(states.map(state => stateLabel(order(type, state), place)).join('|')).toBe(labels)
})

test.each<[string, OrderRole, string]>([
  ['ZD_DELI', 'manager', '||联系采购商|联系采购商||||'],
  ['ZD_DELI', 'dealer', '||联系供货商|联系供货商|联系供货商|||'],
  ['ZD_DELI', 'supplier', '||确认接单|扫码送货||||'],
  [
    'VISIT_STAT',
    'manager',
    '联系采购商,作废订单,编辑订单,确认完成|作废订单|作废订单,编辑订单|联系采购商,作废订单,确认发货|作废订单,确认收货|||作废订单',
  ],
  ['MOBILE', 'dealer', '|||联系供货商|联系供货商|||'],
  ['MOBILE', 'supplier', '确认订单||抢单|确认发货||||'],
])('the buttons of a %s order for the %s, by state', (type, role, controls) => {
  const of = (state: string, readOnly = false) =>
    detailControls({ order: order(type, state), orderGoods }, { role, readOnly, afterSales: readOnly })
  expect(states.map(state => of(state).join()).join('|')).toBe(controls)
  expect(states.flatMap(state => of(state, true))).toEqual([])
})

test.each([
  [20, '1', false, 2, '申请售后,扫码送货'],
  [20, 0, true, 0, '申请售后'],
  [40, '0', false, 2, ''],
  [99, 1, true, 2, ''],
  [-10, 1, true, 2, ''],
])('state %i, after-sales %s by the order and %s by its opener, %i pieces: %s', (...row) => {
  const [state, afterSaleStatus, afterSales, goodsCount, controls] = row
  const detail = { order: order('ZD_DELI', state, { afterSaleStatus }), orderGoods: [{ goodsCount }] }
  expect(detailControls(detail, { role: 'supplier', afterSales }).join()).toBe(controls)
})

const trader = { userType: 'FWS', userDealerNcNo: 'NC1' } as const
test.each([
  ['20', 'cg', trader, '', '申请售后,联系供货商'],
  ['20', 'ps', trader, '', '申请售后,扫码送货'],
  ['10', 'ps', trader, '', '申请售后'],
  ['40', 'cg', trader, '', '同步到交易系统,申请售后'],
  ['40', 'ps', trader, '77', '申请售后'],
  ['40', 'ps', { userType: 'FWS' }, '', '申请售后'],
  ['40', 'ps', { ...trader, userType: 'ZDS' }, '', '申请售后'],
  ['40', 'ps', undefined, '', '申请售后'],
  ['99', 'cg', trader, '', ''],
] as const)(
  'a row in state %s of list %s, for %o, synced as "%s": %s',
  (state, list, master, saleOrderId, controls) => {
    expect(rowControls(order('MOBILE', state, { saleOrderId }), list, master).join()).toBe(controls)
  },
)

test.each([
  [undefined, 'FWS', 'ps'],
  ['cg', 'FWS', 'cg'],
  ['', 'ZDS', 'cg'],
])('home %s for a %s opens list %s', (home, userType, listType) => {
  expect(listTypeFor(home, userType)).toBe(listType)
})

const shipped = { sendTime: '2024-01-01 08:00:00', finishTime: '2024-01-02 10:05:59' }
test.each<[SfaOrderRecord, OrderRole, string]>([
  [order('MOBILE', 10), 'manager', '等待2家供货商抢单'],
  [order('MOBILE', 10, { orderRemark: 'null' }), 'supplier', '快去抢单哦'],
  [order('MOBILE', 10, { orderRemark: '急' }), 'supplier', '快去抢单哦，备注：急'],
  [order('ZD_DELI', '10', { orderRemark: '急' }), 'supplier', '快确认接单安排发货吧'],
  [order('ZD_DELI', 30, { orderRemark: '急' }), 'supplier', '备注：急'],
  [order('ZD_DELI', 30), 'supplier', ''],
  [order('MOBILE', 40, shipped), 'manager', '配送已完成，历时1天2小时5分'],
  [order('VISIT_STAT', 40, shipped), 'manager', '订单已完成哦！'],
  [order('MOBILE', 99), 'dealer', ''],
])('status line %#', (order, role, line) => {
  expect(statusLine({ order, robDealers: [{}, {}] }, role)).toBe(line)
})

test.each([
  ['2024-01-01 08:45:00', '0小时45分'],
  ['2024-01-03 08:00:00', '2天0小时0分'],
  ['2023-12-31 08:00:00', ''],
  ['', ''],
])('shipped at eight and finished at "%s": %s', (finishTime, text) => {
  expect(deliveryDuration({ ...shipped, finishTime })).toBe(text)
})

test.each([
  [{ isShowPrice: '1', goodsCertificate: 30, goodsPrice: 620 }, '2', '￥30'],
  [{ isShowPrice: 1, goodsCertificate: 30, goodsPrice: '868.50' }, 0, '￥868.50'],
  [{ isShowPrice: 0, goodsPrice: '0' }, 2, ''],
])('the price of %o in campaign %s: %s', (line, actId, price) => {
  expect(linePrice(line, { actId })).toBe(price)
})

test.each([
  [order('MOBILE', 40, { actId: '0' }), '订单来源：电话-送货订单 完成配送时间：T'],
  [order('VISIT_STAT', 40, { actId: 0 }), '订单来源：拜访-统计订单 完成时间：T'],
  [order('ZD_DELI', -10, { actId: 2 }), '订单来源：Velmora-送货订单 作废时间：T 订单活动：促销'],
  [order('', 99, { actId: 0 }), ''],
])('the facts of an order that has ended %#', (order, facts) => {
  const rows = orderFacts({ ...order, finishTime: 'T', actName: '促销' })
  expect(rows.map(({ label, value }) => label + value).join(' ')).toBe(facts)
})
