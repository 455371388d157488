import { showRefusal, type Change } from '@/common/records/action'
import { batchRecord } from '@/common/records/batchRecord'
import { patient, requests } from '@/common/requests/backend'
import { askQuietly } from '@/common/requests/quietly'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { isOneOf, sameCode } from '@/common/values/codes'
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

export const applyForPlatforms = (platforms: ReportPlatformApplication[]): Change => ({
  record: batchRecord({
    members: platforms,
    nameOf: ({ rpId }) => `application for report platform ${rpId}`,
    async read() {
      const rows = await readApplications()
      return ({ rpId }) => rows.find(row => sameCode(row.rpId, rpId))?.reReportStatus
    },
    // One that was admitted meanwhile must not go back into its review.
    shown: ({ reReportStatus }) => reReportStatus,
    isDone: status => isOneOf(status, 1, 2),
  }),
  send: () =>
    requests.recycling('BaseRecordInfoService/updateReportPlatformStatus', {
      type: '1',
      rpIds: platforms.map(({ rpId }) => rpId).join(','),
    }),
})
