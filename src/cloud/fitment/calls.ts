import type { Change } from '@/common/records/action'
import { unreadRecord } from '@/common/records/recordChange'
import { callOrderServer } from '@/common/requests/backend'
import { queryBaseDictList } from '@/common/requests/dictionary'
import { quietly } from '@/common/requests/quietly'
import { ownUserId } from '@/cloud/jobs/caller'
import { errorTypes, type FitmentRecord } from './records'

export async function readErrorTypes() {
  const rows = (await quietly(queryBaseDictList('MODEL_MATCH_ERROR'))) ?? []
  return rows.length ? rows.map(({ name }) => name) : errorTypes
}

/** Reports that a battery does not fit the car. */
export const reportFitment = ({ sku, pp, cj, cx, pl }: FitmentRecord, errorType: string, content: string): Change => ({
  record: unreadRecord(`fitment of ${sku} to ${[pp, cj, cx, pl].join(' ')}`),
  send: () =>
    callOrderServer('carModels.dealer.service', 'addBaseModelsMatchingCorrect', {
      userId: ownUserId(),
      dicName: errorType,
      content,
      type: 2,
      goodsSku: sku,
      pp,
      cj,
      cx,
      pl,
    }),
})
