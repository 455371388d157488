import { dataOf, listIn, type Maybe } from '@/common/requests/reply'
import { wholesaleId } from '@/common/session/roles'
import { askPoints } from '../account/account'

export interface PointsGoodsRow {
  goodsId?: string | number
  goodsName?: string
  /** The price in points. */
  goodsDiscountPrice?: string | number
  goodsMainPhotoId?: string | number
}

/** The families of goods: the mall's, those for coins, the quality goods, and the regional campaign's. */
export const platforms = { mall: 1, coins: 2, quality: 3, vitality: 4 }

/** How goods can be sorted; the first stands for no choice. */
export const sortOrders = [
  { text: '排序', sort: { sortTypeName: 1, sortTypeValue: 0 } },
  { text: '按销量从高到低', sort: { sortTypeName: 1, sortTypeValue: 0 } },
  { text: '按积分从高到低', sort: { sortTypeName: 3, sortTypeValue: 0 } },
  { text: '按积分从低到高', sort: { sortTypeName: 3, sortTypeValue: 1 } },
]

export interface GoodsQuestion {
  goodsPlatform: number
  key?: string
  pageNo: number
  pageSize: number
  /** From and to how many points; texts go out as they were typed. */
  price?: [low: number | string, high: number | string]
  /** Nothing for all classes. */
  goodsClass?: string | number
  sort?: (typeof sortOrders)[number]['sort']
}

interface GoodsAnswer {
  goodsList?: Maybe<PointsGoodsRow[]>
  totalCount?: Maybe<number | string>
}

export async function searchGoods(question: GoodsQuestion) {
  const { price: [lowest, highest] = [0, 99999], goodsClass = null, sort = sortOrders[0].sort, ...more } = question
  const reply = await askPoints<GoodsAnswer>('integral.goods.service', 'searchIntegralGoodsInSolr', {
    dealerId: wholesaleId(),
    goodsVisibleDealer: '15',
    isVirtual: 1,
    ...more,
    price: { lowPrice: lowest, higPrice: highest },
    shopClassList: [goodsClass],
    sort,
  })
  const { goodsList, totalCount } = dataOf(reply) ?? {}
  return { rows: listIn(goodsList), total: totalCount }
}

/** The first of the quality goods, whatever their class and price. */
export const readQualityGoods = async (pageSize: number) =>
  (await searchGoods({ goodsPlatform: platforms.quality, key: '', pageNo: 1, pageSize })).rows

export interface GoodsClass {
  pClassName?: string
  pGcId?: string | number
}

export const readGoodsClasses = async () =>
  listIn(dataOf(await askPoints<GoodsClass[]>('integral.goods.service', 'queryIntegralGoodsClass', { classType: 1 })))
