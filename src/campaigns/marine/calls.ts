import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { exact } from '@/common/values/numbers'
import { dataOf, rowsOf, type Maybe } from '@/common/requests/reply'
import { neededUserId } from '@/common/session/current'
import { loginUserId, ownUserId } from '@/sfa/cart/buyer'
import { costOf, type PrizeCounts } from './prizes'

type Count = Maybe<string | number>

export interface MarineGoodsRow {
  /** Its id within the campaign. */
  id?: string | number
  goods_sku?: string
  goods_name?: string
  start_time?: Maybe<string>
  end_time?: Maybe<string>
  /** How many batteries the shop can buy in the whole campaign, and how many it has ordered. */
  allNum?: Count
  xdNum?: Count
}

/** The batteries that a shop, or all shops of a provider, bought, got and exchanged for prizes. */
interface MarineFigures {
  cgNum?: Count
  psNum?: Count
  djNum?: Count
}

export interface MarineShopFigures extends MarineFigures {
  /** Delivered and not exchanged yet. */
  wdjNum?: Count
}

export interface MarineShopRow extends Partial<Record<keyof PrizeCounts, Count>> {
  dealerName?: Maybe<string>
  cgNum?: Count
  psNum?: Count
}

export interface MarineProviderFigures extends MarineFigures {
  /** When prizes can be had. */
  startTime?: Maybe<string>
  endTime?: Maybe<string>
  list?: Maybe<MarineShopRow[]>
}

export const readMarineGoods = async () =>
  rowsOf(await requests.sfa<MarineGoodsRow[]>('newAct/queryCYGoodsList', { userId: loginUserId() }))

export const readShopFigures = async () =>
  dataOf(await requests.sfa<MarineShopFigures>('newAct/queryCYzdsData', { userId: loginUserId() }))

export const readProviderFigures = async () =>
  dataOf(
    await requests.sfa<MarineProviderFigures>('newAct/queryCYfwsData', {
      userId: loginUserId(),
      supperId: ownUserId(),
    }),
  )

/** A shop exchanges once: the batteries that it has exchanged tell whether it did. */
export function exchangePrizes(counts: PrizeCounts, { djNum, wdjNum }: MarineShopFigures): Change {
  const batteries = costOf(counts)
  return {
    record: changedRecord({
      name: 'marine prizes',
      entered: counts,
      async read() {
        const now = await readShopFigures()
        return now && { djNum: now.djNum, wdjNum: now.wdjNum }
      },
      shown: { djNum, wdjNum },
      isDone: now => exact(now.djNum).eq(batteries),
    }),
    send: () => requests.sfa('newAct/cyZDSdh', { userId: neededUserId(), num: batteries, ...counts }),
  }
}
