import { patient, requests } from '@/common/requests/backend'
import { dataOf, type Maybe } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'

type Figure = Maybe<string | number>

export interface TradeInGoodsRow {
  /** The goods' id within the campaign, by which the cart knows it. */
  id?: Maybe<string | number>
  goodsName?: string
  /** The name that goes into the cart. */
  goods_name?: string
  /** The voucher for each battery, in yuan. */
  amount?: Figure
  countLeft?: Figure
}

export interface TradeInGoodsList {
  list?: Maybe<TradeInGoodsRow[]>
  /** What the buyer may still buy in the campaign. */
  countLeftTotal?: Figure
  /** The last day. */
  endTime?: Maybe<string>
}

interface Purchases {
  countBuy?: Figure
  /** Delivered, and the vouchers for that in yuan. */
  countSend?: Figure
  prize?: Figure
}

export interface TradeInProviderFigures extends Omit<Purchases, 'prize'> {
  countTotal?: Figure
  totalPrize?: Figure
  zdList?: Maybe<(Purchases & { userName?: string })[]>
  pxList?: Maybe<(Purchases & { product?: string; countTotal?: Figure })[]>
}

export const readGoods = async (dealerId: string, id?: string) =>
  dataOf(await requests.sfa<TradeInGoodsList>('actOtnApp/zdsList', { ...(id && { id }), dealerId }, 'GET'))

export const readProviderFigures = async (id?: string) =>
  dataOf(await requests.sfa<TradeInProviderFigures>('actOtnApp/fwsList', { id }, 'GET'))

/** Refused when the user's city is not one of the provider who shared the link. */
export const checkCity = async (sharer: string, id?: string) =>
  dataOf(
    await requests.recycling(
      'appOrderService/kCityCheck',
      { userId: sharer, userId1: sessionUser()?.userId, id },
      patient,
    ),
  )
