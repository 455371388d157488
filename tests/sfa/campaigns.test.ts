import { settings } from '@/app/settings'
import { expect, onTestFinished, test } from 'vitest'
import { countdownParts } from '@/common/values/countdown'
import { serverTime } from '@/common/values/dates'
import { groupGoods, percentOf } from '@/sfa/promotions/campaign/rules'
import { couponHints } from '@/sfa/promotions/coupon/hints'
import { scannedAddress } from '@/sfa/promotions/home/rules'
import { begunCampaigns, campaignFigures } from '@/sfa/promotions/tradeIn/campaigns'
import { brandOf, themeOf } from '@/sfa/promotions/tradeIn/theme'

test.each([
  [((3 * 24 + 4) * 60 + 5) * 60_000 + 999, '3 04 76 05 00'],
  [59_000, '0 00 00 00 59'],
  [-1, '0 00 00 00 00'],
  [NaN, '0 00 00 00 00'],
])('%d ms read as days, hours, all hours, minutes and seconds: %s', (left, shown) => {
  expect(Object.values(countdownParts(left)).join(' ')).toBe(shown)
})

test('the coupon hints follow the two campaigns', () => {
  const yd = { pz_qt_count: '10', qt_xd_count: '12', pz_fqt_count: 5, fqt_xd_count: null }
  const usedUp = { pz_qt_count: 3, qt_xd_count: '3' }
  expect(couponHints({ yd, yjhx: '' })).toEqual({ remainders: '优店券活动：启停还剩-2只，非启停剩余5只', tradeIn: '' })
  expect(couponHints({ yd, yjhx: { id: 7 } }).tradeIn).toMatch(/才可享受双重活动奖励哦！$/)
  expect(couponHints({ yd: usedUp, yjhx: { id: 7 } })).toEqual({
    remainders: '',
    tradeIn: expect.stringMatching(/才可享受该活动奖励$/),
  })
  expect(couponHints({ yd: null, yjhx: { id: '0' } })).toEqual({ remainders: '', tradeIn: '' })
})

test('campaigns that have not begun are dropped, ended ones marked', () => {
  const campaign = (id: number, from: number, to: number) => ({
    id,
    start_time: `2026-05-${from} 00:00:00`,
    end_time: `2026-05-${to} 23:59:59`,
  })
  const rows = [campaign(1, 16, 20), campaign(2, 17, 20), campaign(3, 10, 14), campaign(4, 15, 15)]
  expect(begunCampaigns(rows, serverTime('2026-05-15 12:00:00'))).toMatchObject([
    { id: 3, ended: true },
    { id: 4, ended: false },
  ])
})

test('what a terminal gave back does not count as bought', () => {
  const zdsList = [
    { goods_count: '12', sh_count: '2', ps_num: '7' },
    { goods_count: 3, sh_count: null, ps_num: '' },
  ]
  expect(campaignFigures({ actGoodsList: '', zdsList })).toMatchObject({ bought: 13, delivered: 7, models: '' })
})

test('a missing theme, and a brand without one, look like Karsto', () => {
  const looks = [undefined, {}, brandOf('Brenlo')?.theme, brandOf('ZV')?.theme].map(theme => themeOf(theme).type)
  expect(looks).toEqual(['Karsto', 'Karsto', 'Karsto', 'ZV'])
})

test('the home campaign: progress and classes of goods', () => {
  expect([3, '0', null].map(actCount => percentOf({ saledCount: '2', actCount }))).toEqual(['66.7', '0', '0'])
  const rows = ['L2/H', '60/L', '55D23', 'L2/A', '45/R'].map(goodsSku => ({ goodsSku }))
  expect(groupGoods(rows).map(([name, goods]) => `${name}:${goods.length}`)).toEqual([
    '45:1',
    '60:1',
    'L2:2',
    '55D23:1',
  ])
})

const warranty = `${settings.orderBase}app/electronicWarranty/warranty_index.jsp`
test.each([
  ['http://label.example/?s=A1&p=M?more', `${warranty}?s=A1&p=M&did=a%26b&businessType=3&app=112`],
  ['http://label.example/', `${warranty}?&did=a%26b&businessType=3&app=112`],
  ['https://other.example/app/page?x=1', undefined],
  ['O_920001', undefined],
])('a member who scans %s', (text, address) => expect(scannedAddress(text, 'a&b')).toBe(address))

test('a scanned address opens only what the browser finds among the order server’s pages', () => {
  const { orderBase } = settings
  onTestFinished(() => void (settings.orderBase = orderBase))
  settings.orderBase = 'https://velmora.example/order/'
  const opens = (path: string) => Boolean(scannedAddress(settings.orderBase + path))
  expect(opens('cshop/index.jsp?id=1')).toBe(true)
  for (const path of [
    'app/../ImgBase/a.html',
    'app/%2e%2E/../battery/a.html',
    'app/..\\ImgBase/a.html',
    'application/a.html',
  ])
    expect.soft(opens(path), path).toBe(false)
})
