/*
 * Answers the membership requests of a practice server and lists the links that open each
 * membership page. The handlers read the request's call, pass it with the shared world to the
 * points members module, and turn what comes back into done or refused. Stores and members live in
 * the world, so a store added by one request is found by the next listing. The links are built
 * from the members as they stand at that moment, so captains and a rejected application appear
 * according to their present status. Two further handlers call next to alter a reply or a request
 * that is answered elsewhere.
 */
import { isFound } from '../../sales/answer'
import {
  accountByOpenId,
  accountOf,
  addMembers,
  apply,
  dealerCode,
  join,
  logInDealer,
  makeNewcomer,
  review,
  shopAccount,
  teamOf,
  type Member,
} from '../../points/members'
import { balanceOf } from '../../points/purses'
import { cutPage, done, PracticeFile, refused, type Area, type Handler, type Link, type World } from '../../practice'
import { practicePassword, userByAccount } from '../../users'
import { webPage } from '../../webPage'

const entry = '/partner/pages/index/index'

/**
 * A JS caller is found by mobile number, others by openId. ER is looked up as EP, so both kinds
 * reach the same account for one openId.
 */
const lookUp: Handler = ({ call }, world) => {
  const { dealerType, mobile, openId } = call!
  const account =
    dealerType === 'JS'
      ? shopAccount(world, mobile)
      : accountByOpenId(world, openId, dealerType === 'ER' ? 'EP' : dealerType)
  return account ? done(account) : refused('未查询到账号', '101')
}

const addStore: Handler = ({ call }, { memberStores }) => {
  const { storeName, address, province, city, area, addressLongitude, addressLatitude } = call!
  // The id follows from the length of the list: 7001 for the first store, 7004 when three are
  // stored. This stays unique as long as stores are not removed.
  const store = {
    store_id: String(7001 + memberStores.length),
    store_name: storeName,
    detail_address: address,
    ...{ province, city, area },
    longitude: String(addressLongitude),
    latitude: String(addressLatitude),
  }
  // New stores go to the front, so the first page of the store list begins with the latest one.
  memberStores.unshift(store)
  return done({
    storeId: store.store_id,
    storeName,
    detailAddress: address,
    longitude: store.longitude,
    latitude: store.latitude,
  })
}

/**
 * A d_status of 1 approves; another value, or none, rejects. When review reports that it decided
 * on an application, the browser is sent back to the practice page with a 302; otherwise a page
 * says that nothing is waiting.
 */
const decide: Handler = ({ query }, world) =>
  review(world, query.d_status === '1')
    ? new PracticeFile(null, 'text/plain', { location: '/practice' }, 302)
    : webPage('二批商申请', '<section><p>没有待审核的申请。请先以二批商身份提交申请。</section>')

/** What stands where a captain has logged in: its account, and its kind on the phone. */
const asCaptain = (captain: Member) => ({
  as: 'newcomer',
  handOver: { member: accountOf(captain) },
  stored: { dealerType: captain.kind, openId: captain.openId },
})

function links(world: World): Link[] {
  // A member without d_status counts as approved, so '1' and a missing value pass while '2' is
  // left out. JS members are not captains.
  const captains = [...world.members.values()].filter(
    ({ kind, d_status }) => kind !== 'JS' && (d_status ?? '1') === '1',
  )
  // The first rejected member in map order serves the link; without one the link is left out.
  const rejected = [...world.members.values()].find(({ d_status }) => d_status === '2')
  // The shop user must exist with a partner account before the links are built, or this line
  // throws.
  const shop = userByAccount(world, 'shop')!.accounts.partner!.wholesaleId
  return [
    { text: 'Velmora会员（加入）', as: 'newcomer', page: entry },
    ...captains.map(({ name, id, teamId }) => ({
      text: `队长${name}的邀请`,
      as: 'newcomer',
      page: `${entry}?q=D_${id}_${teamId}`,
    })),
    { text: '好友的邀请', as: 'newcomer', page: `${entry}?wId=${shop}&tId=` },
    { text: '会员注册', as: 'newcomer', page: '/partner/pages/index/reguser1' },
    { text: 'Velmora会员首页', as: 'shop', page: '/jsIndex/pages/krpd' },
    { text: 'Velmora会员首页（未注册）', as: 'newcomer', page: '/jsIndex/pages/krpd' },
    { text: '邀请好友', as: 'shop', page: '/partner/pages/jsIndex/jsFx' },
    { text: '经销商登录', href: '/#/partner/pages/index/reguser3' },
    { text: '二批商申请', as: 'newcomer', page: '/partner/pages/index/reguser2' },
    ...(rejected
      ? [
          {
            text: '二批商申请（未通过）',
            as: 'newcomer',
            page: '/partner/pages/index/reguser2',
            handOver: { reguser2: true, member: accountOf(rejected) },
          },
        ]
      : []),
    { text: '通过最近的二批商申请', href: '/practice/application?d_status=1' },
    { text: '驳回最近的二批商申请', href: '/practice/application?d_status=2' },
    ...captains.flatMap(captain => [
      { ...asCaptain(captain), text: `队长${captain.name}的小分队`, page: '/partner/pages/epIndex/epIndex' },
      { ...asCaptain(captain), text: `队长${captain.name}的邀请码`, page: '/partner/pages/epIndex/jxsFx' },
    ]),
  ]
}

export default {
  title: '会员计划',
  after: ['points/mall', 'files', 'home', 'network'],
  accounts: world => [makeNewcomer(world)],
  start: addMembers,
  endpoints: {
    'order dealer.frame.dealer/queryDealerWholesaleByOpenId': lookUp,
    'order dealer.frame.dealer/dealerStoreList': ({ call }, { memberStores }) =>
      done({
        dataKey: cutPage(
          memberStores.filter(({ store_name }) => isFound(call!.storeName, [store_name])),
          call!,
        ),
      }),
    'order dealer.frame.dealer/addDealerStore': addStore,
    'order dealer.frame.dealer/addDealerWorker': ({ call }, world) => {
      // The result of join is a reason for refusal when truthy; a falsy one means success.
      const problem = join(world, call!)
      return problem ? refused(problem) : done()
    },
    'order dealer.frame.dealer/queryDealerTeamData': ({ call }, world) => done(teamOf(world, String(call!.teamId))),
    'order dealer.frame.dealer/queryDealerData': () =>
      done({
        teamNumList: [
          { t_title: '欧阳志明', t_members: 26 },
          { t_title: '王五', t_members: 12 },
        ],
        queryMoneyList: [
          { t_title: '程众', amount: 1280 },
          { t_title: '诸葛文轩', amount: 864 },
          { t_title: '石磊', amount: 92 },
        ],
      }),
    'order dealer.frame.dealer/queryBaseDictByDicTypeCode': () =>
      done(['Karsto', 'Orvel', 'ZV', 'Brenlo', '其他品牌'].map(DName => ({ DName }))),
    'order red.pack.service/addDealerWholesale': ({ call }, world) => {
      const problem = apply(world, call!)
      return problem ? refused(problem) : done()
    },
    'order red.pack.service/dealerLogin': ({ call }, world) => {
      // An empty result covers both a wrong code and a wrong password, so the reply does not tell
      // which it was.
      const account = logInDealer(world, call!)
      return account ? done(account) : refused('经销商编码或密码错误')
    },
    'practice application': decide,
  },
  extends: {
    'order dealer.frame.dealer/queryDealerWalletData': async ({ call }, world, next) => {
      // The reply is fetched first and then changed in place: dealerWallet is replaced, and the
      // other data stays as it came.
      const reply = await next<{ biz: { data: object } }>()
      // Member ids are compared strictly as strings, so a workerId sent as the number 12 must
      // become '12' to match. An unknown worker has sold 0.
      const id = String(call!.workerId)
      const sold = [...world.members.values()].find(member => member.id === id)?.sold ?? 0
      Object.assign(reply.biz.data, { dealerWallet: { d_wallet_integral: balanceOf(world, id), w_zbk: sold } })
      return reply
    },
    /** An invitation's picture leads to the entry page, as a scan of it does. */
    'order control/qcodeServlet': (request, _world, next) => {
      const { codeType, codeContent = '' } = request.query
      if (codeType !== 'miniPartnerQr') return next()
      // The content is encoded because it becomes one query value: an & inside it would otherwise
      // end q early. D_5_2 needs no escaping and yields the entry page with ?q=D_5_2.
      const address = `${request.origin}/#${entry}?q=${encodeURIComponent(codeContent)}`
      // A copy of the request goes on, so the caller's own query keeps its original codeContent.
      return next({ ...request, query: { ...request.query, codeContent: address } })
    },
  },
  links,
  codes: [{ text: `经销商编码（密码 ${practicePassword}）`, code: dealerCode }],
} satisfies Area
