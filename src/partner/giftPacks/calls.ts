/*
 * Reads the gift packs of the logged-in user, and the goods that one kind of pack holds. Both hand
 * out plain lists, already taken out of their replies.
 */
import { requests } from '@/common/requests/backend'
import { dataOf, listIn, type Maybe } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { callOrders } from '@/jsIndex/orders/calls'
import type { GiftPackRecord } from './packs'

export async function readPacks() {
  const userId = sessionUser()?.userId
  // Nothing is asked without a user; callers can't tell this from a user who has no packs.
  if (!userId) return []
  return listIn(
    dataOf(
      await requests.recycling<GiftPackRecord[]>('userReportService/queryUserGiftList', { userId }, { verb: 'GET' }),
    ),
  )
}

type Code = string | number

export interface GiftGoodsRow {
  goodsId: Code
  goodsClassId?: Code
  gsMainPhotoId?: Code
  gsGoodsName?: string
  gsName?: string
  goodsIntegralPrice?: Code
  /** How many one pack holds. */
  goodsCount?: Code
}

export async function readPackGoods(bagType: string) {
  const reply = await callOrders<{ goodsList?: Maybe<GiftGoodsRow[]> }>('queryGiftGoodsList', { bagType })
  // The goods stand one level deeper, under `goodsList`.
  return listIn(dataOf(reply)?.goodsList)
}
