import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { callSales } from '@/common/requests/backend'
import { anyDataOf, listIn, type Maybe } from '@/common/requests/reply'
import { neededUserId, sessionUser } from '@/common/session/current'
import { exact } from '@/common/values/numbers'
import { askPage } from '../lists/calls'
import type { StoredReport, WeeklyReport } from './report'

const listPath = '/vlmVisit/queryVisitWeeklyList'
const author = () => ({ userId: neededUserId(), userType: sessionUser()?.userType })

export const readReports = async (keyName: string, page: number, limit: number) =>
  askPage<StoredReport>(listPath, { ...author(), keyName, page, limit }, 'GET')

export const hasReport = async (weeklyPeriod: string) =>
  (await askPage<StoredReport>(listPath, { ...author(), weeklyPeriod }, 'GET')).rows.length > 0

export const readReport = async (weeklyNo: string | undefined) =>
  anyDataOf(await callSales<StoredReport>('/vlmVisit/queryVisitWeeklyInfo', { weeklyNo }, 'GET'))

/** The user's reports of a week. Unlike for the list, a refusal doesn't say that there is none. */
async function readFiled(weeklyPeriod: string) {
  const reply = await callSales<{ list?: Maybe<StoredReport[]> }>(listPath, { ...author(), weeklyPeriod }, 'GET')
  return listIn(anyDataOf(reply)?.list)
}

const amountsIn = ({ thisWeekTotalAmount, nextWeekGoalAmount }: Partial<StoredReport>) =>
  `${exact(thisWeekTotalAmount)} ${exact(nextWeekGoalAmount)}`

/** A week has one report. */
export const saveReport = (weeklyPeriod: string, report: WeeklyReport): Change => ({
  record: changedRecord({
    name: `report of ${weeklyPeriod}`,
    entered: 'forms',
    read: async () => ({ filed: (await readFiled(weeklyPeriod)).map(amountsIn) }),
    shown: { filed: [] },
    isDone: ({ filed }) => filed.includes(amountsIn(report)),
  }),
  send: async () =>
    callSales('/vlmVisit/saveWeeklyInfo', {
      ...author(),
      userName: sessionUser()?.recordName,
      weeklyPeriod,
      ...report,
    }),
})
