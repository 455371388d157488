/*
 * Checks the practice server itself: log-in, tokens, registration, stored pictures, unanswered
 * calls and the page that signs an account in. Requests go through the app's request layer into
 * `practice.send`, while pages and pictures are fetched directly with `practice.answer`. The
 * console is mocked because the practice prints log-in codes and reports there, and the tests read
 * them back.
 */
import { settings } from '@/app/settings'
import { beforeEach, expect, it, vi } from 'vitest'
import { callOrderServer, requests } from '@/common/requests/backend'
import { dataOf } from '@/common/requests/reply'
import type { AccountChoice, LoginReply, SalesUserDetail } from '@/common/session/records'
import { http } from '@/platform/http'
import { areaFiles } from '../../practice/index'
import { createPractice, ok, type Practice } from '../../practice/practice'
import { ask } from './ask'

let practice: Practice
const phone = '13800000001'
const provider = '100101'

beforeEach(() => {
  // Adds an endpoint that just answers ok, so the token check can be tested without the rules of a
  // real one.
  practice = createPractice({ ...areaFiles, own: { title: '', endpoints: { 'battery own/records': () => ok() } } })
  http.send = practice.send
  // `requests` outlives a test, so a token or cookie left by one would let the next pass for the
  // wrong reason.
  requests.setToken('')
  requests.clearSalesCookie()
  vi.spyOn(console, 'log').mockReset().mockReturnValue()
  vi.spyOn(console, 'error').mockReset().mockReturnValue()
})

/**
 * The reply has another shape when several accounts share the number, so the caller can name the
 * type.
 */
const logIn = <Data = LoginReply>(fields: { phone?: string; code?: string; loginToken?: string }) =>
  ask<Data>('appUserService/login', { phone: '', code: '', loginToken: '', ...fields })

it('logs in with the code that was sent, and then with the token', async () => {
  expect(await logIn({ phone, code: '000000' })).toMatchObject({ status: 500, message: '验证码错误' })
  await ask('loginService/getVerifyCode', { type: 'vlm_verifyCode_login', mobile: phone })
  // The code is found only in the console output, which must not contain the phone number.
  const printed = vi.mocked(console.log).mock.calls.join()
  expect(printed).not.toContain(phone)

  const reply = await logIn({ phone, code: printed.match(/\d{6}/)![0] })
  expect(reply).toMatchObject({ status: 200, data: { userStatus: '2', user: { userId: provider, userType: 'FWS' } } })
  // Logging in by token has to give the same reply, token included, so the app can use either way
  // alike.
  expect(await logIn({ loginToken: reply.data.loginToken })).toEqual(reply)
  expect((await logIn({ loginToken: 'login-1' })).status).toBe(500)
})

it('lets choose where several accounts share a phone number', async () => {
  const { status, data } = await logIn<AccountChoice[]>({ phone: '13800000011', code: '888888' })
  // Status 201 says that the data is a list of accounts to choose from and nobody is logged in
  // yet.
  expect(status).toBe(201)
  expect(data.map(({ userType }) => userType)).toEqual(['FWS', 'ZDS', 'BFYWY'])
  const chosen = await ask<LoginReply>('appUserService/chooseUser', { userId: data[1].userId })
  expect(chosen.data.user.recordName).toBe(data[1].recordName)
})

it('refuses a call for a user whose token is missing', async () => {
  const statusFor = async (fields: object) => (await ask('own/records', { ...fields })).status
  expect(await statusFor({ userId: provider })).toBe(500)
  // A sales rep has no token, and may ask about a shop that has one.
  expect(await statusFor({ operationUserId: '100401', userId: '100201' })).toBe(200)
  // The status check of a log-in leaves before the token is set.
  expect((await ask('appUserService/queryBaseUserInfoById', { userId: provider })).status).toBe(200)
  // The token for later calls comes inside the log-in reply, under the battery platform.
  const { data } = await logIn<{ sysPlatform: { battery: { token: string } } }>({ phone, code: '888888' })
  requests.setToken(data.sysPlatform.battery.token)
  expect(await statusFor({ userId: provider })).toBe(200)
})

it('takes a registration, lets the shop log in, and keeps its phone number unique', async () => {
  // As the userId is '0', `save` creates a shop unless a test passes the id it got back.
  const shop = {
    userId: '0',
    userType: 'ZDS',
    userPid: provider,
    userRecordName: '新洲区永兴汽修',
    userContactName: '田永兴',
    userContactPhone: '13900000001',
    userAreaId: '420117',
    userDoorImgId: '10001',
    userBusiness: 'XDXS,DSWD',
    wdCompanyName: '永兴汽修',
    wdLevel: '13',
    userAuditStatus: '1',
  }
  const save = (fields: object) => ask<{ userId: string }>('appUserService/save', { ...shop, ...fields })
  expect((await save({ mobileVerifyCode: '' })).message).toBe('验证码错误')
  const { userId } = (await save({ mobileVerifyCode: '888888' })).data

  const { data } = await logIn({ phone: shop.userContactPhone, code: '888888' })
  expect(data).toMatchObject({
    userStatus: '1',
    user: { userId, recordName: shop.userRecordName },
    provinceName: '湖北省',
  })
  // The wd fields of the form come back as a separate record with names of its own.
  expect(data.sysPlatform).toMatchObject({ qorda: { d_level: '13', d_audit_status: '2' } })

  const check = async (id: string, userPhone: string) =>
    (await ask('appUserService/checkUserPhone', { userId: id, userPhone })).status
  // The number is taken for a new shop and for another user, but a shop may keep its own.
  expect(await check('', shop.userContactPhone)).toBe(500)
  expect(await check(userId, phone)).toBe(500)
  expect(await check(userId, shop.userContactPhone)).toBe(200)
  expect((await save({ userContactPhone: phone })).message).toBe('手机号已存在')

  // With the id the same call edits the shop, and no code is needed.
  await save({ userId, userRecordName: '永兴汽修总店' })
  expect(practice.world.users.get(userId)?.record.userRecordName).toBe('永兴汽修总店')
})

it('answers addresses with one "/" behind the prefix and with two', async () => {
  for (const path of ['login/userInfo', '/login/userInfo'])
    expect(dataOf(await requests.sfa<SalesUserDetail>(path, { userId: '300101' }))?.listSub?.length).toBeGreaterThan(1)
  // The last request is the second call, so it shows that the cookie is sent along with the user's
  // id in it.
  expect(practice.requests.at(-1)?.headers['x-cookie']).toContain('practice-300101')
})

it('stores a picture and serves it back, each server its own', async () => {
  // The bytes 0 and 255 would be damaged if the picture were treated as text anywhere on its way.
  const picture = new Blob([new Uint8Array([137, 80, 78, 71, 0, 255])], { type: 'image/png' })
  const call = { sid: 'base.uploadfile', moduleFolder: 'baseUser', defaultAlbum: 1 }
  const { id, url } = await requests.uploadPhoto(picture, call)
  expect(url).toBe(`${settings.orderBase}ImgBase/sys/DownFileServlet?id=${id}`)
  const stored = await practice.answer(new Request(url!))
  expect(stored.headers.get('content-type')).toBe('image/png')
  expect(await stored.arrayBuffer()).toEqual(await picture.arrayBuffer())
  // Ids belong to the server that stored the picture, so this one is unknown at the recycling
  // address.
  const other = await practice.answer(new Request(`${settings.recycleBase}DownFileServlet?id=${id}`))
  expect(other.status).toBe(404)
})

it('reports what nobody answers, without what was sent', async () => {
  const reply = await callOrderServer('no.service', 'getIt', { mobile: phone })
  // A call without an endpoint gets a normal reply with an error code, so the app can handle it
  // like a failed request.
  expect(reply.biz.returnCode).toBe('-1')
  const report = vi.mocked(console.error).mock.calls.join()
  expect(report).toContain('order no.service/getIt')
  expect(report).not.toContain(phone)
})

it('signs an account in, whatever stands in the address', async () => {
  const page = '/home/pages/newHome?name=</script><script>alert(1)'
  const url = `http://localhost/practice/enter?as=manager&page=${encodeURIComponent(page)}`
  const text = await (await practice.answer(new Request(url))).text()
  // The match stops at the first closing tag. If the one in the page name were written out as it
  // is, the script would be cut short and could not be run below.
  const script = text.match(/<script>(.*?)<\/script>/s)![1]
  // Takes the place of a browser storage. Values stored with setItem land in `kept`, values
  // assigned as properties on the object itself; the two storages are checked in these two ways.
  const shelf = () => {
    const kept: Record<string, string> = {}
    return { kept, clear: vi.fn(), setItem: (key: string, value: string) => void (kept[key] = value) }
  }
  const [tab, phoneStorage, location] = [shelf(), shelf(), { replace: vi.fn() }]
  // The parameters hide the browser objects of the same names, so the script runs against the
  // substitutes.
  new Function('sessionStorage', 'localStorage', 'location', script)(tab, phoneStorage, location)
  expect(JSON.parse(tab.kept.session).reply).toMatchObject({ sysPlatform: 'YWJL', user: { userType: 'YWJL' } })
  expect(phoneStorage).toMatchObject({ mobile: '13800000004', loginTokenPartner: 'login-100301' })
  expect(location.replace).toHaveBeenCalledWith('/#' + page)
})
