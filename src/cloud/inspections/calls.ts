import type { Change } from '@/common/records/action'
import { changedRecord, setsOnly } from '@/common/records/recordChange'
import { callOrderServer, type OrderServerCall } from '@/common/requests/backend'
import { sameCode, splitCodes } from '@/common/values/codes'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { jobCaller, ownDealerId } from '@/cloud/jobs/caller'
import { isOpen, type Inspection } from './inspections'

const service = 'order.base.service'

export async function readInspections(question: { qualityNo: string; qualityStatus: string | number }) {
  const { dealerId } = jobCaller()
  return rowsOf(await callOrderServer<Inspection[]>(service, 'queryTradeQualityList', { ...question, dealerId }))
}

export const readInspection = async (qualityId: string) =>
  dataOf(await callOrderServer<Inspection>(service, 'queryTradeQualityDetail', { qualityId }))

const change = (optCode: string, fields: OrderServerCall) =>
  callOrderServer(service, optCode, { ...fields, dealerId: ownDealerId() })

/** The start is only noted. */
export const startInspection = (qualityId: string): Change => ({
  record: setsOnly(`start of inspection ${qualityId}`, 'nothing'),
  send: () => change('savaQualityStartTime', { qualityId }),
})

/** An inspection that is still to be done when it is refused or finished. */
const openInspection = (qualityId: string, entered: object, isDone: (now: Partial<Inspection>) => boolean) =>
  changedRecord({
    name: `inspection ${qualityId}`,
    entered,
    async read() {
      const inspection = await readInspection(qualityId)
      return (
        inspection && {
          isOpen: isOpen(inspection),
          qualityStatus: inspection.qualityStatus,
          qualityImgs: inspection.qualityImgs,
        }
      )
    },
    shown: { isOpen: true },
    isDone,
  })

export const refuseInspection = (qualityId: string, reason: string): Change => ({
  record: openInspection(qualityId, { reason }, ({ qualityStatus }) => sameCode(qualityStatus, 5)),
  send: () => change('refuseTradeQuality', { reason, qualityId }),
})

interface InspectionReport {
  /** File ids, joined by ",". */
  photos: string
  result: string
  needChange: string
  remark: string
}

export const finishInspection = (qualityId: string, report: InspectionReport): Change => ({
  // The photos tell this report from a colleague's.
  record: openInspection(qualityId, report, ({ qualityImgs }) => {
    const photos = splitCodes(report.photos)
    return splitCodes(qualityImgs).some(id => photos.includes(id))
  }),
  send: () => change('finishTradeQuality', { qualityId, ...report }),
})
