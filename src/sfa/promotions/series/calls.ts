/*
 * Reads the goods of the V7 series for the series order, in a single request.
 */
import { requests } from '@/common/requests/backend'
import { rowsOf } from '@/common/requests/reply'
import { loginUserId, ownUserId } from '@/sfa/cart/buyer'
import type { CartLine } from '@/sfa/cart/calls'

export interface SeriesGoods extends Pick<CartLine, 'goodsName' | 'goodsBrand' | 'lsjPrice' | 'zdsPrice'> {
  actGoodsId: string | number
}

/**
 * Only page 1 is asked for, so the limit of 999 is also the most rows that the list can show.
 */
export const readSeriesGoods = async () =>
  rowsOf(
    await requests.sfa<SeriesGoods[]>('actOrder/listActGoods', {
      actId: 0,
      pageType: 'V7',
      series: 'V7',
      page: 1,
      limit: 999,
      sfaUserId: ownUserId(),
      userId: loginUserId(),
    }),
  )
