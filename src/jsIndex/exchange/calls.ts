/*
 * Reads goods that can be exchanged for points, prices an exchange for an address and builds the
 * change that orders it. The priced exchange links the last two steps: its amounts and address go
 * into the order just as the server gave them, and only the payable sum is worked out here. The
 * record that goes with the change describes how to find the new order again among the user's
 * exchanges.
 */
import { withQuery } from '@/app/registry'
import type { Change } from '@/common/records/action'
import { addedRow } from '@/common/records/addedRow'
import { wholeList } from '@/common/records/wholeList'
import { callOrderServer, orderFile, type Fields } from '@/common/requests/backend'
import { isSet, sameCode } from '@/common/values/codes'
import { sum } from '@/common/values/numbers'
import { brokenText, dataOf, listIn, Refusal, type Maybe } from '@/common/requests/reply'
import { wholesaleId } from '@/common/session/roles'
import { employeeId, neededWholesaleId } from '../account/account'
import type { ReceiverAddress } from '../addresses/records'
import { callOrders, readPointsOrders } from '../orders/calls'
import type { PointsOrderGoods } from '../orders/records'

type Code = string | number

/** What can be exchanged of a goods. */
interface PointsSku {
  gsId?: Code
  gsName?: string
  gsGoodsName?: string
  /** In points. */
  gsDiscountPrice?: Code
  /** The freight, in points. */
  yfPrice?: Code
  /** -1: off the shelf. */
  gsStatus?: Code
}

interface GoodsReply {
  integralGoodsDto?: Maybe<{ goodsMobileDetail?: string }>
  integralGoodsSkuList?: Maybe<PointsSku[]>
  goodsPhotoRelaList?: Maybe<{ gpImgId?: Code }[]>
}

export interface PointsGoods {
  sku: PointsSku
  /** The file ids of its pictures, the main one first. */
  photos: Code[]
  detail?: string
}

/** Nothing for a goods of which there is no variant to exchange. */
export async function readGoods(goodsId: string): Promise<PointsGoods | undefined> {
  const fields = { goodsId, gsStatus: 0, dealerId: wholesaleId() }
  const reply = await callOrderServer<GoodsReply>('integral.goods.service', 'queryIntegralGoodsDetailForApp', fields)
  const { integralGoodsDto, integralGoodsSkuList, goodsPhotoRelaList } = dataOf(reply) ?? {}
  // Only the first variant counts; when there is none, the whole result is undefined, even if
  // pictures or a description came.
  const sku = listIn(integralGoodsSkuList).at(0)
  // An empty array flattens away, so pictures without an id leave no gap in the list.
  const photos = listIn(goodsPhotoRelaList).flatMap(({ gpImgId }) => (isSet(gpImgId) ? gpImgId! : []))
  return sku && { sku, photos, detail: (integralGoodsDto || undefined)?.goodsMobileDetail }
}

export interface ExchangeGoods {
  goodsId: string
  gsId: string
  goodsCount: string
}

interface PricedGoods extends PointsOrderGoods {
  gsMainPhotoId?: Code
  goodsMainPhotoId?: Code
}

interface PriceReply {
  /** Empty when there is no address at all. */
  defalutAddress?: Maybe<ReceiverAddress>
  goodsList?: Maybe<PricedGoods[]>
  deliveryTotalAmount?: Maybe<Code>
  integralTotalAmount?: Maybe<Code>
  orderTotalAmount?: Maybe<Code>
  cashTotalAmount?: Maybe<Code>
}

/** An exchange with its price for one address. */
export interface PricedExchange {
  /**
   * Undefined when the server's answer names no address with an id. For a picked address,
   * priceForAddress takes that as the sign that it is gone, and prices again without one.
   */
  address?: ReceiverAddress
  goods: PointsOrderGoods[]
  delivery: Code
  /** The goods and their freight. */
  payable: string
  order: Code
  cash: Code
}

/**
 * A function, so that the ids are read at each call: once for pricing and again for ordering.
 */
const whoBuys = () => ({ currentUserId: wholesaleId(), ygUserId: employeeId() })

/**
 * The variant's own picture goes before that of the goods. Both ids are taken out of the line and
 * replaced by the one image made from them.
 */
const lineOf = ({ gsMainPhotoId, goodsMainPhotoId, ...goods }: PricedGoods): PointsOrderGoods => ({
  ...goods,
  skuInfo: goods.gsSkuInfo,
  goodsMainImage: orderFile(isSet(gsMainPhotoId) ? gsMainPhotoId : goodsMainPhotoId),
})

/** Without an address the server takes the default one. */
export async function priceExchange(
  goods: ExchangeGoods,
  currentReceiveId: string,
): Promise<PricedExchange | undefined> {
  const fields = { ...whoBuys(), orderGoodsArr: [goods], currentReceiveId }
  const reply = await callOrders<PriceReply>('balanceIntegralGoodsInfoForOrder', fields)
  const priced = dataOf(reply)
  // An answer without data gives undefined, whereas data without a price in points is thrown as a
  // Refusal below.
  if (!priced) return undefined
  const { defalutAddress, goodsList, deliveryTotalAmount, integralTotalAmount, orderTotalAmount, cashTotalAmount } =
    priced
  // Nothing to pay is a 0: without a price nothing is ordered.
  if (integralTotalAmount == null || integralTotalAmount === '') throw new Refusal(reply, brokenText)
  // With 500 points for the goods and 20 for freight, payable is "520". It is a text because
  // checkPrice compares it strictly with that of a second reading; a number on one side would
  // always count as a changed price.
  return {
    address: defalutAddress && isSet(defalutAddress.dOrderReceiverId) ? defalutAddress : undefined,
    goods: listIn(goodsList).map(lineOf),
    delivery: deliveryTotalAmount || 0,
    payable: sum(integralTotalAmount, deliveryTotalAmount).toString(),
    order: orderTotalAmount ?? '',
    cash: cashTotalAmount ?? '',
  }
}

interface PlacedExchange {
  orderId?: Code
  /** 1: there were enough points. */
  paysucc?: Code
}

const readExchanges = () => wholeList((page, limit) => readPointsOrders('SELF', page, limit), 100)

export const exchangeList = withQuery('/jsIndex/pages/integral/list', { platform: 'SELF' })

/**
 * The record of a placed exchange carries this name, and useExchange hands the same one to
 * useLostOrder, so both must go on using this constant.
 */
export const newExchange = 'new exchange'

export function submitExchange(
  goods: ExchangeGoods,
  { address, goods: lines, delivery, payable, order, cash }: PricedExchange,
  orderMsg: string,
): Change<PlacedExchange> {
  // Filled when the change is built, not when it is sent: what goes out is the price the user saw,
  // which useExchange compares with a fresh one just before.
  const fields: Fields = {
    ...whoBuys(),
    orderGoodsArr: [goods],
    currentReceiveId: address?.dOrderReceiverId,
    payType: '2',
    deliveryType: '2',
    deliveryInfo: '物流快递',
    shipPrice: delivery,
    orderPrice: order,
    goodsCashPrice: cash,
    goodsIntegralPrice: payable,
    buyType: '',
    giftId: '',
    orderMsg,
    orderType: '1',
    orderSource: '112',
  }
  return {
    record: addedRow({
      name: newExchange,
      listedOn: exchangeList,
      // Goods and address are chosen on other pages.
      entered: { goods, address: address?.dOrderReceiverId, orderMsg },
      readRows: readExchanges,
      showsLate: () => true,
      idOf: row => row.orderId,
      // A row is this exchange when one of its goods has the same count and the name of a priced
      // line. Two pieces of a goods do not match a row with three. Address and message play no
      // part.
      isThisOne: row =>
        listIn(row.integralDealerOrderGoodsList).some(
          ({ goodsName, goodsCount }) =>
            sameCode(goodsCount, goods.goodsCount) && lines.some(line => line.goodsName === goodsName),
        ),
    }),
    // Called for its effect alone, the id it gives being dropped. useExchange puts its own step in
    // place of this one and therefore has to call it first.
    before: async () => void neededWholesaleId(),
    send: () => callOrders('submitIntegralGoodsInfoForOrder', fields),
  }
}
