import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { globalData, resetGlobalData } from '@/app/globalData'
import { requests } from '@/common/requests/backend'
import { http, NetworkError, type HttpReply, type HttpRequest } from '@/platform/http'

let sent: HttpRequest[]
let replies: Partial<HttpReply>[]
const send = http.send

beforeEach(() => {
  sent = []
  replies = []
  vi.stubGlobal('navigator', { onLine: true })
  http.send = async request => {
    sent.push(request)
    return { status: 200, text: '{"status":200}', header: () => null, ...replies.shift() }
  }
})
afterEach(() => {
  http.send = send
  requests.clearSalesCookie()
  resetGlobalData()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

test('the recycling backend gets the form, the token and the platform', async () => {
  await requests.doPostRecycle('a/b', { name: '张 三&', none: undefined, nil: null, ids: [1, 2] })
  expect(sent[0]).toMatchObject({
    method: 'POST',
    url: 'http://localhost/battery/a/b',
    body: 'name=%E5%BC%A0%20%E4%B8%89%26&none=&nil=&ids=1%2C2',
    headers: { 'content-type': 'application/x-www-form-urlencoded', token: '', sysPlatform: '' },
    timeout: 20000,
  })
  globalData.userToken = 'T1'
  globalData.userList = { token: 'T1', userId: '1', userCompanyId: '2', sysPlatform: 'SCZX' }
  await requests.doPostRecycle('a/b', { x: 1 }, 'get')
  expect(sent[1]).toMatchObject({ method: 'GET', url: 'http://localhost/battery/a/b?x=1', body: undefined })
  expect(sent[1].headers).toMatchObject({ token: 'T1', sysPlatform: 'SCZX' })
})

test('the order server gets its envelope', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(0.00042)
  await requests.doPost('control/BusinessServlet', { sid: 'dealer.frame.dealer', optCode: 'getOpenId', x: '1' })
  const form = new URLSearchParams(sent[0].body as string)
  expect([...form.keys()]).toEqual(['e', 'tok', 'd', 'sign'])
  const envelope = JSON.parse(form.get('d')!)
  expect(Object.keys(envelope).join()).toBe('bid,uid,cid,sid,stat,rmk,ver,token,dtype,biz')
  expect(envelope).toMatchObject({ stat: '0', ver: 1, dtype: '3', biz: { sid: 'dealer.frame.dealer', x: '1' } })
  expect(envelope.bid).toMatch(/^\d{14}00042$/)

  await requests.doPost2('control/BusinessServlet?1', { optCode: 'x' }, 'B', 'U', 'S')
  const second = new URLSearchParams(sent[1].body as string)
  expect([...second.keys()]).toEqual(['e', 'tok', 'd'])
  expect(JSON.parse(second.get('d')!)).toMatchObject({ bid: 'B', uid: 'U', sid: 'S', biz: { optCode: 'x' } })
})

test('the sales session lasts until a reply renews it or the user leaves', async () => {
  replies = [{ header: name => (name === 'x-set-cookie' ? 'J=1; Path=/' : null) }, {}, {}]
  await requests.doPostSfa('/login/userInfo')
  await requests.doGetSfa('a')
  await requests.doRequest('b')
  requests.clearSalesCookie()
  await requests.doRequest('c')
  expect(sent.map(({ headers }) => headers['x-cookie'])).toEqual(['', 'J=1; Path=/', 'J=1; Path=/', ''])
  expect(sent[0].url).toBe('http://localhost/sfa//login/userInfo')

  // The answer to somebody who has left by then.
  replies = [{ header: () => 'J=2' }]
  const late = requests.doPostSfa('d')
  requests.clearSalesCookie()
  await late
  await requests.doPostSfa('e')
  expect(sent.at(-1)!.headers['x-cookie']).toBe('')
})

test.each([
  ['a gateway page', async () => ({ status: 502, text: '<html>', header: () => null })],
  ['an empty answer', async () => ({ status: 200, text: 'null', header: () => null })],
  ['no answer', () => Promise.reject(new NetworkError('x'))],
])('%s is a lost network, told without the fields', async (_name, answer) => {
  const lines = vi.spyOn(console, 'warn').mockImplementation(() => {})
  http.send = answer
  await expect(requests.doGiftRequest('gift/x', { mobile: '13800000001' })).rejects.toBeInstanceOf(NetworkError)
  expect(lines.mock.calls).toEqual([['网络异常9999999 gift/x']])
})

test('an error of the backend is an answer', async () => {
  replies = [{ status: 500, text: '{"status":500,"message":"不行"}' }]
  expect(await requests.doPostOem('x')).toEqual({ status: 500, message: '不行' })
})
