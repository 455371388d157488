/*
 * Builds links to the order confirmation and order result pages. They come from a function of the
 * world, not a fixed list, because order numbers and submit times are read from world.salesOrders
 * when it is called. The sample orders must therefore be in the world by then.
 */
import type { Area, World } from '../../practice'
import { findOffer } from '../../sales/campaigns'
import { dealers } from '../../sales/dealers'
import { skus } from '../../sales/goods'
import { sampleOrders } from '../../sales/samples'

const confirm = '/sfa/pages/placeOrder/orderDetail'
const result = '/sfa/pages/telephoneOrder/orderSubmit'

/** This shop has something in every cart. */
const cart = (text: string, query: string) => ({
  text: `确认订单：${text}`,
  as: 'severalShop',
  page: `${confirm}?${query}`,
})

function links(world: World) {
  // An order that is missing gives an empty text, so the link is still built but carries no
  // number.
  const numberOf = (id: string) => world.salesOrders.get(id)?.orderNo ?? ''
  // The submit time is encoded because characters such as a space or colon should not stand bare
  // in a query.
  const about = (orderId: string) =>
    `orderId=${orderId}&orderNo=${numberOf(orderId)}&submitTime=${encodeURIComponent(world.salesOrders.get(orderId)?.submitTime ?? '')}`
  // Looks the offer up under activity 0, the same number that the V7 pre-order in placing.ts
  // passes to chosenOf. Without such an offer actGoodsId is undefined.
  const seriesLine = (goodsSku: string, goodsCount: number) => ({
    actGoodsId: findOffer(world, 0, { goodsSku })?.actGoodsId,
    goodsCount,
  })
  // These are ids, while the pages also want order numbers; numberOf turns one into the other, as
  // in the comma-joined SubmitorderNo below.
  const { toTake, toDeliver, toConfirm, partly } = sampleOrders
  return [
    cart('两家配送商', 'type=0'),
    cart('积分活动', 'type=1'),
    cart('限时促销', 'type=2&id=7101'),
    cart('船用电池', 'type=3'),
    cart('机油和赠品', 'type=4&id=7107'),
    cart('以旧换新券', 'type=5&id=7102&dkxd=2&yjhxType=1'),
    cart('用券采购', 'type=6&dkxd=2'),
    {
      ...cart('V7采购', 'type=0&newV7=true'),
      handOver: { newdataArray: [seriesLine(skus.v7small, 12), seriesLine(skus.v7new, 2)] },
    },
    { text: '确认订单：购物车是空的', as: 'shop', page: `${confirm}?type=0` },
    {
      text: '创建配送订单',
      as: 'provider',
      page: `${confirm}-code`,
      handOver: { zdsuserRecordId: dealers.shop, shopName: '江岸区宏顺汽车维修店' },
    },
    {
      text: '订单提交成功：两张订单',
      as: 'shop',
      page: `${result}?newsub=true&type=0&${about(toTake)}`,
      handOver: { SubmitorderNo: [toTake, toDeliver].map(numberOf).join(',') },
    },
    { text: '订单提交成功：订单二维码', as: 'shop', page: `${result}?type=1&${about(toTake)}` },
    { text: '订单提交成功：电话订单', as: 'fieldrep', page: `${result}?${about(toConfirm)}` },
    { text: '配送成功', as: 'provider', page: `${result}?type=sd&${about(partly)}&goodsCount=12&sendCount=4&count=4` },
  ]
}

export default { title: '新电池订单', after: ['sales/records'], links } satisfies Area
