import type { Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { passes } from '@/common/forms/checks'
import { isSet } from '@/common/values/codes'
import { exact } from '@/common/values/numbers'
import { dataOf, rowsOf, type Maybe } from '@/common/requests/reply'
import { neededUserId } from '@/common/session/current'
import { loginUserId, ownUserId } from '@/sfa/cart/buyer'
import { costOf, tooFew, type PrizeCounts } from './prizes'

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

export interface MarineTerminalFigures extends MarineFigures {
  /** Delivered and not exchanged yet. */
  wdjNum?: Count
}

export interface MarineTerminalRow extends Partial<Record<keyof PrizeCounts, Count>> {
  dealerName?: Maybe<string>
  cgNum?: Count
  psNum?: Count
}

export interface MarineProviderFigures extends MarineFigures {
  /** When prizes can be had. */
  startTime?: Maybe<string>
  endTime?: Maybe<string>
  list?: Maybe<MarineTerminalRow[]>
}

export const readMarineGoods = async () =>
  rowsOf(await requests.sfa<MarineGoodsRow[]>('newAct/queryCYGoodsList', { userId: loginUserId() }))

export const readTerminalFigures = async () =>
  dataOf(await requests.sfa<MarineTerminalFigures>('newAct/queryCYzdsData', { userId: loginUserId() }))

export const readProviderFigures = async () =>
  dataOf(
    await requests.sfa<MarineProviderFigures>('newAct/queryCYfwsData', {
      userId: loginUserId(),
      supperId: ownUserId(),
    }),
  )

/**
 * A shop exchanges once. The batteries that it has exchanged tell whether it did, maybe with other prizes or on another
 * phone.
 */
export function exchangePrizes(counts: PrizeCounts, figures: () => Promise<MarineTerminalFigures | undefined>): Change {
  const num = costOf(counts)
  const fields = { num, ...counts }
  return {
    key: ['marine prizes', fields],
    async before() {
      const now = await figures()
      return passes([
        [isSet(now?.djNum), '已兑换'],
        [exact(now?.wdjNum).lt(num), tooFew],
      ])
    },
    send: () => requests.sfa('newAct/cyZDSdh', { userId: neededUserId(), ...fields }),
    isDone: async () => exact((await figures())?.djNum).eq(num),
  }
}
