/*
 * Follows orders for old batteries through the practice server, from sale and receipt to payment,
 * confirmation or cancellation, and checks the stock, credit and prices that change with them.
 * `as` sets the token of the acting account just before each request, so one test can play both
 * sides of an order. `read`, `stockOf` and `creditOf` look at the result with accounts of their
 * own, which is why no token outlives a helper call. Each test starts a new practice with the same
 * sample orders.
 */
import { beforeEach, expect, it } from 'vitest'
import { requests } from '@/common/requests/backend'
import type { OutOrderDetail } from '@/recycle/orders/records'
import { http } from '@/platform/http'
import { startPractice } from '../../practice/index'
import { types } from '../../practice/oldBatteries/catalogue'
import { dayText } from '../../practice/oldBatteries/prices'
import { sampleOrders as orders } from '../../practice/oldBatteries/samples'
import { companies } from '../../practice/oldBatteries/units'
import { tokenOf } from '../../practice/users'
import { ask, type Row } from './ask'

/**
 * Accounts that log in. Stock, credit and prices are kept under the ids in `companies`, so the two
 * must not be mixed up in a request.
 */
const users = {
  provider: '100101',
  transferPoint: '100103',
  shop: '100201',
  manager: '100301',
  centre: '100801',
  outlet: '100802',
  otherCentre: '100803',
}
type Who = keyof typeof users

beforeEach(() => {
  http.send = startPractice().send
})

/**
 * A path without "/" belongs to the order controller; a full one is used as it is. The token is
 * shared by all requests, so await one account's call before making another's.
 */
function as<Data = Row>(who: Who, path: string, fields: object = {}) {
  requests.setToken(tokenOf(users[who]))
  return ask<Data>(path.includes('/') ? path : `outOrderAppController/${path}`, fields)
}

const rows = async (who: Who, path: string, fields: object) => (await as<Row[]>(who, path, fields)).data
const read = async (outId: string) => (await as<OutOrderDetail>('manager', 'queryOutOrderInfo', { outId })).data

/**
 * Gives undefined if the company's list has no line for that type, which differs from a line with
 * weight 0.
 */
const stockOf = async (recordId: string, type: string) =>
  (await rows('provider', 'goodsAppController/queryGoodsList', { recordId })).find(row => row.goods_type === type)
    ?.goods_canuse_weight

/**
 * Reads the first credit line between the two companies. What is owed is not sent as such and is
 * worked out from two of its fields.
 */
async function creditOf(creditUserId: string, recycleFactoryId: string) {
  const [line] = await rows('provider', 'userCreditLine/queryEDlist', { creditUserId, recycleFactoryId })
  return { usable: line.available_quota, owed: Number(line.will_added_quota) - Number(line.reserved_ext3) }
}

/**
 * Builds a receipt with a single line, so the line and the order have the same price. The callers
 * keep weight and price in step with 8000 yuan a tonne: 1.001 t make 8008.
 */
function receipt(outId: string, goodsWeigth: number, goodsPayPrice: number, more: object = {}) {
  const line = { goodsCount: 3, payTypeCount: 0, goodsType: types.above80, payType: 'ZL', payCityPrice: '8000元/吨' }
  return { outId, goodsPayPrice, priceInfo: [{ ...line, goodsWeigth, goodsPayPrice }], ...more }
}

it('takes an order from its receipt to the confirmation, with the stock and the debt of both sides', async () => {
  const outId = orders.fromCentre
  const before = Number(await stockOf(companies.provider, types.above80))
  const send = (tonnes: number, hkAmount: number) =>
    as('provider', 'confirmReceiverOutOrder', receipt(outId, tonnes, 8008, { hkAmount }))
  // The sender has 1.001 t in stock and owes 2000, so both calls go just over a limit: 1.002 t,
  // then a repayment of 2000.01.
  expect((await send(1.002, 300)).message).toContain('可用库存不足')
  expect((await send(1.001, 2000.01)).message).toContain('回款金额')
  // The sender cannot confirm before a receipt exists, and the credit read next shows that the
  // refused calls changed nothing.
  expect((await as('otherCentre', 'confirmOutOrderInfo', { outId })).status).toBe(500)
  expect(await creditOf(companies.otherCentre, companies.provider)).toEqual({ usable: 8000, owed: 2000 })

  expect((await send(1.001, 300)).data).toMatchObject({ orderId: outId, count_zl: 1.001 })
  // A receipt counts once. Taken twice, it would lower stock and debt twice.
  expect((await send(1.001, 300)).status).toBe(500)
  // State 15 is received but not confirmed, so the actual total is still blank; confirming fills
  // it in and moves the order to 30.
  expect(await read(outId)).toMatchObject({
    order: { outStatus: 15, hkAmount: 300, outTotalActualPrice: '' },
    goodsList: [{ og_goods_weight: 1.001, og_goods_price: '8008.00', og_goods_num: 3 }],
  })
  // The repayment of 300 turns debt into usable credit: 8000 + 300 and 2000 - 300.
  expect(await creditOf(companies.otherCentre, companies.provider)).toEqual({ usable: 8300, owed: 1700 })
  expect(await stockOf(companies.otherCentre, types.above80)).toBe(0)

  // The provider wrote the receipt, so the confirmation has to come from the other side.
  expect((await as('provider', 'confirmOutOrderInfo', { outId })).status).toBe(500)
  await as('otherCentre', 'confirmOutOrderInfo', { outId })
  expect((await read(outId)).order).toMatchObject({
    outStatus: 30,
    outTotalActualWeight: 1.001,
    outTotalActualPrice: 8008,
  })
  // The weights are added as floating-point numbers, so the sum is compared to six decimals.
  expect(await stockOf(companies.provider, types.above80)).toBeCloseTo(before + 1.001, 6)
})

// Each row gives the account, the sample order, the type it sends and the state the order must end
// in. Rows run as separate tests with a new practice, so reusing an order in several rows is fine.
it.each<[Who, keyof typeof orders, string, number]>([
  ['provider', 'everyMode', '3', 5],
  ['shop', 'everyMode', '3', 10],
  ['provider', 'received', '3', 15],
  ['provider', 'everyMode', '1', 10],
  ['shop', 'everyMode', '-1', -10],
  ['shop', 'refused', '-1', -10],
  ['shop', 'received', '-1', 15],
  ['shop', 'tradeInDelivered', '-1', 10],
  ['provider', 'everyMode', '-1', 10],
  ['provider', 'received', '-1', -10],
  ['provider', 'paid', '-1', 30],
  ['outlet', 'everyMode', '-1', 10],
  ['shop', 'fromCarOwner', '-1', -10],
  ['manager', 'everyMode', '', -10],
  ['manager', 'received', '', -10],
  ['manager', 'refused', '', 5],
  ['manager', 'fromCarOwner', '', -10],
])('%s ends the order %s with type "%s": state %i', async (who, name, type, state) => {
  const outId = orders[name]
  const before = (await read(outId)).order.outStatus
  const path = who === 'manager' ? 'managerCancleOutOrder' : 'cancleOutOrderStatus'
  const { status } = await as(who, path, { outId, type, managerId: users.manager })
  // There is no column for refusals: if the expected state is the one the order already had, the
  // call must answer 500, otherwise 200.
  expect([status, (await read(outId)).order.outStatus]).toEqual([state === before ? 500 : 200, state])
})

it('gives back what a voided order took', async () => {
  // Only 0.9 t of the 1.001 t are received here, yet voiding must bring back the full stock of
  // both types and undo the repayment of 300.
  await as('provider', 'confirmReceiverOutOrder', receipt(orders.fromCentre, 0.9, 7200, { hkAmount: 300 }))
  await as('provider', 'cancleOutOrderStatus', { outId: orders.fromCentre, type: '-1' })
  expect(await stockOf(companies.otherCentre, types.above80)).toBe(1.001)
  expect(await stockOf(companies.otherCentre, types.below80)).toBe(0.32)
  expect(await creditOf(companies.otherCentre, companies.provider)).toEqual({ usable: 8000, owed: 2000 })

  const outId = orders.fromCarOwner
  await as('shop', 'confirmReceiverOutOrder', receipt(outId, 0.0175, 140))
  // An order from a car owner reaches 30 with the receipt alone. Voiding it afterwards must also
  // cancel its payment order and take the batteries out of the shop's stock again.
  expect((await read(outId)).order.outStatus).toBe(30)
  await as('shop', 'cancleOutOrderStatus', { outId, type: '-1' })
  expect((await read(outId)).receivingOrder.order_status).toBe(-1)
  expect(await creditOf(companies.shop, companies.provider)).toEqual({ usable: 4640, owed: 360 })
  expect(await stockOf(companies.shop, types.above80)).toBe(0)
})

it('wants a check-in for campaign cards, and keeps the used ones with their reward', async () => {
  const sent = receipt(orders.withCards, 0.08, 640)
  // The message asks for the check-in, and the refused receipt leaves the order open, so the same
  // one passes once photos and position are added.
  expect((await as('provider', 'confirmReceiverOutOrder', sent)).message).toContain('打卡')
  const checkIn = { xsdjImg: '1,2', zfpzImg: '3', qdLat: '30.6', qdLng: '114.3', qdAdder: '解放大道' }
  await as('provider', 'confirmReceiverOutOrder', { ...sent, ...checkIn })
  const { order, warrantyList } = await read(orders.withCards)
  expect(order).toMatchObject({ ...checkIn, krqPrice: 16 })
  // No repayment was sent, so the order must not show one, not even 0.
  expect(order.hkAmount).toBeUndefined()
  expect(warrantyList).toHaveLength(2)
})

it('lets a factory pay for a transfer point within its credit, and counts a split line once', async () => {
  const outId = orders.withCoupons
  // One delivery of 3 t, split into 2 t and 1 t by status. Both parts repeat the price of the
  // whole, 3 x 8900 = 26700, and the count of 72, so adding them up would double both.
  const line = { goodsType: types.above80, goodsPrice: '26700.00', payCityPrice: '8900', goodsCount: 72 }
  const goodsInfo = [
    { ...line, goodsWeigth: 2, status: 2 },
    { ...line, goodsWeigth: 1, status: 1 },
  ]
  const payee = { payCompany: '骏途', payUser: '陈建波', payBank: '汉江银行', payBankNo: '123' }
  const send = (edPrice: number) =>
    as('transferPoint', 'confirmOutOrderJZZYD', {
      outId,
      goodsInfo,
      edInfo: [{ edGcId: companies.plant, edPrice, ...payee }],
    })
  // The credit is 20000: one cent more is refused, and paying 15000 leaves the 5000 checked below.
  expect((await send(20000.01)).message).toBe('工厂可用额度不足')
  expect((await send(15000)).status).toBe(200)

  expect((await as('transferPoint', 'queryOutOrderGoodInfo', { outId })).data).toMatchObject({
    receivingOrder: { order_status: 1, amount: 15000 },
    goodsListInfo: [{ goodsWeight: 3, txjWeight: 2, opgCityPrice: 8900 }],
    cashCoupon: { occWeight: 2, usedWeight: 2 },
  })
  expect((await creditOf(companies.transferPoint, companies.plant)).usable).toBe(5000)
  // The bank details of the last payment are kept for the company, so they can be offered next
  // time.
  expect(
    (await as('transferPoint', 'queryLastReceivingOrder', { recordId: companies.provider })).data.pay_bank_no,
  ).toBe('123')
  // Once a payment order exists, the order can no longer be withdrawn.
  expect((await as('transferPoint', 'delectOutOrderJZZYD', { outId, type: '-1' })).message).toContain('付款单')
  await as('centre', 'confirmOutOrderInfo', { outId })
  expect((await read(outId)).order.outTotalActualPrice).toBe(26700)
})

it('sells a battery once, at the prices of the buyer, and frees those that an edit drops', async () => {
  // Counts the shop's unsold batteries by type, in the order the server lists them.
  const free = async () =>
    (await rows('shop', 'goodsAppController/queryGoodsTotalByRecord', { showType: 1, goodsStatus: 10 })).map(
      row => row.totalNum,
    )
  const sell = (ids: string[], more = {}) =>
    as('shop', 'addOutOrder', {
      buyRecordId: companies.provider,
      yjTotalNum: ids.length,
      orderId: '',
      goodsInfo: ids.map(goodsId => ({ goodsId })),
      ...more,
    })
  // The message names the type because this buyer cannot take it at a price of its own.
  expect((await sell(['950005'], { buyRecordId: companies.otherCentre })).message).toContain(types.below80)
  expect((await sell(['950006'])).status).toBe(500)
  const orderId = String((await sell(['950001', '950005'])).data.orderId)
  expect(await free()).toEqual([1, 2])
  expect((await sell(['950005'])).status).toBe(500)

  // With an orderId the call replaces the order's batteries: 950005 stays although it is already
  // sold, and 950001 becomes free, so [1, 2] turns into [2, 2].
  await sell(['950005'], { orderId })
  expect(await free()).toEqual([2, 2])
  // 0.0123 t x 8350 yuan = 102.705, rounded to 102.71.
  expect((await read(orderId)).goodsList).toMatchObject([
    { og_goods_weight: 0.0123, og_price: '8350元/吨', og_goods_price: '102.71' },
  ])
  expect((await rows('centre', 'queryOrderList', { type: '2', outStatus: 10, page: 1, limit: 10 }))[0].outId).toBe(
    orderId,
  )
  await as('shop', 'delectOutOrderJZZYD', { outId: orderId, type: '-1' })
  expect(await free()).toEqual([2, 3])
})

it('keeps the prices of the day before for buyers and sellers until the manager publishes', async () => {
  const prices = async (who: Who, fields: object) =>
    (await rows(who, 'BaseRecordInfoService/queryRecordPriceList', fields)).map(row => row.gpPrice)
  const own = { queryType: '2', managerUserId: users.manager, gpUserType: 0 }
  const ofShop = () => prices('shop', { queryType: '6', recordId: companies.shop, gpEffectiveStatus: 1 })
  // The manager has published nothing for today, while the shop still gets four earlier prices.
  expect(await prices('manager', { ...own, gpEffectiveStatus: 1 })).toEqual([])
  expect(await ofShop()).toEqual([8350, 2.1, 4.5, 18])

  const save = (price: string) =>
    as('manager', 'BaseRecordInfoService/udpateRecordPrice', {
      recordId: 0,
      userType: '2',
      priceInfo: [{ typeId: 0, typeName: '全部类型', priceType: 'ZL', price }],
    })
  // A comma is not accepted in a price. The refused call must not count as publishing.
  expect((await save('12,5')).status).toBe(500)
  await save('8100')
  // One price for all types replaces the whole earlier list for the shop; the four old prices are
  // not mixed in.
  expect(await ofShop()).toEqual([8100])
  expect(await prices('manager', { ...own, gpEffectiveStatus: 1 })).toEqual([8100])
  expect(await prices('manager', { ...own, gpEffectiveDate: dayText(1) })).toHaveLength(8)
})
