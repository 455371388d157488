/*
 * Follows warranty cards through a subsidy for old batteries: shops issue cards, use them up on
 * out-orders to a provider, and the provider passes the batteries on. `takesPart` decides which
 * orders count at all, and `subsidyOnward` ties a provider's incoming order to the later orders or
 * transfers. From these two sources come the figures for shops, providers and managers, whose
 * handlers run inside `signedIn`. Apart from the samples set up at the start, nothing here writes
 * to the world.
 */
import { sum } from '@/common/values/numbers'
import { addCardSamples, issuedCards, shopOfCard } from '../../cards/cards'
import { isIn, ordersOf, type OutOrder } from '../../oldBatteries/orders'
import { sampleOrders } from '../../oldBatteries/samples'
import { sampleTransfers } from '../../oldBatteries/transferSamples'
import { isTransferIn } from '../../oldBatteries/transfers'
import { companies, signedIn, unitOf } from '../../oldBatteries/units'
import { cutPage, no, ok, type Area, type World } from '../../practice'
import { areaFields } from '../../samples'

/** Batteries of an incoming order that their provider has passed on, with an out-order or a transfer. */
interface Onward {
  /**
   * The `outId` of the shop's order to the provider. One of the two ids below says where the
   * batteries went: `outId` for a further order, `toId` for a transfer.
   */
  incomingId: string
  outId?: string
  toId?: string
  count: number
}

declare module '../../practice' {
  interface World {
    subsidyOnward: Onward[]
  }
}

/**
 * Once there is a receipt its lines count instead of those first entered, so the figure can change
 * when an order is received.
 */
const piecesOf = ({ lines, receipt }: OutOrder) =>
  sum(...(receipt?.lines ?? lines).map(line => line.og_goods_num)).toNumber()

/** Orders that use up warranty cards. */
const takesPart = (order: OutOrder) => order.cards.length > 0 && isIn(order, 'open', 'received', 'complete')
/**
 * Counts the cards on the orders, not the orders.
 */
const cardsOf = (orders: OutOrder[]) => orders.flatMap(order => order.cards).length
const uniqueIn = (ids: string[]) => new Set(ids).size

const shopOrders = (world: World, shopId?: string) => ordersOf(world, 'seller', shopId).filter(takesPart)
/**
 * The provider's side of the same orders: the unit is the buyer here, and only complete ones count
 * as having come in.
 */
const incomingOf = (world: World, providerId?: string) =>
  ordersOf(world, 'buyer', providerId).filter(order => takesPart(order) && isIn(order, 'complete'))

function orderRow(order: OutOrder) {
  const { outId, outNo, addTime, status, buyer } = order
  return {
    orderId: outId,
    out_no: outNo,
    out_last_update_time: addTime,
    out_status: status,
    xh_num: order.cards.length,
    out_recycle_network_name: buyer.name,
    recycle_type: buyer.platform,
  }
}

function onwardRow(world: World, { outId, toId, count }: Onward) {
  // A transfer is tried first. Without a `toId` the lookup uses '' and falls through to the
  // out-order, which must then exist. `isOut` says whether the step is finished, and its test
  // differs: 'done' for a transfer, 'complete' for an order.
  const transfer = world.transfers.get(toId ?? '')
  if (transfer)
    return {
      orderId: transfer.toId,
      no: transfer.toNo,
      last_update_time: transfer.settlement?.time ?? transfer.addTime,
      out_status: transfer.status,
      xh_num: count,
      recycle_name: transfer.factory.name,
      recycle_type: 'GC',
      isOut: isTransferIn(transfer, 'done'),
    }
  const order = world.outOrders.get(outId ?? '')!
  return {
    orderId: order.outId,
    no: order.outNo,
    last_update_time: order.addTime,
    out_status: order.status,
    xh_num: count,
    recycle_name: order.buyer.name,
    recycle_type: order.buyer.platform,
    isOut: isIn(order, 'complete'),
  }
}

function trailOf(world: World, order: OutOrder) {
  // Splits the onward steps by `isOut`: finished ones go into `yckMap`, those under way into
  // `ckzMap`. An order with no onward step gets two empty lists.
  const onward = world.subsidyOnward.filter(({ incomingId }) => incomingId === order.outId)
  const rows = onward.map(one => onwardRow(world, one))
  return { yckMap: rows.filter(row => row.isOut), ckzMap: rows.filter(row => !row.isOut) }
}

function providerCounts(world: World, orders: OutOrder[]) {
  const trails = orders.map(order => trailOf(world, order))
  // Sums the batteries in the rows, not the rows. An incoming order of 10 with 2 finished and 3
  // under way gives `yrk` 10, `yck` 2 and `ckz` 3; the other 5 appear in neither figure.
  const count = (name: 'yckMap' | 'ckzMap') => sum(...trails.flatMap(trail => trail[name]).map(row => row.xh_num))
  return {
    yrk: sum(...orders.map(piecesOf)).toNumber(),
    yck: count('yckMap').toNumber(),
    ckz: count('ckzMap').toNumber(),
  }
}

const cityOf = (districtId: number) => areaFields(districtId).cityId

/** The figures of some cities, or of one provider there. */
function cityFigures(world: World, cityIds: string[], providerId?: string) {
  // An order belongs to the city of its buyer, wherever the shop is.
  const isHere = (unit: OutOrder['buyer']) => cityIds.includes(cityOf(unit.districtId))
  const orders = [...world.outOrders.values()].filter(
    order => takesPart(order) && isHere(order.buyer) && (!providerId || order.buyer.id === providerId),
  )
  const complete = orders.filter(order => isIn(order, 'complete'))
  const passedOn = complete.filter(order => trailOf(world, order).yckMap.length)
  const atPoints = complete.filter(order => order.buyer.platform === 'JZZYD')
  // Issued cards are placed by the city of the dealer who issued them, independent of any order.
  const issued = issuedCards(world).filter(({ dealerId }) => {
    const record = shopOfCard(world, dealerId)!.record
    // The dealer may be the provider itself or one of its shops, so both the user and its parent
    // are tried. `providerId` is a battery company id, hence the way through the accounts; either
    // may be missing.
    const providers = [record.userId, String(record.userPid)].map(id => world.users.get(id)?.accounts.battery)
    return (
      cityIds.includes(cityOf(Number(record.userAreaId))) &&
      (!providerId || providers.some(provider => provider?.userCompanyId === providerId))
    )
  })
  // The bases differ: `zds_num` and `fws_num` also count parties whose orders are still open or
  // received, while the card figures of orders and `jzzyd_num` need complete ones. A party with
  // several orders counts once.
  return {
    zbk_num: issued.length,
    zds_zbk_num: cardsOf(complete),
    zds_num: uniqueIn(orders.map(order => order.seller.id)),
    fws_zbk_num: sum(...passedOn.flatMap(order => trailOf(world, order).yckMap).map(row => row.xh_num)).toNumber(),
    fws_num: uniqueIn(orders.filter(order => order.buyer.platform === 'SCZX').map(order => order.buyer.id)),
    jzzyd_zbk_num: cardsOf(atPoints),
    jzzyd_num: uniqueIn(atPoints.map(order => order.buyer.id)),
  }
}

const shopFigures = signedIn((_fields, world, { userId, unit }) => {
  const orders = shopOrders(world, unit?.id)
  const used = cardsOf(orders.filter(order => isIn(order, 'complete')))
  // Cards on orders that are not complete yet are tied up but not used.
  const held = cardsOf(orders) - used
  const issued = issuedCards(world).filter(card => shopOfCard(world, card.dealerId)?.record.userId === userId).length
  // With 20 issued and 12 on orders, 8 of them complete, this gives 8 used, 4 held and 8 free.
  // With only 10 issued the rest would be -2, so it stops at 0.
  return ok({ yxh: used, xhz: held, ksy: Math.max(issued - used - held, 0) })
})

const shopList = signedIn((fields, world, { unit }) => {
  // An empty status means no filter; otherwise the order's status is compared as text, as fields
  // arrive.
  const rows = shopOrders(world, unit?.id).filter(
    order => !fields.outStatus || String(order.status) === fields.outStatus,
  )
  return ok(cutPage(rows.map(orderRow), fields), { total: rows.length })
})

const providerList = signedIn((fields, world) => {
  const rows = incomingOf(world, fields.recordId)
  // Cut before the counts are made, so trails are followed only for the orders on the page.
  return ok(
    cutPage(rows, fields).map(order => ({
      out_id: order.outId,
      out_no: order.outNo,
      out_last_update_time: order.addTime,
      ...providerCounts(world, [order]),
    })),
    { total: rows.length },
  )
})

const trail = signedIn(({ orderId }, world, { unit }) => {
  // Searches only the complete incoming orders of the signed-in unit, so another unit's order is
  // answered like one that does not exist.
  const order = incomingOf(world, unit?.id).find(({ outId }) => outId === orderId)
  return order ? ok({ yrkMap: orderRow(order), ...trailOf(world, order) }) : no('订单不存在')
})

const managerFigures = signedIn((fields, world, { userId }) => {
  const reply = world.users.get(userId)?.reply
  // Managers get only their own figures: the id asked for must be that of the signed-in user.
  if (userId !== fields.managerId || !reply?.customerCityIds) return no('业务经理不存在')
  const ids = reply.customerCityIds.split(',')
  const names = reply.customerCityName?.split(',') ?? []
  // The overall figures are computed over all cities at once rather than added up. A shop that
  // delivered to buyers in two cities counts once here, but once in each city of the list.
  return ok({
    YWLJMap: cityFigures(world, ids),
    YWLJList: ids.map((cityId, at) => ({ cityId, cityName: names[at], ...cityFigures(world, [cityId]) })),
  })
})

const cityProviders = signedIn(({ cityId }, world) => {
  const providers = [...world.users.values()].flatMap(({ record, accounts }) => {
    // The city is that of the battery unit, not of the user record; a provider without such a unit
    // is left out.
    const unit = record.userType === 'FWS' ? unitOf(world, accounts.battery?.userCompanyId) : undefined
    return unit && cityOf(unit.districtId) === cityId ? unit : []
  })
  return ok(providers.map(({ id, name }) => ({ out_recycle_network_name: name, ...cityFigures(world, [cityId], id) })))
})

/** Old orders of the shop that used cards, and where the batteries of the last one went. */
function addSamples(world: World) {
  // Orders that already have cards or a payment stay untouched. The limit of 12 pieces keeps the
  // numbers below at two digits, from 10 to 21.
  const old = ordersOf(world, 'seller', companies.shop).filter(
    order => isIn(order, 'received', 'complete') && !order.cards.length && !order.payment && piecesOf(order) <= 12,
  )
  // One card per piece. Changing the orders in place is what makes them pass `takesPart` from now
  // on.
  for (const order of old)
    order.cards = Array.from({ length: piecesOf(order) }, (_, at) => ({
      warranty_no: `ZB26${order.outId}${at + 10}`,
      warranty_time: order.addTime,
      reward_price: '',
    }))
  // Needs at least one complete order among them. All five steps hang on this one, so its trail
  // covers 6 batteries.
  const incomingId = old.find(order => isIn(order, 'complete'))!.outId
  world.subsidyOnward = [
    { incomingId, outId: sampleOrders.couponsUsed, count: 2 },
    { incomingId, toId: sampleTransfers.done, count: 1 },
    { incomingId, toId: sampleTransfers.toStore, count: 1 },
    { incomingId, outId: sampleOrders.withCoupons, count: 1 },
    { incomingId, outId: sampleOrders.providerReceived, count: 1 },
  ]
}

const pages = '/zbkhd/pages'

export default {
  title: '质保卡',
  after: ['network', 'oldBatteries', 'transfers'],
  start(world) {
    addCardSamples(world)
    // Runs once per world, as a second run would replace the onward steps. It looks for the shop's
    // older orders, so these have to be there already.
    if (!world.subsidyOnward) addSamples(world)
  },
  endpoints: {
    'battery outOrderAppController/queryZDSWarrantyAct': shopFigures,
    'battery outOrderAppController/queryZDSWarrantyActList': shopList,
    'battery outOrderAppController/queryFWSWarrantyAct': signedIn(({ recordId }, world) =>
      ok(providerCounts(world, incomingOf(world, recordId))),
    ),
    'battery outOrderAppController/queryFWSWarrantyActList': providerList,
    'battery outOrderAppController/queryJLMap': trail,
    'battery outOrderAppController/queryYWLJWarrantyAct': managerFigures,
    'battery outOrderAppController/queryYWLJWarrantyActFWS': cityProviders,
  },
  // Takes the world because one link needs the incoming order that `start` picked.
  links: world => [
    { text: '旧电回收送现金补贴', as: 'shop', page: `${pages}/indexZDS` },
    { text: '补贴活动概况：服务商', as: 'provider', page: `${pages}/indexFWS` },
    { text: '补贴明细', as: 'provider', page: `${pages}/listFWS?orderId=${world.subsidyOnward[0].incomingId}` },
    { text: '补贴活动概况：业务经理', as: 'manager', page: `${pages}/indexYWJL` },
    { text: '质保卡核销明细', as: 'manager', page: `${pages}/listYWJL?cityId=420100` },
  ],
} satisfies Area
