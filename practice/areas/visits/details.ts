/*
 * Reports a provider's field visits for one month, as statistics and as a downloadable sheet. Both
 * start from visitsOf, which gathers the visits of the provider and its employees and drops
 * repeats, so their figures agree. The links build page addresses that carry a customer, and where
 * needed a stored visit, as encoded JSON.
 */
import type { VisitKind } from '@/customerVisit/visits/records'
import { no, ok, PracticeFile, type Area, type Handler, type World } from '../../practice'
import { userByAccount } from '../../users'
import { customerOf, visited, type StoredVisit } from '../../visits/records'

/** The visits of a provider and its employees in a month, however often a shop was visited on one day. */
function visitsOf(world: World, userId: string, month: string) {
  // Employees are the users of type YG whose userPid is the provider. The pid is turned into a
  // string because userId is one and the comparison is strict.
  const staff = [...world.users.values()].filter(
    ({ record }) => record.userId === userId || (record.userType === 'YG' && String(record.userPid) === userId),
  )
  const ids = staff.map(({ record }) => record.userId)
  // Remembers visitor, shop and date of each visit already counted. Two visits by one person to
  // one shop on 2024-05-03 count once, with the earlier list entry kept; a colleague's visit there
  // on the same day counts separately.
  const days = new Set<string>()
  return world.fieldVisits.filter(({ visitorId, visitedUserId, visitSignInTime }) => {
    const day = `${visitorId} ${visitedUserId} ${visitSignInTime.slice(0, 10)}`
    const counts = ids.includes(visitorId) && visitSignInTime.startsWith(month) && !days.has(day)
    // Only visits that passed the staff and month tests are remembered, so the filter depends on
    // running through the list in order.
    if (counts) days.add(day)
    return counts
  })
}

/**
 * Groups follow the order in which their ids first appear and always hold at least one visit,
 * which is why callers may read `own[0]`.
 */
const grouped = (visits: StoredVisit[], key: 'visitorId' | 'visitedUserId') =>
  [...new Set(visits.map(visit => visit[key]))].map(id => visits.filter(visit => visit[key] === id))

const shopsIn = (visits: StoredVisit[]) => grouped(visits, 'visitedUserId').length

/**
 * The month must have the form YYYY-MM, as visits are matched by that prefix. If one person makes
 * three counted visits to two shops, list1 holds s1 3 and s2 2, list2 has one row, and list3 has
 * one row per shop.
 */
const statistics: Handler = ({ fields: { userId, month } }, world) => {
  if (!/^\d{4}-\d{2}$/.test(month)) return no('请选择月份')
  const visits = visitsOf(world, userId, month)
  return ok({
    list1: [{ s1: visits.length, s2: shopsIn(visits) }],
    list2: grouped(visits, 'visitorId').map(own => ({
      s1: own[0].visitorName,
      s2: own.length,
      s3: shopsIn(own),
    })),
    list3: grouped(visits, 'visitedUserId').map(own => ({
      s1: customerOf(world, own[0].visitedUserId)?.user_record_name,
      s4: own.length,
    })),
  })
}

const sheet: Handler = ({ fields: { userId, month } }, world) => {
  const rows = visitsOf(world, userId, month).map(visit => [
    customerOf(world, visit.visitedUserId)?.user_record_name,
    visit.visitorName,
    visit.visitSignInTime,
    visit.visitSignOutTime,
  ])
  // The sheet is plain text with tabs between cells and a line break between rows, header first. A
  // customer that is not found leaves its cell empty, since join writes undefined as an empty
  // string.
  const text = [['终端商名称', '姓名', '到店签到', '离店签退'], ...rows].map(row => row.join('\t')).join('\n')
  return new PracticeFile(text, 'application/vnd.ms-excel')
}

const pages = '/customerVisit/pages'

export default {
  title: '拜访与考勤',
  after: ['visits/visits'],
  endpoints: {
    'battery vlmVisit/queryFwsVisit': statistics,
    'battery vlmVisit/downloadVlmVisit': sheet,
  },
  open: ['battery vlmVisit/downloadVlmVisit'],
  links(world) {
    // Encoding is needed because the JSON may hold characters such as & that would end the
    // parameter. Properties in `more` win over the customer's.
    const infoOf = (userId: string, more?: Partial<StoredVisit>) =>
      encodeURIComponent(JSON.stringify({ ...customerOf(world, userId), ...more }))
    /** The newest visit of a kind by this account. */
    const stored = (account: string, kind: VisitKind, visitStatus: 1 | 2) => {
      // The account must exist in the world, or reading its record throws while the links are
      // built.
      const visitorId = userByAccount(world, account)!.record.userId
      const visit = world.fieldVisits.find(
        each => each.visitorId === visitorId && each.visitType === kind && each.visitStatus === visitStatus,
      )
      // Without a matching visit the link still opens its page, just with no visit parameters.
      if (!visit) return ''
      const { visitNo, visitedUserId } = visit
      return `info=${infoOf(visitedUserId, { visitNo, visitType: kind, visitStatus, visitorId })}&label=1`
    }
    return [
      {
        text: '大客户拜访',
        as: 'provider',
        page: `${pages}/FWS/bigCustomer?info=${infoOf(visited.key)}&label=1`,
      },
      { text: '大客户拜访（拜访中）', as: 'provider', page: `${pages}/FWS/bigCustomer?${stored('provider', 5, 1)}` },
      { text: '大客户拜访详情', as: 'provider', page: `${pages}/FWS/bigCustomerDetail?${stored('provider', 5, 2)}` },
      {
        text: '机油经销商拜访详情',
        as: 'oilrep',
        page: `${pages}/YWY/visited/detail?userType=3&${stored('oilrep', 3, 2)}`,
      },
      {
        text: '机油终端拜访详情',
        as: 'oilrep',
        page: `${pages}/YWY/visited/detail?userType=4&${stored('oilrep', 4, 2)}`,
      },
      { text: '拜访统计', as: 'provider', page: `${pages}/visitingStatistics` },
    ]
  },
} satisfies Area
