/*
 * Offers links to the pages where incoming batteries are confirmed. The provider's page gets its
 * data as a hand-over computed from a sample order, while the transfer point's pages get only ids
 * in their address. The sample orders have to be in the world before the links are built.
 */
import { sum } from '@/common/values/numbers'
import { detailOf } from '../../oldBatteries/orderReplies'
import { sampleOrders } from '../../oldBatteries/samples'
import { companies } from '../../oldBatteries/units'
import type { Area, World } from '../../practice'

const { withCards, withCoupons, withAdvance } = sampleOrders

/** What the detail hands over when the provider changes no weight and repays 100 yuan. */
function campaignReceipt(world: World) {
  // The `!` relies on the sample order with cards being in `world.outOrders` already.
  const detail = detailOf(world, world.outOrders.get(withCards)!)
  const lines = detail.goodsList.map(line => ({
    goodsCount: line.og_goods_num,
    payTypeCount: 0,
    goodsType: line.og_goods_type,
    payType: line.og_pay_type,
    goodsWeigth: line.og_goods_weight,
    payCityPrice: line.og_price,
    goodsPayPrice: line.og_goods_price,
  }))
  const goodsPayPrice = sum(...lines.map(line => line.goodsPayPrice)).toNumber()
  // The lines go along as JSON text, next to the full detail. A detail without a `receivingOrder`
  // gets an empty object, and only cards with a reward price are kept.
  return {
    rkInfo: { outId: withCards, goodsPayPrice, priceInfo: JSON.stringify(lines), hkAmount: '100' },
    rkOrderInfo: {
      ...detail,
      receivingOrder: detail.receivingOrder ?? {},
      order: { ...detail.order, krqPrice: 16 },
      warrantyList: detail.warrantyList?.filter(card => card.reward_price),
    },
  }
}

const fromProvider = (outId: string) =>
  `/recycle/pages/batterRecycle/queryOutOrderGoods?outId=${outId}&creditUserId=${companies.provider}&recycleFactoryId=${companies.transferPoint}`

export default {
  title: '旧电订单',
  after: ['oldBatteries/orders'],
  links: world => [
    {
      text: '确认入库：打卡与照片',
      as: 'provider',
      page: '/recycle/pages/batterySale/gork',
      handOver: campaignReceipt(world),
    },
    { text: '转运点入库：电子券与工厂代付', as: 'transferPoint', page: fromProvider(withCoupons) },
    { text: '转运点入库：服务商已垫付，需打卡', as: 'transferPoint', page: fromProvider(withAdvance) },
  ],
} satisfies Area
