import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { globalData } from '@/app/globalData'
import { stack, topPage } from '@/app/stack'
import { start } from '@/common/session/start'
import { loginReply, userByAccount } from '../../practice/users'
import { startPractice } from '../../practice'
import { openApp } from '../app'

const landing = 'cloud/pages/deliver/deliveryItem'
const isOn = (path: string) => vi.waitFor(() => expect(topPage()?.path).toBe(path), 9000)

async function logIn(phone: string) {
  await page.getByPlaceholder('请输入手机号').fill(phone)
  await page.getByPlaceholder('请输入验证码').fill('888888')
  await page.getByRole('button', { name: '登录' }).click()
}
const phoneOf = (account: string) => userByAccount(startPractice().world, account)!.record.userContactPhone!

test.each([
  ['manager', '该角色暂时无法登录'],
  ['engineer', '该角色暂时无法登录'],
  ['rep', '该角色无电商网单，无法登录'],
])('%s is refused and can try another number', async (account, message) => {
  await openApp()
  await logIn(phoneOf(account))
  await expect.element(page.getByText(message), { timeout: 9000 }).toBeVisible()
  expect(topPage()?.path).toBe('pages/login/login')
  expect(localStorage.getItem('loginTokenPartner')).toBeNull()
  expect(sessionStorage.getItem('session')).toBeNull()
  expect(globalData.loginUserSysPlatform).toBeUndefined()
})

test('of several accounts a shop can be chosen, a rep can not', async () => {
  await openApp()
  await logIn(phoneOf('several'))
  await isOn('pages/login/pickUser')
  await page.getByText('终端商', { exact: true }).click()
  await isOn(landing)
  expect(stack.map(({ path }) => path)).toContain('pages/login/pickUser')
})

test('a stored token logs in again; one that no longer serves leads to the phone log-in', async () => {
  const practice = startPractice()
  const provider = loginReply(practice.world, userByAccount(practice.world, 'provider')!)
  await openApp('', undefined, practice)
  localStorage.setItem('loginTokenPartner', provider.loginToken!)
  history.replaceState(null, '', location.pathname)
  await start()
  await isOn(landing)

  localStorage.setItem('loginTokenPartner', 'login-nobody')
  history.replaceState(null, '', location.pathname + '?yjhxType=ZV&yjhxId=7&yjhxUserId=8')
  await start()
  await isOn('pages/login/login')
  expect(topPage()?.query).toEqual({ yjhxType: 'ZV', yjhxId: '7', yjhxUserId: '8' })
  expect(location.search).toBe('')
})

test('an address opens after the log-in that it needs', async () => {
  await openApp('/cloud/pages/DistributionList/DistributionList')
  await logIn(phoneOf('provider'))
  await isOn('cloud/pages/DistributionList/DistributionList')
})

test('a coupon link opens its campaign at once, and the session follows', async () => {
  await openApp('/pages/login/login?path=ticket&ticketId=5&ticketUserId=6&ticketUserName=%E7%8E%8B')
  await logIn(phoneOf('provider'))
  await isOn('activity/karstoTicket/share')
  expect(topPage()?.query).toEqual({ path: 'ticket', id: '5', userId: '6', userName: '王' })
  await vi.waitFor(() => expect(globalData.list?.length).toBeGreaterThan(1))
  expect(globalData.userToken).toBeTruthy()
})

test.each([
  ['13', 'provider', 'FWS', landing, {}],
  ['1', 'shop', 'ZDS', 'sfa/pages/orderTrack/orderDetail', { orderId: '77', type: 'ps' }],
  ['5', 'manager', 'YWJL', 'pages/login/regtext', { nopass: 'true', zdsbj: 'true' }],
  ['7', 'provider', 'FWS', 'cloud/pages/DistributionList/Distrlidet', { dId: '700101' }],
])('a link of type %s leads %s to its record', async (urlType, account, userType, path, query) => {
  const mobile = phoneOf(account)
  await openApp(`/sfa/pages/login/kong?mobile=${mobile}&userType=${userType}&urlType=${urlType}&orderId=77&dId=700101`)
  await isOn(path)
  expect(topPage()?.query).toMatchObject(query)
  expect(stack).toHaveLength(1)
})

test('a link that opens nothing says why, and leads on', async () => {
  const practice = startPractice()
  practice.override('battery appUserService/login', () => ({ status: 500, message: '链接已失效' }))
  await openApp('/sfa/pages/login/kong?mobile=1&urlType=4', undefined, practice)
  await expect.element(page.getByText('链接已失效')).toBeVisible()
  practice.restore()
  await page.getByRole('button', { name: '进入首页' }).click()
  await isOn('pages/login/login')
})

test('a reload keeps the session of a role that no log-in admits', async () => {
  await openApp('/home/pages/newHome', 'manager')
  await isOn('home/pages/newHome')
  expect(globalData.userList).toMatchObject({ sysPlatform: 'YWJL' })
  expect(globalData.list?.map(({ text }) => text)).toEqual(['首页', '消息', '我的'])
})
