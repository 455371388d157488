import { requests } from '@/common/requests/backend'
import { dataOf, pageOf } from '@/common/requests/reply'
import type { SfaGoodsRecord } from './records'

/** An empty text narrows nothing. */
interface GoodsQuestion {
  goodsKeyWord: string
  /** The category's code. */
  Type: string
  brands: string
  series: string
}

export const readGoodsPage = async (question: GoodsQuestion, page: number, limit: number) =>
  pageOf(await requests.sfa<SfaGoodsRecord[]>('order/goodsList', { ...question, page, limit }))

export const readGoods = async (goodsSku: string) =>
  dataOf(await requests.sfa<SfaGoodsRecord>('order/goodsInfo', { goodsSku }))
