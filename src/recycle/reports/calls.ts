import { showRefusal, type Change } from '@/common/records/action'
import { patient, requests } from '@/common/requests/backend'
import { askQuietly } from '@/common/requests/quietly'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { isOneOf } from '@/common/values/codes'
import { daysAgo } from '@/common/values/dates'
import type { Id, ReportPlatform, ReportPlatformApplication } from './records'

// The platforms: who may report where, and who applies for it.

/** The platforms that the user may report to today. */
export const readUsablePlatforms = async (reportDate = daysAgo(0)) =>
  rowsOf(
    await requests.recycling<ReportPlatform[]>(
      'BaseRecordInfoService/queryCanuseReportPlatformByWd',
      { reportDate },
      patient,
    ),
  )

/** The platforms that a factory runs, with today's tonnes. */
export const readFactoryPlatforms = async (factoryId: Id) =>
  rowsOf(
    await requests.recycling<ReportPlatform[]>(
      '/reportOrderService/queryReportPlatformListByHSGC',
      {
        factoryId,
        reportDate: daysAgo(0),
      },
      patient,
    ),
  )

/** Every platform, whether or not the manager is admitted to it. */
export const readAllPlatforms = async () =>
  rowsOf(
    await requests.recycling<ReportPlatformApplication[]>(
      'BaseRecordInfoService/queryReportPlatformList',
      {
        reportDate: daysAgo(0),
      },
      patient,
    ),
  )

/** The text beside "报备平台申请". Nothing when it did not come; a refusal is told. */
export async function readApplicationNote() {
  const reply = await askQuietly(
    requests.recycling<string>('BaseRecordInfoService/querySczxReportPlatformInfo', {}),
    showRefusal,
  )
  return reply && String(dataOf(reply) ?? '')
}

export const readApplications = async () =>
  rowsOf(await requests.recycling<ReportPlatformApplication[]>('BaseRecordInfoService/queryReportPlatformList', {}))

/** Not applied for, or refused. */
export const mayApply = (row: ReportPlatformApplication) => isOneOf(row.reReportStatus, 0, 3)

const nameOf = ({ rpId }: ReportPlatformApplication) => `application for report platform ${rpId}`
const statesOf = (rows: ReportPlatformApplication[]) =>
  Object.fromEntries(rows.map(row => [nameOf(row), row.reReportStatus]))

export const applyForPlatforms = (platforms: ReportPlatformApplication[]): Change => ({
  record: {
    name: platforms.map(nameOf),
    read: async () => statesOf(await readApplications()),
    // One that was admitted meanwhile must not go back into its review.
    shown: statesOf(platforms),
    isDone: (now: ReturnType<typeof statesOf>) => platforms.every(row => isOneOf(now[nameOf(row)], 1, 2)),
  },
  send: () =>
    requests.recycling('BaseRecordInfoService/updateReportPlatformStatus', {
      type: '1',
      rpIds: platforms.map(({ rpId }) => rpId).join(','),
    }),
})
