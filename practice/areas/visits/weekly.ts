/*
 * Keeps weekly reports in the world and answers requests to list, read and save them. The list is
 * ordered newest first, and addReport depends on that order to number the next report. Samples are
 * created by start for the account "oilrep", and later saves go through the same addReport. The
 * visits area is named in after, since that is where the account is defined.
 */
import { weekRange } from '@/common/values/dates'
import type { StoredReport } from '@/customerVisit/weekly/report'
import { cutPage, noBody, okBody, type Area, type World } from '../../practice'
import { isFound } from '../../sales/answer'
import { userByAccount } from '../../users'

/**
 * Merges the field into the shared World type, so handlers here can use it without a cast; start
 * gives it its value.
 */
declare module '../../practice' {
  interface World {
    /** The newest first. */
    weeklyReports: (StoredReport & { userId: string })[]
  }
}

const keyWork =
  '1. 走访江岸、武昌两区十二家重点终端，协助三家完成换季陈列；\n2. 与武汉润达油品核对9月返利，确认补货5W-30共四十箱；\n3. 跟进青山区新开终端的首单。'

function addReport(world: World, report: Omit<StoredReport, 'weeklyNo'> & { userId: string }) {
  // Cuts the two letters off the newest number and counts on. An empty list starts from 960000, so
  // the first report is ZB960001 and the second ZB960002.
  const last = Number(world.weeklyReports[0]?.weeklyNo.slice(2) ?? 960000)
  // weeklyNo stands after the spread, so a number that came along with the report cannot replace
  // the new one. Adding anywhere but the front would make the next number a repeat.
  world.weeklyReports.unshift({ ...report, weeklyNo: `ZB${last + 1}` })
}

function start(world: World) {
  // A list that already exists is kept, so starting again adds no second set of samples.
  if (world.weeklyReports) return
  // Set before the author is looked up, so the handlers have a list to work on even when the
  // account is absent.
  world.weeklyReports = []
  // The samples run from three weeks ago to last week, because each goes to the front: last week's
  // report ends up first as ZB960003. Its amount is a text and the others are numbers, so pages
  // meet both forms.
  const author = userByAccount(world, 'oilrep')?.record
  if (!author) return
  for (const weeksAgo of [3, 2, 1])
    addReport(world, {
      userId: author.userId,
      userName: author.userContactName,
      weeklyPeriod: weekRange(Date.now() - weeksAgo * 7 * 86_400_000)!.join('~'),
      thisWeekTotalAmount: weeksAgo === 1 ? '128.65' : 12.5,
      thisWeekKeyWork: keyWork,
      thisWeekHandleItem: '宜昌仓库5W-40缺货，需协调调拨',
      nextWeekGoalAmount: '150',
      nextWeekScheduling: JSON.stringify([
        { scheduleDate: '8月12日', scheduleCity: '武汉市' },
        { scheduleDate: '8月13日-8月15日', scheduleCity: '宜昌市、恩施土家族苗族自治州、荆州市、襄阳市' },
      ]),
      nextWeekKeyWork: '拜访宜昌五家经销商，落实四季度订货计划',
    })
}

export default {
  title: '拜访与考勤',
  after: ['visits/visits'],
  start,
  endpoints: {
    'sfa vlmVisit/queryVisitWeeklyList': ({ fields }, { weeklyReports }) => {
      const { userId, keyName, weeklyPeriod } = fields
      const rows = weeklyReports
        .filter(report => report.userId === userId && (!weeklyPeriod || report.weeklyPeriod === weeklyPeriod))
        .filter(({ userName }) => isFound(keyName, [userName ?? '']))
        .map(({ weeklyNo, userName, weeklyPeriod: week, thisWeekTotalAmount, nextWeekGoalAmount }) => ({
          weeklyNo,
          userName,
          weeklyPeriod: week,
          thisWeekTotalAmount,
          nextWeekGoalAmount,
        }))
      // No match gives a null body, not an empty list. The total is that of all matches, before
      // the page is cut.
      return okBody(rows.length ? { list: cutPage(rows, fields), total: rows.length } : null)
    },
    'sfa vlmVisit/queryVisitWeeklyInfo': ({ fields }, { weeklyReports }) =>
      okBody(weeklyReports.find(({ weeklyNo }) => weeklyNo === fields.weeklyNo)),
    'sfa vlmVisit/saveWeeklyInfo': ({ fields }, world) => {
      const { userId, weeklyPeriod } = fields
      // Periods are compared as exact text, so the same week written differently counts as another
      // period.
      const exists = world.weeklyReports.some(
        report => report.userId === userId && report.weeklyPeriod === weeklyPeriod,
      )
      // Tested before exists, so an incomplete report gets this message whatever the search found.
      if (!userId || !weeklyPeriod) return noBody('周报信息不完整')
      if (exists) return noBody('该周期周报已存在')
      // The checked userId and the name follow the spread so that they win. An empty name also
      // falls back to the user's contact name.
      addReport(world, {
        ...fields,
        userId,
        userName: fields.userName || world.users.get(userId)?.record.userContactName,
      })
      return okBody()
    },
  },
  // The detail link opens the report that is newest when the links are built.
  links: ({ weeklyReports }) => [
    { text: '周报', as: 'oilrep', page: '/customerVisit/pages/weekly/weeklyList' },
    { text: '新增周报', as: 'oilrep', page: '/customerVisit/pages/weekly/addWeekly' },
    { text: '周报：选择地区', as: 'oilrep', page: '/customerVisit/pages/weekly/selectArea' },
    {
      text: '周报详情',
      as: 'oilrep',
      page: `/customerVisit/pages/weekly/weeklyDetail?weeklyNo=${weeklyReports[0]?.weeklyNo}`,
    },
  ],
} satisfies Area
