import { afterEach, expect, test } from 'vitest'
import { globalData } from '@/app/globalData'
import { clearHandOvers } from '@/common/navigation/handOver'
import { oldBatteryOrderId, oldBatteryBuyerId, startPurchase, buyingShopId } from '@/common/trade/purchase'
import { openStep } from '@/home/roleHome/targets'
import { confirmBuyer } from '@/sfa/cart/buyer'
import { brandIndex } from '@/sfa/catalogue/brands'
import { centred, dragged, fitted, pinched, pixelsOf, released } from '@/sfa/vin/placement'
import { forgetHistory, rememberKeyword, searchHistory } from '@/sfa/goods/keyword'

afterEach(clearHandOvers)

test.each([
  // shop, address, then: whose cart, whose addresses, whose order
  ['', { type: '0' }, ['user', 'dealer', 'dealer']],
  ['shop', { type: '0' }, ['shop', 'shop', 'shop']],
  ['shop', { type: '2', dealerId: 'named' }, ['named', 'named', 'named']],
  ['', { type: '6', dealerId: 'named' }, ['named', 'named', 'named']],
  ['', { type: '6', dealerId: '' }, ['user', 'dealer', 'dealer']],
  ['', { type: '3', dealerId: 'named' }, ['user', 'dealer', 'named']],
])('who buys on the confirm page: shop "%s", %o', (shop, query, ids) => {
  globalData.salesAccount = { userId: 'user', userRecordId: 'dealer' }
  startPurchase({ zdsuserRecordId: shop })
  const { cart, dealer, order } = confirmBuyer(query)
  expect([cart, dealer, order]).toEqual(ids)
})

test.each(['/sfa/pages/orderTrack/cgxd', '/activity/oldForNew/zds'] as const)(
  'a purchase from the home is the own one: %s',
  open => {
    startPurchase({ zdsuserRecordId: '1', listoutId: '2', outRecycleNetworkId: '3' })
    openStep({ openPage() {}, replacePage() {}, restartAt() {}, leave() {}, leaveTo() {}, leavePast() {} }, { open })
    expect([buyingShopId.get(), oldBatteryOrderId.get(), oldBatteryBuyerId.get()]).toEqual(['', '', ''])
  },
)

test('the history holds ten distinct words, the newest first', () => {
  forgetHistory()
  for (const word of 'abcdefghij') rememberKeyword(word)
  rememberKeyword('c')
  rememberKeyword('')
  expect(searchHistory().join('')).toBe('cjihgfedba')
  rememberKeyword('k')
  expect(searchHistory().join('')).toBe('kcjihgfedb')
  rememberKeyword('x,y')
  expect(searchHistory().slice(0, 3)).toEqual(['x', 'y', 'k'])
})

test('brands are grouped by their letter behind the popular ones', () => {
  const [one, other] = ['D', 'A'].map(letter => ({ cm_brand: letter, cm_brand_letter: letter }))
  const index = brandIndex([
    { key: '全部', list: [one, other] },
    { key: '热门', list: [one] },
  ])
  expect(index.map(({ title, brands }) => [title, ...brands.map(brand => brand.id)])).toEqual([
    ['热门', 'popular 0'],
    ['A', 'A1'],
    ['D', 'D0'],
  ])
})

const area = { width: 375, height: 597 }
const box = centred({ width: pixelsOf('660rpx', 375), height: pixelsOf('200rpx', 375) }, area)
const portrait = fitted({ width: 3000, height: 4000 }, box, area)
const landscape = fitted({ width: 4000, height: 3000 }, box, area)

test('a picture starts in the middle of the crop box', () => {
  expect(box).toEqual({ width: 330, height: 100, left: 22, top: 248 })
  expect(portrait).toEqual({ width: 330, height: 440, left: 22, top: 78, scale: 1 })
  expect(landscape).toEqual({ width: 133, height: 100, left: 121, top: 248, scale: 1 })
})

test.each([
  ['sideways', portrait, dragged(portrait, -40, 30), { left: 22, top: 108 }],
  ['too far up', portrait, { ...portrait, top: -200 }, { top: -92 }],
  ['too far down', portrait, { ...portrait, top: 300 }, { top: 248 }],
  ['a jump', portrait, dragged(portrait, 0, 100), { top: 78 }],
  ['a flat one up', landscape, dragged(landscape, 0, -50), { top: 248 }],
  ['shrunk', portrait, pinched(dragged(portrait, 30, 0), -100, 0.3, 4), { scale: 1, left: 22 }],
  ['enlarged', portrait, pinched(dragged(portrait, 30, 0), 200, 0.3, 4), { scale: 2, left: 52 }],
  ['past the largest scale', portrait, pinched({ ...portrait, scale: 3.9 }, 40, 0.3, 4), { scale: 3.9 }],
])('where a picture stays when the fingers lift: %s', (_how, start, moved, ends) => {
  expect(released(moved, start, box)).toMatchObject(ends)
})
