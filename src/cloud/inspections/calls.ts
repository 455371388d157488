import type { Change } from '@/common/records/action'
import { callOrderServer, type OrderServerCall } from '@/common/requests/backend'
import { isOneOf, sameCode } from '@/common/values/codes'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { jobCaller } from '@/cloud/jobs/caller'
import type { TradeQualityOrder } from './inspections'

const service = 'order.base.service'

const asDealer = <Data = unknown>(optCode: string, fields: OrderServerCall) =>
  callOrderServer<Data>(service, optCode, { ...fields, dealerId: jobCaller().dealerId })

export const readInspections = async (question: { qualityNo: string; qualityStatus: string | number }) =>
  rowsOf(await asDealer<TradeQualityOrder[]>('queryTradeQualityList', question))

export const readInspection = async (qualityId: string) =>
  dataOf(await callOrderServer<TradeQualityOrder>(service, 'queryTradeQualityDetail', { qualityId }))

/** The start is only noted: noting it twice does no harm. */
export const startInspection = (qualityId: string): Change => ({
  send: () => asDealer('savaQualityStartTime', { qualityId }),
})

export const refuseInspection = (qualityId: string, reason: string): Change => ({
  key: ['refuseTradeQuality', qualityId, reason],
  send: () => asDealer('refuseTradeQuality', { reason, qualityId }),
  isDone: async () => sameCode((await readInspection(qualityId))?.qualityStatus, 5),
})

interface InspectionReport {
  /** File ids, joined by ",". */
  photos: string
  result: string
  needChange: string
  remark: string
}

export const finishInspection = (qualityId: string, report: InspectionReport): Change => ({
  key: ['finishTradeQuality', qualityId, report],
  send: () => asDealer('finishTradeQuality', { qualityId, ...report }),
  // The photos and the result tell this report from a colleague's.
  async isDone() {
    const job = await readInspection(qualityId)
    return (
      isOneOf(job?.qualityStatus, 3, 4) && job?.qualityImgs === report.photos && job.qualityResult === report.result
    )
  },
})
