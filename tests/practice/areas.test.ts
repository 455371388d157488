/*
 * Tests how the practice backend is put together from areas: the order in which they start, what
 * they may add or extend, and what happens when one is faulty. Most tests build a small set of
 * areas with filesOf or practiceWith, then look at the reported problems and send requests through
 * ask. The later tests cover the ways to disturb a request and the entrance page that hands data
 * over to the app.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { NetworkError } from '@/platform/http'
import { areaFiles, startPractice } from '../../practice/index'
import { loadAreas } from '../../practice/load'
import { createPractice, ok, type Area, type AreaFiles, type Practice } from '../../practice/practice'
import { makeRecord } from '../../practice/samples'
import { loginReply, nextUserId, userByAccount, type PracticeUser } from '../../practice/users'
import { expectError } from '../errors'

// One test sets CI, which makes startPractice throw on a faulty area, so it must not reach the
// tests after it.
afterEach(() => void vi.unstubAllEnvs())

/**
 * An Error in place of an area means that its file could not be loaded, the same form in which
 * loadAreas reports it.
 */
type Parts = Record<string, Partial<Area> | Error>

/**
 * The real accounts area is put in first, as the tests rely on its users and menus. Each part is
 * titled by its name unless it brings a title itself; errors are passed on untouched.
 */
const filesOf = (parts: Parts): AreaFiles => ({
  accounts: areaFiles.accounts,
  ...Object.fromEntries(
    Object.entries(parts).map(([name, part]) => [name, part instanceof Error ? part : { title: name, ...part }]),
  ),
})
const practiceWith = (parts: Parts) => createPractice(filesOf(parts))

/**
 * Sends a request as the app would and parses the answer's text. A lost request or answer rejects
 * here and is not turned into a reply.
 */
async function ask(practice: Practice, address: string): Promise<unknown> {
  return JSON.parse(
    (await practice.send({ method: 'GET', url: `http://localhost/${address}`, headers: {}, timeout: 1000 })).text,
  )
}
const logIn = ({ world }: Practice, account: string) => loginReply(world, userByAccount(world, account)!)

/**
 * Without an account name the user exists only by id, which lets a clash of ids be tested apart
 * from a clash of names.
 */
const person = (userId: string, account?: string): PracticeUser => ({
  account,
  record: makeRecord(userId, 'ZDS', { name: '甲', firm: '店', phone: '13700000001', district: 420102, address: '' }),
  accounts: {},
})
/**
 * Since it only throws, its type fits any hook of an area.
 */
const broken = () => {
  throw new Error('half written')
}

it('has areas that all load, start and keep to what they own', () => {
  expect(createPractice(areaFiles).problems).toEqual([])
})

it('starts an area behind the files and folders it builds on, with all accounts in place', () => {
  const started: string[] = []
  // Each start notes its own name only if the account "late" is there. That account comes from z,
  // the last area in the list, so the names prove that the accounts of all areas are in place
  // before the first start.
  const part = (name: string, after?: string[]): Parts => ({
    [name]: { after, start: world => void started.push(userByAccount(world, 'late') ? name : 'too early') },
  })
  const { problems } = practiceWith({
    ...part('a', ['orders']),
    ...part('orders/list', ['orders/stock']),
    ...part('orders/stock'),
    ...part('ordersOld'),
    z: { accounts: () => [person('100901', 'late')] },
  })
  expect(problems).toEqual([])
  // "a" waits for the folder "orders" and so for both files in it, and orders/list waits for
  // orders/stock. "ordersOld" merely begins with the same letters: it is not waited for and stays
  // behind "a".
  expect(started).toEqual(['orders/stock', 'orders/list', 'a', 'ordersOld'])
})

it('adds boxes, flags and dictionaries, and keeps the records when the code is loaded anew', async () => {
  const files = filesOf({
    more: {
      accounts: () => [
        person('100901', 'fieldrep'),
        { account: 'plant', battery: { token: 't', userId: '100950', userCompanyId: '200600', sysPlatform: 'HSGC' } },
      ],
      menus: { shop: { XDCCG: 'XDCK CGXD' }, fieldrep: { NOTE: '' } },
      dictionaries: { 'battery COLOURS': ['红', ['9', '蓝']] },
      // Gives the login an extra field only for a user whose record has a giftNum, which shows
      // below whether the record outlived the reload.
      login: ({ record }) => (record.giftNum ? { lbxq: 1 } : undefined),
    },
  })
  const first = createPractice(files)
  expect(logIn(first, 'fieldrep').lbxq).toBeUndefined()
  userByAccount(first.world, 'fieldrep')!.record.giftNum = 1

  // Built from the same files but on the first world, as after a change of code. The giftNum set
  // above must survive, and the accounts brought a second time must not be reported as clashes.
  const practice = createPractice(files, first.world)
  expect(practice.problems).toEqual([])
  expect(logIn(practice, 'fieldrep')).toMatchObject({ lbxq: 1, menu: [{ menu_tag: 'NOTE', sub_menu: [] }] })
  // The boxes were added to the menu "shop", yet lostShop gets them too. XDCK is appended at the
  // end, and CGXD appears once although the addition names it as well.
  const boxes = logIn(practice, 'lostShop').menu!.find(group => group.menu_tag === 'XDCCG')!.sub_menu!
  expect(boxes.map(box => box.menu_tag)).toEqual(['CGXD', 'CGDD', 'SHD', 'SMRK', 'XDCK'])
  // A plain entry takes its position as its code, so 红 gets 1; a pair brings its own, so 蓝 gets 9
  // and not 2.
  expect(await ask(practice, 'battery/baseWeb/queryBaseDictByDicTypeCode?dicTypeCode=COLOURS')).toEqual(
    ok([
      { dCode: '1', dName: '红' },
      { dCode: '9', dName: '蓝' },
    ]),
  )
  // The next id follows 100950, which was brought by a battery account, so those ids count as
  // taken too.
  expect([practice.world.tokens.get('t'), nextUserId(practice.world)]).toEqual(['100950', '100951'])
})

// The extension of the later area runs first. For kind=own, b answers by itself and neither a nor
// the owner is reached. Otherwise b passes on a changed request, the owner answers with "changed",
// and a appends its "a" to that answer on the way back.
it('passes a request through the extensions to the owner', async () => {
  const practice = practiceWith({
    a: {
      extends: { 'sale rows': async (_request, _world, next) => ok([...(await next<{ data: string[] }>()).data, 'a']) },
    },
    b: {
      extends: {
        'sale rows': (request, _world, next) =>
          request.fields.kind === 'own' ? ok(['b']) : next({ ...request, fields: { kind: 'changed' } }),
      },
    },
    owner: { endpoints: { 'sale rows': ({ fields }) => ok([fields.kind]) } },
  })
  expect(await ask(practice, 'sale/rows?kind=own')).toEqual(ok(['b']))
  expect(await ask(practice, 'sale/rows?kind=other')).toEqual(ok(['changed', 'a']))
})

/**
 * If any hook of a faulty area stayed in force, the request for the rows or the login would throw.
 * Both are therefore added to the cases that fail earlier, in start or accounts.
 */
const harmful: Partial<Area> = { extends: { 'sale rows': broken }, login: broken }

it.each<[Partial<Area> | Error, string]>([
  [new SyntaxError('Unexpected token'), "can't be loaded: Unexpected token"],
  [{ ...harmful, start: broken }, 'fails in start: half written'],
  [{ ...harmful, accounts: broken }, 'fails in accounts: half written'],
  [harmful, 'fails in login: half written'],
  [{ links: broken }, 'fails in links: half written'],
  [{ accounts: () => [person('100901', 'shop')] }, 'brings the account "shop", which "accounts" owns'],
  [{ accounts: () => [person('100201')] }, 'brings the user 100201, which "accounts" owns'],
  [
    { dictionaries: { 'battery SALE_BUSINESS': [] } },
    'brings the dictionary "battery SALE_BUSINESS", which "accounts" owns',
  ],
  [{ menus: { shpo: { WD: 'JBXX' } } }, 'adds to the menu "shpo", which nobody has'],
  [{ extends: { 'sale rosw': broken } }, 'extends "sale rosw", which nobody owns'],
  [{ after: ['nowhere'] }, 'waits for "nowhere", which is no area'],
  [{ after: ['sound'] }, 'waits for itself: faulty → sound → faulty'],
])('goes on beside a faulty area, but not in CI (%#)', async (faulty, problem) => {
  // The sound area waits for the faulty one, so it must come up even though what it waits for has
  // failed. In the last case the two wait for each other, and only the faulty one is reported.
  const files = filesOf({ faulty, sound: { after: ['faulty'], endpoints: { 'sale rows': () => ok([]) } } })
  const practice = createPractice(files)
  // Exactly one problem is expected: once an area has failed, its other broken hooks add no
  // further messages.
  expect(practice.problems).toEqual([`area "faulty" ${problem}`])
  expect(await ask(practice, 'sale/rows')).toEqual(ok([]))
  expect(logIn(practice, 'shop').user.realName).toBe('刘敏')
  expect(practice.areas.flatMap(area => area.links)).not.toEqual([])

  // Outside CI the fault is only listed and the rest goes on; with CI set, startPractice throws
  // the same text, so a faulty area can't pass unnoticed.
  vi.stubEnv('CI', 'yes')
  expect(() => startPractice(undefined, files)).toThrow(problem)
})

it('lets neither of two owners answer', async () => {
  const endpoints = { 'sale rows': () => ok() }
  const practice = practiceWith({ a: { endpoints }, b: { endpoints } })
  // The problem is reported for the second area, but the first does not win by coming earlier: the
  // endpoint answers with status 500 for both.
  expect(practice.problems).toEqual(['area "b" brings the endpoint "sale rows", which "a" owns'])
  expectError(/both own it/)
  expect(await ask(practice, 'sale/rows')).toMatchObject({ status: 500 })
})

it('loads the files beside one that fails, and passes over helpers', async () => {
  const [area, error] = [{ title: '' }, new SyntaxError('Unexpected token')]
  // The name of an area is its path without the leading folder and the ending. A file with no
  // default export is a helper and is left out, while a failed import is kept as its error under
  // the area's name.
  const files = await loadAreas({
    './areas/orders/list.ts': async () => ({ default: area }),
    './areas/orders/rows.ts': async () => ({}),
    './areas/stock.ts': () => Promise.reject(error),
  })
  expect(files).toEqual({ 'orders/list': area, stock: error })
})

it('loses a request before the work, and an answer after it', async () => {
  const save = vi.fn(() => ok())
  const practice = practiceWith({ own: { endpoints: { 'sale save': save } } })
  practice.lose('sale save')
  await expect(ask(practice, 'sale/save')).rejects.toThrow(NetworkError)
  expect(save).not.toHaveBeenCalled()
  // Takes the place of the loss set before: this time the request reaches save and only the answer
  // is dropped. The caller sees the same NetworkError in both cases and can't tell them apart, so
  // the count of calls has to show the difference.
  practice.loseAnswer('sale save')
  await expect(ask(practice, 'sale/save')).rejects.toThrow(NetworkError)
  expect(save).toHaveBeenCalledOnce()
})

// A refusal has to look like one from the service asked: a plain endpoint fails with status 500, a
// nested one answers 200 with code 1 inside data, and the order server puts returnCode -1 into
// biz.
it.each([
  ['sale save', 'sale/save', { status: 500, message: '不行' }],
  ['sfa visit/save', 'sfa/visit/save', { status: 200, data: { code: 1, msg: '不行' } }],
  ['sfa shop/add', 'sfa/shop/add', { status: 200, data: { code: 1, msg: '不行' } }],
  ['sfa shop/addMore', 'sfa/shop/addMore', { status: 500, message: '不行' }],
  ['order jobs/save', 'order/x?d={"sid":"jobs","biz":{"optCode":"save"}}', { biz: { returnCode: '-1', rmk: '不行' } }],
])('refuses "%s" in its own shape', async (endpoint, address, reply) => {
  // An entry ending in a slash covers what lies below it, so visit/save is nested. An entry
  // without one covers only that endpoint: shop/add is nested, shop/addMore is not. The endpoint
  // itself is broken, so the expected message can only come from the refusal.
  const practice = practiceWith({ own: { nested: ['sfa visit/', 'sfa shop/add'], endpoints: { [endpoint]: broken } } })
  practice.refuse(endpoint, '不行')
  expect(await ask(practice, address)).toMatchObject(reply)
})

it("hands over what the address brings, or else what the page's link has", async () => {
  const page = '/home/pages/rule?type=FWS'
  const practice = practiceWith({
    entrance: areaFiles.entrance,
    own: {
      // Both links lead to the same page for the same account. If the query names no link, the
      // first one counts.
      links: ({ users }) => [
        { text: '一', as: 'shop', page, handOver: { shop: users.get('100201')!.record.userContactName } },
        { text: '二', as: 'shop', page, handOver: { shop: '</script>' } },
      ],
    },
  })
  const enter = (query: Record<string, string>) =>
    practice.answer(new Request(`http://localhost/practice/enter?${new URLSearchParams({ as: 'shop', ...query })}`))
  // In turn: the first link by default, a link chosen by its text with the page lacking its slash,
  // a handOver in the query that beats the links, and then another account and another page, for
  // which no link exists and an empty object is handed over.
  const cases: [query: Record<string, string>, handed: object][] = [
    [{ page }, { shop: '刘敏' }],
    [{ page: page.slice(1), link: '二' }, { shop: '</script>' }],
    [{ page, handOver: '{"ids":[1]}' }, { ids: [1] }],
    [{ page, as: 'provider' }, {}],
    [{ page: '/home/pages/newHome' }, {}],
  ]
  for (const [query, handed] of cases) {
    // The match ends at the first closing tag. If the handed text </script> were written out
    // unescaped, the script would be cut short here, as it would be in a browser.
    const script = (await (await enter(query)).text()).match(/<script>(.*?)<\/script>/s)![1]
    const tab = new Map<string, string>()
    // Both storages write into one map and clear does nothing, so the map shows all that the
    // script stored.
    const storage = { clear() {}, setItem: tab.set.bind(tab) }
    // The script's globals are passed in as parameters, so it runs without a browser and its call
    // of replace leads nowhere.
    new Function('sessionStorage', 'localStorage', 'location', script)(storage, storage, { replace() {} })
    expect(JSON.parse(tab.get('handOver')!), JSON.stringify(query)).toEqual(handed)
  }
  // A handOver that is not valid JSON is turned down with 400.
  expect((await enter({ page, handOver: '{' })).status).toBe(400)
})
