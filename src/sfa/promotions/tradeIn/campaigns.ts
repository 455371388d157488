/*
 * Turns the replies about trade-in campaigns into what pages show: the campaigns under way or
 * over, and the figures of one campaign summed over its terminals.
 */
import { serverTime } from '@/common/values/dates'
import { exact, sum } from '@/common/values/numbers'
import { listIn } from '@/common/requests/reply'
import type { CampaignDetail, TradeInCampaign } from './calls'

/** The campaigns that have begun, by the phone's clock. */
export const begunCampaigns = (rows: TradeInCampaign[], now = Date.now()) =>
  rows
    .filter(row => !(serverTime(row.start_time) > now))
    .map(row => ({ ...row, ended: serverTime(row.end_time) < now }))

export function campaignFigures({ actGoodsList, zdsList }: CampaignDetail = {}) {
  const lines = listIn(actGoodsList)
  // Goods taken back count against those bought: 10 bought and 3 taken back give 7.
  const terminals = listIn(zdsList).map(row => ({
    name: row.dealer_name,
    bought: exact(row.goods_count).minus(exact(row.sh_count)).toNumber(),
    delivered: exact(row.ps_num).toNumber(),
  }))
  // Without goods lines the rules are an empty record, so their fields can be read without a
  // check.
  return {
    rules: lines[0] ?? {},
    models: lines.map(line => [line.goods_brand, line.goods_model, line.goods_series].join('/')).join(','),
    terminals,
    bought: sum(...terminals.map(row => row.bought)).toNumber(),
    delivered: sum(...terminals.map(row => row.delivered)).toNumber(),
  }
}
