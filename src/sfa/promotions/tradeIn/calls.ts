import { patient, requests } from '@/common/requests/backend'
import { dataOf, rowsOf, type Maybe } from '@/common/requests/reply'
import { loginUserId, ownUserId } from '@/sfa/cart/buyer'

type Figure = Maybe<string | number>

interface Period {
  start_time?: string
  end_time?: string
}

export interface TradeInCampaign extends Period {
  id: string | number
  goods_brand?: string
  /** The most for a terminal whose licence is approved, and the most for all. */
  zds_max_num1?: Figure
  all_num?: Figure
}

/** The first line carries the rules. */
interface CampaignGoodsLine extends Omit<TradeInCampaign, 'id'> {
  goods_model?: string
  goods_series?: string
  zds_max_num?: Figure
}

interface TerminalFigures {
  dealer_name?: string
  /** Bought, taken back, and delivered within the campaign's period. */
  goods_count?: Figure
  sh_count?: Figure
  ps_num?: Figure
}

export interface CampaignDetail {
  actGoodsList?: Maybe<CampaignGoodsLine[]>
  zdsList?: Maybe<TerminalFigures[]>
}

/** The period and the three last figures are read from the first row. */
export interface PromotionGoodsRow extends Period {
  actGoodsId?: string | number
  goods_sku?: string
  goods_name?: string
  goods_price?: Figure
  /** The trade-in reward, which stands in place of the price when `is_show_price` is 1. */
  goods_certificate?: Figure
  is_show_price?: Figure
  /** The most that the buyer may buy, what it has bought, and what all buyers have. */
  max_num?: Figure
  use_inventory?: Figure
  use_inventory_all?: Figure
}

export const readCampaigns = async () =>
  rowsOf(await requests.recycling<TradeInCampaign[]>('appUserService/queryFWSact', { userId: loginUserId() }, patient))

export const readCampaignDetail = async (actId?: string) =>
  dataOf(await requests.sfa<CampaignDetail>('newAct/queryActeDetail', { actId, supperId: ownUserId() }, 'GET'))

export const readPromotionGoods = async (fields: { userId: string; dealerId: string; id?: string }) =>
  rowsOf(await requests.sfa<PromotionGoodsRow[]>('newAct/queryGoodsList', fields, 'GET'))
