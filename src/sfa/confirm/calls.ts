import { requests } from '@/common/requests/backend'
import { dataOf, rowsOf, type Maybe } from '@/common/requests/reply'
import type { PlacedOrder } from '../orders/records'
import type { SeriesLine } from './handOvers'

type Code = string | number

export interface PreOrderLine {
  goodsSku?: Code
  goodsName?: string
  goodsBrand?: string
  goodsCount?: Code
  zdsPrice?: Code
  /** 1: the reward `goodsCertificate` stands in place of the price. */
  isShowPrice?: Code
  goodsCertificate?: Code
}

/** One supplier's part. It goes back with the order, with all the fields that are not named here. */
export interface PreOrderGroup {
  distName?: string
  data?: Maybe<PreOrderLine[]>
  count?: Code
  amount?: Code
}

/**
 * `actId`, the campaign: 0 catalogue, 1 campaign page, 2 limited promotion, 3 marine batteries, 4 engine oil, 5 trade-in
 * coupons, 6 coupon purchase.
 */
type PreOrderQuestion = { actId: string; userId: string; id?: string }

export const readPreOrder = async (fields: PreOrderQuestion & { psUserId: string; psUserName: string }) =>
  rowsOf(await requests.sfa<PreOrderGroup[]>('actOrder/querySfaPreOrderList', fields))

export const readSeriesPreOrder = async (question: PreOrderQuestion, lines: SeriesLine[]) =>
  rowsOf(
    await requests.sfa<PreOrderGroup[]>('actOrder/querySfaPreOrderListV7', {
      ...question,
      dataArray: JSON.stringify(lines),
    }),
  )

/** The sales dealer id of a unit of the recycling chain. */
export const readSalesDealerId = async (recordId: Code) =>
  dataOf(await requests.recycling<Code>('appUserService/getSfaDealerId', { recordId }))

export type CartOrderFields = {
  orderId: ''
  dealerId: string
  addrId: string
  orderRemark: string
  /** JSON of the `PreOrderGroup`s. */
  dataArray: string
  userId: string
  actId: string
  /** 1 ordinary, 2 for a shop, 3 series, 4 trade-in. */
  actType: 1 | 2 | 3 | 4
  userActId: string
  orderType?: 'tradeIn'
  supperIds?: Code
  operationId: string
}

/** Makes one order for each group, and empties the cart. */
export const submitOrders = (fields: CartOrderFields) => requests.sfa<PlacedOrder[]>('order/submitOrders', fields)
