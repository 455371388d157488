/*
 * Offers links to the lists of bought and sold orders and to the pages that settle or confirm a
 * receipt. The last two pages get their data handed over, built here from sample orders in the
 * world. That is why the orders area has to start first.
 */
import { types } from '../../oldBatteries/catalogue'
import { headerOf } from '../../oldBatteries/orderReplies'
import { weightOf } from '../../oldBatteries/orders'
import { sampleOrders } from '../../oldBatteries/samples'
import type { Area, World } from '../../practice'

const bought = '/recycle/pages/batterRecycle/viewAllList'
const sold = '/recycle/pages/batterySale/viewAllSaleList'

/**
 * The `!` relies on the sample order being in the world; without it this throws while the links
 * are built.
 */
function receiptResult(world: World) {
  const { outId, outNo, addTime, lines, receipt } = world.outOrders.get(sampleOrders.received)!
  // The weight received counts once there is a receipt; before that, the weight on the order does.
  return { orderId: outId, outNo, outInTime: addTime, count_zl: weightOf(receipt?.lines ?? lines) }
}

/** The settlement page takes kilograms and unit prices. */
const orderToSettle = (world: World) => ({
  order: headerOf(world, world.outOrders.get(sampleOrders.everyMode)!),
  goodsList: [
    { og_goods_type: types.above80, og_pay_type: 'ZL', og_goods_price: 8350, og_goods_weight: 120 },
    { og_goods_type: types.below80, og_pay_type: 'AH', og_goods_price: 2.1, og_goods_ah: 180 },
    { og_goods_type: types.eBike, og_pay_type: 'JB', og_goods_price: 4.5, og_goods_jbs: 48 },
  ],
})

export default {
  title: '旧电订单',
  after: ['oldBatteries/orders'],
  // A function, not a fixed list, because the handed-over data can only be read once the world
  // holds its orders.
  links: world => [
    { text: '收旧订单', as: 'provider', page: bought },
    { text: '收旧订单：转运点待入库', as: 'transferPoint', page: `${bought}?zt=1` },
    { text: '收旧订单：门店收车主旧电', as: 'shop', page: bought },
    { text: '卖旧订单', as: 'shop', page: sold },
    { text: '卖旧订单：服务商', as: 'provider', page: sold },
    {
      text: '旧电清单',
      as: 'provider',
      page: `/recycle/pages/batterySale/listDetails?outId=${sampleOrders.outletBatteries}`,
    },
    {
      text: '确认入库并结算',
      as: 'provider',
      page: '/recycle/pages/batterRecycle/otherConfirmInStore',
      handOver: { jsInfo: orderToSettle(world) },
    },
    {
      text: '确认接收：入库结果',
      as: 'provider',
      page: '/recycle/pages/batterRecycle/otherSInStoreSucc',
      handOver: { sucessInfo: receiptResult(world) },
    },
  ],
} satisfies Area
