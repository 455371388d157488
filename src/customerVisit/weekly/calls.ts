import type { Change } from '@/common/records/action'
import { callSales } from '@/common/requests/backend'
import { dataOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { askPage } from '../lists/calls'
import type { StoredReport, WeeklyReport } from './report'
import { isStoredAs } from './stored'

const author = () => ({ userId: sessionUser()?.userId, userType: sessionUser()?.userType })

const askReports = (fields: { weeklyPeriod: string } | { keyName: string; page: number; limit: number }) =>
  askPage<StoredReport>('/vlmVisit/queryVisitWeeklyList', { ...author(), ...fields }, 'GET')

export const readReports = (keyName: string, page: number, limit: number) => askReports({ keyName, page, limit })

export const hasReport = async (weeklyPeriod: string) => (await askReports({ weeklyPeriod })).rows.length > 0

export const readReport = async (weeklyNo: string | undefined) =>
  dataOf(await callSales<StoredReport>('/vlmVisit/queryVisitWeeklyInfo', { weeklyNo }, 'GET'))

export const saveReport = (weeklyPeriod: string, report: WeeklyReport): Change => ({
  key: ['weekly report', weeklyPeriod, report],
  send: () =>
    callSales('/vlmVisit/saveWeeklyInfo', {
      ...author(),
      userName: sessionUser()?.recordName,
      weeklyPeriod,
      ...report,
    }),
  async isDone() {
    const { rows } = await askReports({ weeklyPeriod })
    const stored = await Promise.all(rows.map(({ weeklyNo }) => readReport(weeklyNo)))
    return stored.some(one => isStoredAs(one, report))
  },
})
