import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { globalData, resetGlobalData } from '@/app/globalData'
import { takeMenus } from '@/common/session/menus'
import type { LoginReply } from '@/common/session/records'
import { http, NetworkError } from '@/platform/http'

const send = http.send
const cloud = { user_id: '1', user_type: '1', d_id: '2', d_status: '1', d_audit_status: '3', d_level: '15' }
const tags = (tag: string, ...names: string[]) => ({ menu_tag: tag, sub_menu: names.map(menu_tag => ({ menu_tag })) })
const titles = (list?: { title1?: string; text?: string }[]) => list?.map(entry => entry.title1 ?? entry.text).join()

function session(userType: string, more: Partial<LoginReply> = {}) {
  globalData.loginReply = { user: { userId: '9', userType }, sysPlatform: {}, ...more } as LoginReply
}

beforeEach(() => {
  vi.stubGlobal('navigator', { onLine: true })
  http.send = async ({ url }) => ({
    status: 200,
    text: JSON.stringify({ status: 200, data: url.includes('queryBaseUserInfoById') ? { authAuditStatus: '1' } : [] }),
    header: () => null,
  })
})
afterEach(() => {
  http.send = send
  resetGlobalData()
  vi.unstubAllGlobals()
})

test('a shop: its tabs and boxes, the certified-shop box first once its state is known', async () => {
  session('ZDS', { isJxs: 1 })
  takeMenus([tags('WD', 'JBXX', 'NOWHERE'), tags('XDCCG', 'V7HD', 'CGXD'), tags('HSZX', 'HSJG'), tags('SY', 'CGXD')])
  expect(titles(globalData.tabs)).toBe('首页,消息,分销商,我的')
  expect(globalData.tabs!.map(tab => tab.active)).toEqual([true, false, false, false])
  expect(titles(globalData.topBoxes)).toBe('扫一扫,车型适配')
  expect(titles(globalData.newBatteryBoxes)).toBe('采购下单')
  expect(globalData).toMatchObject({ recyclingBoxes: [], publishesPrices: true })
  expect(titles(globalData.ownBoxes)).toBe('基本信息')
  await vi.waitFor(() => expect(titles(globalData.ownBoxes)).toBe('认证店管理,基本信息'))
  expect(globalData.isCampaignCity).toBe(false)
})

test.each([
  ['2', '', 'FWS', false],
  ['2', '1', 'FWS', true],
  ['2', '1', 'ZDS', false],
  ['1', '', 'ZDS', true],
])(
  'a transfer point %s with company prices "%s" as %s publishes prices: %s',
  async (userIsJzzyd, fbjg, userType, holds) => {
    session(userType, { userIsJzzyd, fbjg })
    takeMenus([tags('HSZX', 'HSJGJZZYD')])
    expect(globalData.publishesPrices).toBe(holds)
  },
)

test.each([
  [{ qorda: cloud }, '配送单,车型适配,结算对账'],
  [{ qorda: { ...cloud, d_level: '13' } }, '配送单,结算对账,车型适配,下级终端商'],
  [{ qorda: { ...cloud, d_level: '14' } }, ''],
  [{ qorda: { ...cloud, d_audit_status: '2' } }, ''],
  [{ qorda_yg: { ...cloud, d_status: '0' }, qorda: cloud }, ''],
  [{ qorda_yg: cloud, qorda: { ...cloud, d_id: '3' } }, '配送单,车型适配,结算对账'],
])('order-cloud account %#', async (sysPlatform, boxes) => {
  session('FWS', { sysPlatform })
  takeMenus([])
  expect(titles(globalData.cloudBoxes)).toBe(boxes)
})

test('an employee acts for its employer, and the manager has boxes of its own', async () => {
  const pUser = { userId: '1', userType: 'FWS' } as LoginReply['user']
  session('YG', { pUser })
  takeMenus([])
  expect(globalData.actsForEmployer).toBe(true)
  expect(globalData.loginReply).toMatchObject({ user: pUser, YGuser: { userId: '9' } })
  expect(titles(globalData.tabs)).toBe('首页')

  session('YWJL', { sysPlatform: 'YWJL' })
  takeMenus([tags('ZDS'), tags('SYTOP', 'SJD')])
  expect(titles(globalData.tabs)).toBe('首页,消息,我的')
  expect(titles(globalData.topBoxes)).toBe('扫一扫,旧电订单,收旧电,车型适配')
  expect(titles(globalData.cloudBoxes)).toBe('配送跟踪,售后单')
})

test('the menus and the account stand at once when no answer comes, and the campaign stays unknown', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  http.send = () => Promise.reject(new NetworkError('x'))
  session('ZDS', { sysPlatform: { qorda: cloud } })
  takeMenus([tags('XDCCG', 'CGXD'), tags('WD', 'JBXX')])
  expect(titles(globalData.newBatteryBoxes)).toBe('采购下单')
  expect(globalData.cloudAccount).toEqual(cloud)
  expect(titles(globalData.ownBoxes)).toBe('基本信息')
  await new Promise(setImmediate)
  expect(globalData.isCampaignCity).toBeUndefined()
  vi.mocked(console.warn).mockRestore()
})
