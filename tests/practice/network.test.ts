/*
 * Sends the requests behind a service provider's network through the app's own request layer and
 * checks what a practice server answers about shops, second-tier providers, pop-ups, photos and a
 * manager's jobs. A new practice takes over `http.send` before each test, so a change made by one
 * call is seen by the later calls of that test and is gone in the next. The token is kept in
 * `requests` and stands for the provider unless a test sets another. Small helpers read one record
 * through the shop list, the base record and the log-in.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { callOrderServer, requests } from '@/common/requests/backend'
import type { LoginReply } from '@/common/session/records'
import { http } from '@/platform/http'
import { startPractice } from '../../practice/index'
import { timeText, type Practice } from '../../practice/practice'
import { tokenOf } from '../../practice/users'
import { ask, type Row } from './ask'

let practice: Practice
/**
 * Accounts from the practice's sample data. The tests lean on how they are related: `lostShop`
 * starts out in the list of `provider`, where the filter isJH 3 finds it, and `largeProvider` has
 * 600 shops.
 */
const [provider, shop, lostShop, manager, largeProvider] = ['100101', '100201', '100202', '100301', '100131']

beforeEach(() => {
  // spyOn hands back the existing spy if the method is already spied on, so mockReset is needed to
  // drop the calls of the test before. The silent return value comes last because the reset would
  // remove it.
  vi.spyOn(console, 'log').mockReset().mockReturnValue()
  practice = startPractice()
  http.send = practice.send
  requests.setToken(tokenOf(provider))
})

const rows = async (path: string, fields: object) => (await ask<Row[]>(path, fields)).data
const names = (found: Row[]) => found.map(row => String(row.user_record_name))

/**
 * Sends the full set of fields with neutral values. `more` is spread last so that a filter
 * replaces its default, and the limit of 999 keeps even the 600 shops of `largeProvider` on one
 * page.
 */
const listOf = (operationUserId: string, more: object = {}) =>
  rows('appUserService/queryZdsListByApp', {
    operationUserId,
    userType: 'ZDS',
    searchKey: '',
    auditStatusList: '1,2,-2',
    saleTyleList: 'LS,PF',
    startAddTime: '',
    endAddTime: '',
    orderBy: '',
    page: 1,
    limit: 999,
    userLabel: '',
    isJH: '',
    ...more,
  })
/**
 * Gives undefined when the shop is not in that provider's list, which is how a test sees that a
 * shop has left it.
 */
const stateIn = async (operationUserId: string, userId: string) =>
  (await listOf(operationUserId)).find(row => row.user_id === userId)?.user_audit_status
const master = async (userId: string) => (await ask('appUserService/queryBaseUserInfoById', { userId })).data
/**
 * The practice takes the code 888888 without one having been requested first.
 */
const logIn = async (phone: string) =>
  (await ask<LoginReply>('appUserService/login', { phone, code: '888888', loginToken: '' })).data

it('takes a shop from the invitation to its review and back to a corrected registration', async () => {
  // The invitation address answers with a redirect to the start page, and the query with the
  // inviting provider must survive it.
  const invitation = await practice.answer(new Request(`http://localhost/order/vlm?toreg=true&pId=${provider}`))
  expect(invitation.headers.get('location')).toBe(`/?toreg=true&pId=${provider}`)
  const overview = await (await practice.answer(new Request('http://localhost/practice'))).text()
  // The overview is HTML, so the "&" of the address appears there as "&amp;".
  expect(overview).toContain(`/order/vlm?toreg=true&amp;pId=${provider}`)

  // The userId '0' asks for a new shop. The reply carries the real id, which the later correction
  // puts in place of the '0'.
  const form = {
    userId: '0',
    userType: 'ZDS',
    userPid: provider,
    userRecordName: '新洲区永兴汽修',
    userContactName: '田永兴',
    userContactPhone: '13900000001',
    mobileVerifyCode: '888888',
    userAreaId: '420117',
    userSaleType: 'LS',
    userDoorImgId: '9001',
    userLicenseImgId: '9002',
    userBusiness: 'XDXS',
    userAuditStatus: '1',
  }
  const { userId } = (await ask<{ userId: string }>('appUserService/save', form)).data
  const review = { userId, operationUserId: provider, failType: '', remark: '' }
  const failed = { type: '2', failType: '门头照片不清晰', remark: '看不到招牌' }
  // The order matters, as each step starts from the state the one before left: '1' waiting, '-2'
  // refused, '1' waiting again, '2' passed. The door photo has its own status, which goes '2',
  // '0', '1' along the way.
  const steps: [what: string, path: string, fields: object, state: string, record: object][] = [
    [
      'refused',
      'appUserService/review',
      { ...review, ...failed },
      '-2',
      { userAuditType: failed.failType, userAuditRemark: failed.remark, userDoorAuditStatus: '2' },
    ],
    [
      'corrected',
      'appUserService/save',
      { ...form, userId, userDoorImgId: '10001' },
      '1',
      { userDoorAuditStatus: '0' },
    ],
    ['passed', 'appUserService/review', { ...review, type: '1' }, '2', { isJh: 1, userDoorAuditStatus: '1' }],
  ]
  expect(await stateIn(provider, userId)).toBe('1')
  // After each step the same state has to show in the provider's list, in the base record and at
  // log-in. `what` names the failing step in the message.
  for (const [what, path, fields, state, record] of steps) {
    expect(await ask(path, { ...fields }), what).toMatchObject({ status: 200 })
    expect(await stateIn(provider, userId), what).toBe(state)
    expect(await master(userId), what).toMatchObject({ userAuditStatus: state, ...record })
    expect(await logIn(form.userContactPhone), what).toMatchObject({ userStatus: state })
  }
  // The shop has passed by now, so there is nothing left to review and a second verdict is turned
  // down.
  expect((await ask('appUserService/review', { ...review, type: '2' })).status).toBe(500)
})

it('gives a lost shop to a new superior, who lets it in again', async () => {
  const lost = async () => (await rows('appUserService/queryDjhZdsListByApp', {})).map(row => row.user_id)
  expect(await lost()).toContain(lostShop)
  // The new superior must be a provider: the id of a shop is refused with a message, and nothing
  // has moved when the valid call follows.
  const submit = (pUserId: string) => ask('appUserService/updatepUserId', { userId: lostShop, pUserId })
  expect((await submit(shop)).message).toBe('上级服务商不存在')
  expect((await submit(largeProvider)).status).toBe(200)
  // The shop leaves the old list at once and waits in the new one with state '1' until its new
  // superior reviews it.
  expect([await stateIn(provider, lostShop), await stateIn(largeProvider, lostShop)]).toEqual([undefined, '1'])

  await ask('appUserService/review', { userId: lostShop, type: '1', operationUserId: largeProvider })
  expect(await lost()).not.toContain(lostShop)
  expect((await logIn('13800000010')).user.isJh).toBe(1)
})

it('applies every filter of the shop list', async () => {
  // The day that lies `back` days ago, as 86,400,000 ms make one day; the first ten characters of
  // the time text are the date.
  const day = (back: number) => timeText(Date.now() - back * 86_400_000).slice(0, 10)
  // Covers whole days, from midnight of the first to the last second of today, so a shop added
  // earlier today still counts for since(0).
  const since = (back: number) => ({ startAddTime: `${day(back)} 00:00:00`, endAddTime: `${day(0)} 23:59:59` })
  const all = await listOf(provider)
  // Each filter names one shop it must keep and one it must remove. Checking both catches a filter
  // that is ignored as well as one that removes too much.
  const cases: [filter: object, shown: string, hidden: string][] = [
    [{ searchKey: '梁静' }, '100214', '100211'],
    [{ searchKey: '雄楚大道' }, '100214', '100211'],
    [{ auditStatusList: '1' }, '100211', '100214'],
    [{ auditStatusList: '-2,2' }, '100213', '100211'],
    [{ auditStatusList: '2,3', userStatus: 1, userBusiness: 'XDXS' }, '100214', '100219'],
    [{ userBusiness: 'XDXS' }, '100214', '100220'],
    [{ saleTyleList: 'PF' }, '100214', '100215'],
    [{ userClass: '电工电器店,农机维修站' }, '100216', '100214'],
    [{ userLabel: '1' }, '100214', '100215'],
    [{ userLabel: '2,A' }, '100218', '100217'],
    [{ isJH: 3 }, lostShop, '100214'],
    [since(0), '100211', '100212'],
    [since(7), '100212', '100214'],
  ]
  for (const [filter, shown, hidden] of cases) {
    const found = (await listOf(provider, filter)).map(row => row.user_id)
    const told = JSON.stringify(filter)
    expect(found, told).toContain(shown)
    expect(found, told).not.toContain(hidden)
    expect(found.length, told).toBeLessThan(all.length)
  }
  // With every box unchecked nothing is filtered.
  expect(await listOf(provider, { auditStatusList: '', saleTyleList: '' })).toEqual(all)

  // Reads the time from the practice's own records, because the order of the rows is what is being
  // tested. The plain sort() below compares text, so it relies on times whose text order is their
  // order in time.
  const added = async (orderBy: string) => {
    const found = await listOf(provider, { orderBy })
    return found.map(row => practice.world.users.get(String(row.user_id))!.record.addTime as string)
  }
  expect(await added('timeAsc')).toEqual((await added('')).sort())
  expect(await added('timeDesc')).toEqual((await added('')).sort().reverse())
  const sorted = names(await listOf(provider, { orderBy: 'name' }))
  // sort() works in place, so it gets a copy; otherwise the list would be compared with itself.
  expect(sorted).toEqual([...sorted].sort(new Intl.Collator('zh-CN').compare))
  expect((await listOf(provider, { orderBy: 'distance' }))[0].user_id).not.toBe(all[0].user_id)
  expect(await listOf(largeProvider)).toHaveLength(600)
})

it('links shops of other areas to a provider', async () => {
  const links = (more: object = {}) => rows('/multiAreaService/queryMultiAreaZds', { pUserId: provider, ...more })
  // Finds a shop by phone whether or not it is linked. The reply has an `id` only if the link
  // exists.
  const search = async () =>
    (await ask('multiAreaService/queryBaseUserInfoByPhone', { pUserId: provider, phone: '13800000065' })).data
  const link = { pUserId: provider, userId: '100235', multiAreaBrand: 'Orvel' }
  const before = await links()
  expect(await links({ searchKey: '夷陵' })).toHaveLength(1)
  expect(await search()).not.toHaveProperty('id')

  // Without an `id` the call creates a link, and repeating it is refused. With the `id` it changes
  // the link that is there, even to an empty brand.
  await ask('/multiAreaService/saveMultiArea', link)
  const { id, ...found } = await search()
  expect(found).toMatchObject({ ...link, user_id: link.userId })
  expect((await ask('/multiAreaService/saveMultiArea', link)).status).toBe(500)
  await ask('multiAreaService/saveMultiArea', { ...link, id, multiAreaBrand: '' })
  expect(await links({ userId: link.userId })).toMatchObject([{ id, multiAreaBrand: '' }])
  await ask('multiAreaService/delectMultiArea', { id })
  expect(await links()).toEqual(before)
  // A link with auth_audit_status 1 cannot be deleted, unlike the one made above, whose removal
  // restored the list exactly.
  const sellsLithium = before.find(row => row.auth_audit_status === 1)!
  expect((await ask('multiAreaService/delectMultiArea', { id: sellsLithium.id })).status).toBe(500)
})

it('adds a second-tier provider once', async () => {
  const list = (key = '') => rows('appOrderService/queryEPfwsList', { userId: provider, key })
  // The search key may be a code or a phone number, so one provider is looked up each way.
  for (const [key, userId] of [
    ['V100122', '100122'],
    ['13800000053', '100123'],
  ]) {
    const found = (await ask('appOrderService/queryEPfws', { userId: provider, key })).data
    expect(found.user_id, key).toBe(userId)
    const add = () => ask('appOrderService/addEPfws', { userId: provider, userId1: userId })
    // The array awaits its calls from left to right, so the first add succeeds and the second
    // meets the provider already added.
    expect([(await add()).status, (await add()).status], key).toEqual([200, 500])
    expect(names(await list(String(found.user_record_name))), key).toEqual([found.user_record_name])
  }
  expect((await ask('appOrderService/queryEPfws', { userId: provider, key: '13800000002' })).data).toBeNull()
})

it('drops a pop-up that was answered', async () => {
  // There are two places for a pop-up. An empty one still comes as an object, just without a name.
  const popUps = async (userId: string) => {
    const { popUpMap, popUpMap2 } = (
      await ask<Record<string, Row>>('appUserService/queryUserBannerAndPopUp', { userId })
    ).data
    return [popUpMap.name, popUpMap2.name]
  }
  // Sets the two pop-ups of one account through a page of the practice itself; the shop's stay
  // empty.
  const choose = (first: string, second: string) =>
    practice.answer(new Request(`http://localhost/practice/popups?as=provider&first=${first}&second=${second}`))
  expect(await popUps(provider)).toEqual([undefined, undefined])

  expect((await choose('agreement', 'position')).headers.get('location')).toContain('/practice/enter?as=provider')
  expect(await popUps(provider)).toEqual(['服务商协议', '门店位置'])
  expect(await popUps(shop)).toEqual([undefined, undefined])
  // Each pop-up goes away through the call that answers it, and the other must stay. The position
  // is confirmed at the order server, yet it has to clear a pop-up that the user service reports.
  await ask('appUserService/saveSgin', { user_id: provider, area_id: 0, audit_status: 0 })
  expect(await popUps(provider)).toEqual([undefined, '门店位置'])
  const place = { dealerId: '500101', d_lon: 114.3, d_lat: 30.6, d_address: '江汉路 1 号', isEditPostion: '1' }
  await callOrderServer('dealer.frame.dealer', 'confirmPosition', place)
  expect(await popUps(provider)).toEqual([undefined, undefined])

  await choose('notice', 'none')
  await ask('/userService/saveCheckLbtk', { user_id: provider, type: '服务商提醒弹窗' })
  expect(await popUps(provider)).toEqual([undefined, undefined])
  // Plain objects inherit a property called "constructor", so looking the name up carelessly would
  // find something. It has to count as unknown.
  expect((await choose('constructor', 'none')).status).toBe(400)
})

it("keeps a provider's own changes and photos for their review", async () => {
  const picture = new Blob(['x'], { type: 'image/png' })
  const { id } = await requests.uploadToRecycling(picture, {})
  await ask('appUserService/updateUserCardImg', {
    user_id: provider,
    user_license_img_id: id,
    user_identity_card_img: '',
  })
  expect(await master(provider)).toMatchObject({ userLicenseImgId: id, userLicenseAuditStatus: '0' })
  // The picture was uploaded to the recycling server, but its id must open at the order address
  // too.
  expect(
    (await practice.answer(new Request(`http://localhost/order/ImgBase/sys/DownFileServlet?id=${id}`))).status,
  ).toBe(200)

  const own = {
    userId: provider,
    sysPlatform: 'SCZX',
    userBusiness: 'XDXS,DSWD',
    userDoorImgId: '10002',
    wdBusinessLicenseImgId: id,
    wdCompanyName: '骏途电商',
    wdLevel: '13',
    wdPid: '',
    wdExt3: '0017',
    userClass: '经销商',
    isMddh: '1',
  }
  expect(await ask('appUserService/updateFWSuser', own)).toMatchObject({ status: 200 })
  const { baseUserInfo, qorda } = (await ask('appUserService/queryUserInfoById', { userId: provider })).data
  // A new door photo goes back to waiting ('0') while the account itself stays passed ('2'), so
  // the provider can go on working. The '1' sent for isMddh is read back as a number.
  expect(baseUserInfo).toMatchObject({
    userDoorImgId: '10002',
    userDoorAuditStatus: '0',
    isMddh: 1,
    userAuditStatus: '2',
  })
  expect(qorda).toMatchObject({ d_company_name: '骏途电商', d_modify_audit_status: 1 })
})

it('shows a manager the jobs of its dealers by tab, channel and search', async () => {
  requests.setToken(tokenOf(manager))
  const list = (more: object) =>
    rows('dealerService/queryYwjlTraderOrderList', {
      page: 1,
      limit: 100,
      managerUserId: manager,
      storeChannel: '',
      orderInfo: '',
      addTime: '',
      type: 6,
      ...more,
    })
  const all = await list({})
  // Tabs 1 to 5 must split the full list of type 6: none is empty, and their ids together equal
  // the full list, so no job is missing or shown twice.
  const tabs = await Promise.all([1, 2, 3, 4, 5].map(type => list({ type })))
  expect(tabs.every(tab => tab.length)).toBe(true)
  expect(
    tabs
      .flat()
      .map(row => row.d_id)
      .sort(),
  ).toEqual(all.map(row => row.d_id).sort())
  // The expected rows are cut from the full list, which also checks that filters and pages keep
  // its order. Pages count from 1, so page 2 with 10 rows is slice(10, 20).
  expect(await list({ storeChannel: 'KA' })).toEqual(all.filter(row => row.store_channel === 'KA'))
  expect(await list({ orderInfo: all[3].order_no })).toEqual([all[3]])
  expect(await list({ page: 2, limit: 10 })).toEqual(all.slice(10, 20))
})
