import { daysAgo, type Area, type World } from '../../practice'
import { dealerOf, dealers } from '../../sales/dealers'
import { goodsOf, skus } from '../../sales/goods'
import { addOrder, moveOrder, type SalesOrder, type State } from '../../sales/orders'
import { idsOf } from '../../users'

export const profileShops = {
  /** Orders more than 50 times a month. */
  busy: '100217',
  /** Has never joined the recycling platform. */
  withoutRecycling: '100218',
}

const orderCount = 72

/** They come from a wholesaler, so that the provider's own delivery list stays short. */
function addPurchases(world: World) {
  const buyer = dealerOf(world, idsOf(profileShops.busy).sales)!
  const direct = { supplierId: dealers.wholesaler }
  const offered: Partial<SalesOrder> = {
    orderType: 'MOBILE',
    offeredTo: [dealers.wholesaler, dealers.lithiumWholesaler],
  }
  const cycle: [State, Partial<SalesOrder>][] = [
    ['toShip', direct],
    ['complete', { ...direct, orderType: 'MOBILE' }],
    ['toTake', offered],
    ['void', { ...direct, actId: 1 }],
  ]
  for (let at = 0; at < orderCount; at++) {
    // The last ones are some months old. Numbers below those of all other samples, which go on counting from theirs.
    const [orderId, days] = [String(919001 + at), at < 64 ? 0.3 + at * 0.4 : 40 + (at - 64) * 30]
    if (world.salesOrders.has(orderId)) return
    const [state, more] = cycle[at % cycle.length]
    const [submitTime, later] = [days, days - 0.1].map(daysAgo)
    const line = { sku: skus.zv60, price: goodsOf(skus.zv60).price, count: 1 + (at % 5) }
    moveOrder(addOrder(world, buyer, [line], { orderId, submitTime, ...structuredClone(more) }), state, later)
  }
}

const profile = (text: string, userId: string) => ({
  text,
  as: 'provider',
  page: `/cloud/pages/zdsList/zdsDet?status=2&userId=${userId}`,
})

export default {
  title: '结算与员工',
  after: ['sales', 'oldBatteries', 'network'],
  start(world) {
    addPurchases(world)
    delete world.users.get(profileShops.withoutRecycling)?.accounts.battery
  },
  links: [
    profile('客户详情：月订单超过 50 单', profileShops.busy),
    profile('客户详情：未开通旧电回收', profileShops.withoutRecycling),
  ],
} satisfies Area
