import { patient, requests } from '@/common/requests/backend'
import { dataOf, pageOf, rowsOf, type Maybe } from '@/common/requests/reply'
import type { GoodsChoice } from '@/sfa/goods/filter'

type Figure = Maybe<string | number>

export interface CouponGoods {
  id: string | number
  goodsModel?: string
  goodsBrand?: string
  goodsSeries?: string
  price?: Figure
  /** The shop coupons that one piece earns. */
  ydqPrice?: Figure
}

export interface CouponCampaigns {
  /** The coupon campaign's limits (pz) and what is ordered (xd), of start-stop batteries (qt) and others (fqt). */
  yd?: Maybe<{ pz_qt_count?: Figure; qt_xd_count?: Figure; pz_fqt_count?: Figure; fqt_xd_count?: Figure }>
  /** The trade-in coupon campaign; its type is a brand. */
  yjhx?: Maybe<{ id?: Figure; type?: string }>
}

export const optionTypes = { model: 3, brand: 1, series: 2 }

export const readGoodsOptions = async (userId: string, type: number) =>
  rowsOf(await requests.recycling<string[]>('ydSecBillsAppController/getGoodsListOption', { userId, type }, patient))

export const readCouponCampaigns = async (userId: string) =>
  dataOf(await requests.recycling<CouponCampaigns>('ydUserService/queryYdJxsAct', { userId }, patient))

export const readCouponGoods = async (
  userId: string,
  { key, brand, series, model }: GoodsChoice & { key: string },
  page: number,
  limit: number,
) =>
  pageOf(
    await requests.recycling<CouponGoods[]>(
      'ydSecBillsAppController/getGoodsList',
      {
        page,
        limit,
        key,
        userId,
        goodsBrand: brand,
        goodsSeries: series,
        goodsModel: model,
      },
      patient,
    ),
  )
