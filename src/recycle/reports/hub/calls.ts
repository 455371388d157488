import { showRefusal, type Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { isOneOf, sameCode } from '@/common/values/codes'
import { askQuietly } from '@/common/requests/quietly'
import { dataOf, rowsOf } from '@/common/requests/reply'
import type { ReportPlatformApplication } from '../records'

/** The text beside "报备平台申请". Nothing when it did not come; a refusal is told. */
export async function readApplicationNote() {
  const reply = await askQuietly(
    requests.doPostRecycle<string>('BaseRecordInfoService/querySczxReportPlatformInfo', {}),
    showRefusal,
  )
  return reply && String(dataOf(reply) ?? '')
}

export const readApplications = async () =>
  rowsOf(await requests.doPostRecycle<ReportPlatformApplication[]>('BaseRecordInfoService/queryReportPlatformList', {}))

export function applyForPlatforms(platforms: ReportPlatformApplication[]): Change {
  const rpIds = platforms.map(({ rpId }) => rpId).join(',')
  return {
    key: ['applyForPlatforms', rpIds],
    send: () => requests.doPostRecycle('BaseRecordInfoService/updateReportPlatformStatus', { type: '1', rpIds }),
    async isDone() {
      const applied = (await readApplications()).filter(row => isOneOf(row.reReportStatus, 1, 2))
      return platforms.every(({ rpId }) => applied.some(row => sameCode(row.rpId, rpId)))
    },
  }
}
