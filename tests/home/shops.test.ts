import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Navigation } from '@/app/page'
import { openPage, replacePage, restartAt, topPage } from '@/app/stack'
import { clearHandOvers } from '@/common/navigation/handOver'
import { openedUserId } from '@/common/trade/masterRecord'
import { oldBatteryOrderId, startPurchase, buyingShopId } from '@/common/trade/purchase'
import { allShops, fieldsOf, noSearch, searchFields } from '@/home/shops/filters'
import { recentDays } from '@/common/values/dates'
import { openCampaignOrder, openCouponOrder, openOrder } from '@/home/shops/orderFor'
import { stateLabel } from '@/sfa/orders/texts'

beforeEach(() => vi.useFakeTimers({ now: new Date(2025, 2, 3, 0, 30) }))
afterEach(() => {
  vi.useRealTimers()
  clearHandOvers()
})

test('days are asked for once they are chosen', () => {
  const daysFor = (choice: '0' | '7' | '') => {
    const chosen = { ...allShops(), days: recentDays(choice) }
    const { startAddTime, endAddTime } = fieldsOf(searchFields({ ...noSearch(), chosen }, {}))
    return [startAddTime, endAddTime]
  }
  expect(daysFor('7')).toEqual(['2025-02-24 00:00:00', '2025-03-03 23:59:59'])
  expect(daysFor('0')).toEqual(['2025-03-03 00:00:00', '2025-03-03 23:59:59'])
  expect(daysFor('')).toEqual(['', ''])
})

const navigation: Navigation = { openPage, replacePage, restartAt, leave() {}, leaveTo() {}, leavePast() {} }
const shop = { user_id: '7', sfa_user_id: '37' }
const list = '/pages/zdsList/zdsList'

test.each([
  ['goods', () => openOrder(navigation, 'goods', {}, shop), 'sfa/pages/placeOrder/placeOrder', {}],
  [
    'air conditioner',
    () => openOrder(navigation, 'goods', { zckt: '1' }, shop),
    'sfa/pages/placeOrder/placeOrder',
    { zckt: '1' },
  ],
  ['scan', () => openOrder(navigation, 'scan', { zckt: '1' }, shop), 'sfa/pages/placeOrder/orderDetail-code', {}],
  [
    'promotion',
    () => openCampaignOrder(navigation, { id: '5', act: '2' }, '7', '37'),
    'sfa/pages/placeOrder/placeOrderHd',
    { id: '5', userId: '7', dealerId: '37' },
  ],
  [
    'trade-in',
    () => openCampaignOrder(navigation, { id: '5', act: '5' }, '7', '37'),
    'activity/oldForNew/zds',
    { id: '5', userId: '7', dealerId: '37', act: '5', dkxd: '1' },
  ],
  [
    'coupons',
    () => openCouponOrder(navigation, shop),
    'sfa/pages/orderTrack/cgxd',
    { userId: '7', sfaUserId: '37', dkxd: '1' },
  ],
])('on behalf of a shop: %s', (_kind, order, path, query) => {
  restartAt(list)
  startPurchase({ zdsuserRecordId: '99', listoutId: '81' })
  order()
  expect(topPage()).toMatchObject({ path, query })
  if (path.match(/placeOrder$|code$/))
    expect([buyingShopId.get(), openedUserId.get(), oldBatteryOrderId.get()]).toEqual(['37', '7', ''])
  else expect([buyingShopId.get(), oldBatteryOrderId.get()]).toEqual(['', ''])
})

test('a shop that can not buy never turns into an own purchase', () => {
  restartAt(list)
  buyingShopId.set('99')
  openOrder(navigation, 'goods', {}, { user_id: '7' })
  openCampaignOrder(navigation, { id: '5' }, '7', '')
  openCouponOrder(navigation, { user_id: '7' })
  expect(topPage()?.path).toBe('pages/zdsList/zdsList')
  expect(buyingShopId.get()).toBe('99')
})

test.each([
  ['ZD_DELI', '10', '待接单'],
  ['MOBILE', 10, '待抢单'],
  ['ZD_DELI', -10, '已作废'],
  ['ZD_DELI', '99', ''],
])('a purchase %s in state %s: %s', (orderType, orderStatus, text) => {
  expect(stateLabel({ orderType, orderStatus }, 'profile')).toBe(text)
})
