/*
 * Works out sales and standard reports for providers, managers and shops on request, and stores
 * nothing. Most counts start from `someOf`, which is given an id, a month and a limit. `shopsOf`
 * and `customersOf` choose whom a report covers, `monthFigures`, `yearFigures` and `sales` fill
 * the rows, and `reportOf` joins a provider's rows both for its own report and for its manager's.
 * Several handlers ask `wasCounted` first and give an empty answer for other months.
 */
import { rate } from '@/common/values/figures'
import { customerStatuses } from '@/youdian/statistics/customers'
import type {
  DealerProviderRow,
  ProgrammeMonthFigures,
  ProgrammeScorecard,
  ProgrammeYearFigures,
  ProviderProgrammeReport,
  ProviderStandardRow,
  CustomerFiguresRow,
  CustomerMonthReport,
  CustomerOrders,
} from '@/youdian/statistics/calls'
import { monthOf } from '@/common/values/dates'
import { cutPage, ok, type Area, type Handler, type Link, type World } from '../../practice'
import { fits, isFound, total, type Fields } from '../../sales/answer'
import { providersOf, someOf } from './certified'

/** Only this month and the last were counted. */
const wasCounted = (month: string) => [0, -1].some(later => month === monthOf(Date.now(), later))

/**
 * Stands for terminals as well as programme shops. The id has to be numeric text, since remainders
 * of Number(id) pick scores, states and chains.
 */
interface Shop {
  id: string
  name?: string
}

/** A provider's shops in the programme: those it has filed, or else a few without a record. */
function shopsOf({ youdians, users }: World, provider: string): Shop[] {
  // States 7 to 11 count, both ends included; those from 12 upwards do not.
  const filed = [...youdians.values()].filter(
    ({ ownerId, yd_status }) => ownerId === provider && Number(yd_status) >= 7 && Number(yd_status) <= 11,
  )
  if (filed.length) return filed.map(({ id, yd_name: name }) => ({ id, name }))
  const { cityName = '' } = users.get(provider)?.record ?? {}
  // '100102' leaves 2 when divided by 4 and gets shops '1001020' and '1001021'. A remainder of 0
  // gives an empty list, which `reportOf` has to cope with.
  return Array.from({ length: Number(provider) % 4 }, (_, at) => ({
    id: `${provider}${at}`,
    name: `${cityName}第 ${at + 1} 优店`,
  }))
}

/**
 * The id decides whether there is a score: 972009 leaves 4 when divided by 5 and gets null.
 * Elsewhere 24 points make a score of 80. A `saleCount` of 90 with an `activeCount` of 20 gives
 * '4.5' for `singleSaleNum`, 30 for `proCount` and 12 for `zavCount`. The divisor is at least 1,
 * so an `activeCount` of 0 does no harm.
 */
const monthFigures = ({ id, name }: Shop, month: string): ProgrammeMonthFigures => {
  const [points, saleCount, activeCount] = [62, 186, 34].map(most => someOf(id, month, most))
  return {
    ydUserName: name,
    // Not every shop has got a score yet.
    score: Number(id) % 5 === 4 ? null : points + 56,
    singleSaleNum: (saleCount / Math.max(1, activeCount)).toFixed(1),
    saleCount,
    saleTarget: 150,
    activeCount,
    activeTarget: 30,
    proCount: Math.floor(saleCount / 3),
    zavCount: Math.floor(saleCount / 7),
    newUserCount: someOf(id, month, 4),
    activeChainCount: someOf(id, month, 2),
    visitCount: activeCount + 9,
    visitZdsCount: activeCount,
  }
}

const yearFigures = ({ id, name }: Shop, month: string): ProgrammeYearFigures => {
  // Id 972011 gives 38 + 11 = 49, of which the next line makes 29.
  const registerCount = 38 + (Number(id) % 30)
  const activeUserCount = Math.floor(registerCount * 0.6)
  return {
    ydUserName: name,
    saleYearSum: 1100 + someOf(id, month, 900),
    saleYearTarget: 1800,
    activeUserCount,
    activeYearTarget: 40,
    activeRate: rate(activeUserCount, registerCount),
    newUserYearCount: 7,
    registerCount,
  }
}

/**
 * Month and year rows come from the same shops in the same order. Without shops the spread of 0
 * adds nothing, so `reachRate` is left out and no division by zero arises.
 */
function reportOf(world: World, provider: string, month: string): ProviderProgrammeReport {
  const shops = shopsOf(world, provider)
  const monthReport = shops.map(shop => monthFigures(shop, month))
  // Number(null) is 0, so a shop without a score does not reach 80, though it still counts in
  // `allNum`.
  const reachNum = monthReport.filter(({ score }) => Number(score) >= 80).length
  return {
    reachNum,
    allNum: shops.length,
    ...(shops.length && { reachRate: rate(reachNum, shops.length) }),
    monthReport,
    yearReport: shops.map(shop => yearFigures(shop, month)),
  }
}

/**
 * Another month gives an answer without data, where `managedProviders` gives an empty list.
 */
const report: Handler = ({ fields: { month, fwsUserId } }, world) =>
  ok(wasCounted(month) ? reportOf(world, fwsUserId, month) : undefined)

const managedProviders: Handler = ({ fields: { month, managerId } }, world) =>
  ok(
    wasCounted(month)
      ? providersOf(world, managerId).map(({ record: { userId, userRecordName } }): ProviderStandardRow => {
          // Takes the numbers from the provider's own report, so the two follow one rule.
          // `reachRate` is undefined for a provider without shops.
          const { reachNum, allNum, reachRate } = reportOf(world, userId, month)
          return {
            fwsUserId: userId,
            fwsUserName: userRecordName,
            score80Count: reachNum,
            ydCount: allNum,
            standardRate: reachRate,
          }
        })
      : [],
  )

const scorecard: Handler = ({ fields: { month, ydUserId } }, world) => {
  const own: Shop = { id: ydUserId, name: world.users.get(ydUserId)?.record.userRecordName }
  if (!wasCounted(month)) return ok()
  const others = [...world.youdians.values()].map(({ id, yd_name: name }) => ({ id, name }))
  // The asking shop must stand first: the answer below takes `all[0]` for it.
  const all = [own, ...others].map(shop => monthFigures(shop, month))
  // Sorting a copy leaves `all[0]` in place, and the copy holds the same objects, which `indexOf`
  // needs. With sales of 90, 120 and 60 the first shop ranks 2.
  const rankingBy = (field: 'saleCount' | 'activeCount') =>
    [...all].sort((one, other) => Number(other[field]) - Number(one[field]))
  const [saleStartList, activeStartList] = [rankingBy('saleCount'), rankingBy('activeCount')]
  // Fields written after a spread replace those in it, so `registerCount` is 60 here whatever
  // `yearFigures` gave.
  return ok({
    reportMonth: { ...all[0], weedOut: 2 },
    reportYear: {
      ...yearFigures(own, month),
      khqsny: `${month.slice(0, 4)}年1月-12月`,
      registerCount: 60,
      visitGreater2User: 43,
      storeSubsidy: '0',
    },
    saleStartList,
    activeStartList,
    currentSaleRanking: saleStartList.indexOf(all[0]) + 1,
    currentSaleNum: all[0].saleCount,
    // Without a place in the other ranking.
    currentActiveRanking: 0,
  } satisfies ProgrammeScorecard)
}

const streets = ['后湖', '百步亭', '塔子湖', '新村', '劳动街', '二七街', '谌家矶']
const trades = ['汽车维修中心', '电瓶经营部', '轮胎服务店', '重卡维修站', '汽车电器行']
const states = [...Object.keys(customerStatuses), null]

/** The terminals of a shop, and many more that have no account. */
function customersOf({ users }: World, shop: string): Shop[] {
  const known = [...users.values()]
    .filter(({ record }) => record.userType === 'ZDS' && record.userPid === shop)
    .map(({ record }) => ({ id: record.userId, name: record.userRecordName }))
  // Whichever shop asks, the same 240 follow, with ids from '160001'. Position 36 gives
  // 百步亭电瓶经营部（37店）. Street and trade repeat after 35, but the number keeps the names apart.
  const more = Array.from({ length: 240 }, (_, at) => ({
    id: String(160001 + at),
    name: `${streets[at % streets.length]}${trades[at % trades.length]}（${at + 1}店）`,
  }))
  return [...known, ...more]
}

/**
 * `terminals` and `terminalMonths` both take a month's numbers from here. A `saleNum` of 20 gives
 * a `proNum` of 6 and a `zavNum` of 3.
 */
const sales = (id: string, month: string) => {
  const saleNum = someOf(id, month, 24)
  return { saleNum, proNum: Math.floor(saleNum / 3), zavNum: Math.floor(saleNum / 6), visitNum: someOf(id, month, 5) }
}
/**
 * '160001' leaves 1 when divided by 4 and is a chain, '160002' is not.
 */
const isChain = (id: string) => (Number(id) % 4 === 1 ? 1 : 0)

const terminals: Handler = ({ fields }, world) => {
  const { month, ydUserId, userName, customerStatus, chain } = fields
  // Remainders of the id spread the cases: '160002' divides by 9 and has null for `saleNumYear`,
  // while '160001' has its month's sales plus 96.
  const rows = customersOf(world, ydUserId).map(({ id, name }): CustomerFiguresRow => {
    const counts = sales(id, month)
    return {
      userId: id,
      userName: name,
      customerStatus: states[Number(id) % states.length],
      ...counts,
      // Nothing was counted yet in the year of a new one.
      saleNumYear: Number(id) % 9 ? counts.saleNum + 96 : null,
      proNumYear: counts.proNum + 28,
      zavNumYear: counts.zavNum + 13,
    }
  })
  // The chain is worked out again from the id, as the row does not carry it.
  const dataList = rows.filter(
    row =>
      isFound(userName, [row.userName]) &&
      fits(customerStatus, row.customerStatus) &&
      fits(chain, isChain(String(row.userId))),
  )
  return ok({ dataList: wasCounted(month) ? dataList : [] })
}

const terminalMonths: Handler = ({ fields: { userId } }) => {
  // Oldest first, so `months[0]` below is the earliest of the five.
  const months = [-4, -3, -2, -1, 0].map(later => monthOf(Date.now(), later))
  // '2024-05' becomes '2024年05月'.
  const rows = months.map(month => ({ month: month.replace('-', '年') + '月', ...sales(userId, month) }))
  const all = (field: 'saleNum' | 'proNum' | 'zavNum' | 'visitNum') => total(rows, row => row[field])
  return ok({
    chain: isChain(userId),
    ydKhny: months[0],
    reportList: [
      ...rows,
      {
        month: '合计',
        saleNum: all('saleNum'),
        proNum: all('proNum'),
        zavNum: all('zavNum'),
        visitNum: all('visitNum'),
      },
    ],
  } satisfies CustomerMonthReport)
}

/**
 * An uncounted month gives no terminals at all, not terminals with zero orders. An `order_num` of
 * 9 gives a `zbk_num` of 6.
 */
function ordersOf({ users }: World, provider: string, { monthData, recordInfo }: Fields) {
  if (!wasCounted(monthData)) return []
  return [...users.values()]
    .filter(
      ({ record }) =>
        record.userType === 'ZDS' &&
        record.userPid === provider &&
        isFound(recordInfo, [record.userRecordName, record.userRecordNo, record.userContactPhone]),
    )
    .map(({ record }) => {
      const order_num = someOf(record.userId, monthData, 14)
      return { user_record_name: record.userRecordName, order_num, zbk_num: Math.floor(order_num * 0.7) }
    }) satisfies CustomerOrders[]
}

function providerRow(world: World, userId: string, monthData: string): DealerProviderRow {
  const orders = ordersOf(world, userId, { monthData })
  // Terminals with 5, 0 and 3 orders give an `order_zds_num` of 2, an `order_num` of 8 and a
  // `pf_num` of 9.
  const ordering = orders.filter(({ order_num }) => order_num)
  return {
    user_record_name: world.users.get(userId)?.record.userRecordName,
    order_zds_num: ordering.length,
    order_num: total(orders, ({ order_num }) => order_num),
    zc_zds_num: orders.length ? 2 : null,
    pf_num: orders.length * 3,
  }
}

/** A dealer asks for the providers below it, a provider for its own figures. */
const providerFigures: Handler = ({ fields }, world) => {
  const { userId, jxsId, monthData, recordInfo } = fields
  if (!wasCounted(monthData)) return ok([])
  if (!jxsId) return ok([providerRow(world, userId, monthData)])
  // An FWS account matches by its parent's id or its own, so a provider whose id is sent as
  // `jxsId` is listed itself.
  const below = [...world.users.values()].filter(
    ({ record }) =>
      record.userType === 'FWS' &&
      [record.userId, record.userPid].includes(jxsId) &&
      isFound(recordInfo, [record.userRecordName, record.userRecordNo, record.userContactPhone]),
  )
  return ok(
    cutPage(
      below.map(({ record }) => providerRow(world, record.userId, monthData)),
      fields,
    ),
  )
}

const terminalOrders: Handler = ({ fields }, world) => ok(cutPage(ordersOf(world, fields.userId, fields), fields))

const links = ['sfa', 'partner'].flatMap((root): Link[] => {
  const link = (text: string, as: string, page: string): Link => ({ text, as, page: `/${root}/pages/youdian/${page}` })
  return [
    link('优店月年数据', 'youdian', 'yd/statistics3'),
    link('优店终端明细（240 家）', 'youdian', 'yd/statistics-detail'),
    link(
      '一家终端的各月数据',
      'youdian',
      'yd/statistics-detail2?userId=100251&userName=江岸区后湖快修店&customerStatus=HYJK',
    ),
    link('服务商的优店数据', 'provider', 'yd/statistics'),
    link('业务经理的优店数据', 'manager', 'yd/statistics2'),
    link('23年优店统计', 'provider', 'statistics'),
    link('优店考核', 'provider', 'examine'),
  ]
})

export default {
  title: '优店数据',
  after: ['network', 'youdian/programme'],
  endpoints: {
    'battery ydReportService/getYdReportByFwsUserId': report,
    'battery ydReportService/getFwsByManagerId': managedProviders,
    'battery ydReportService/getYdDetailById': scorecard,
    'battery ydReportService/getZdsReportByYdUserId': terminals,
    'battery ydReportService/getZdsReportByUserId': terminalMonths,
    'battery userReportService/queryYdFwsList': providerFigures,
    'battery userReportService/queryYdZdsList': terminalOrders,
  },
  // A function, so that `date` is the current month when the links are asked for; the list above
  // is built once at load.
  links: () => [
    ...links,
    { text: '优店考核的终端明细', as: 'provider', page: `/sfa/pages/youdian/zd-detail?date=${monthOf(Date.now())}` },
    {
      text: '优店考核的终端明细（600 家）',
      as: 'largeProvider',
      page: `/sfa/pages/youdian/zd-detail?date=${monthOf(Date.now())}`,
    },
  ],
} satisfies Area
