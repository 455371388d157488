/*
 * Reads the home campaign's progress and goods from the sales backend, both under the one fixed
 * campaign id.
 */
import { requests } from '@/common/requests/backend'
import { anyDataOf, rowsOf, type Maybe } from '@/common/requests/reply'

export const homeCampaignId = 1

export interface CampaignProgress {
  saledCount?: Maybe<string | number>
  actCount?: Maybe<string | number>
  endTime?: string
}

export interface CampaignGoods {
  goodsSku?: string
}

export async function readCampaignProgress() {
  const fields = { actId: homeCampaignId }
  const reply = await requests.sfa<{ actGoodsNum?: Maybe<CampaignProgress> }>('actOrder/queryActInfo', fields)
  // Null becomes undefined as well, so a caller has a single value to test for when there is no
  // progress.
  return anyDataOf(reply)?.actGoodsNum || undefined
}

export const readCampaignGoods = async () =>
  rowsOf(await requests.sfa<CampaignGoods[]>('actOrder/queryActGoodsList', { actId: homeCampaignId }))
