/*
 * Runs the points mall: searching goods, quoting and submitting an exchange, following the order,
 * keeping addresses and showing the points log. Orders live in `world.pointsOrders`, addresses in
 * `world.receivers` by owner, and points are read from and booked to purses. An order starts in
 * state 10, moves to 20 once paid and from 30 to 40 when receipt is confirmed; -10 is cancelled.
 * Prize orders wait in 15 and reach 20 by getting an address. Each step tests the state before
 * changing it, so a repeated call is refused.
 */
import {
  cutPage,
  done,
  ok,
  refused,
  timeText,
  type Area,
  type Call,
  type Handler,
  type Link,
  type World,
} from '../../practice'
import { isFound } from '../../sales/answer'
import {
  addGoodsPictures,
  goodsClasses,
  morePhotos,
  shopGoods,
  shopGoodsById,
  type PointsShopGoods,
} from '../../points/goods'
import {
  addPointsOrders,
  defaultAddress,
  nextOrderId,
  orderDetail,
  orderRow,
  priceOf,
  send,
  type StoredPointsOrder,
} from '../../points/orders'
import { balanceOf, book, purseOf } from '../../points/purses'
import { idsOf } from '../../users'

/**
 * Keys are the sort's name and value: '3/0' puts the dearest first, '3/1' the cheapest. A pair not
 * listed gives `sort` no comparer; the goods then all compare as the same text and keep their
 * catalogue order.
 */
const sorts: Record<string, (one: PointsShopGoods, other: PointsShopGoods) => number> = {
  '1/0': (one, other) => other.sold - one.sold,
  '3/0': (one, other) => other.goodsDiscountPrice - one.goodsDiscountPrice,
  '3/1': (one, other) => one.goodsDiscountPrice - other.goodsDiscountPrice,
}

const search: Handler = ({ call }) => {
  const { goodsPlatform, key, price, shopClassList, sort, pageNo, pageSize } = call!
  // Only the first class of the list counts; an empty list leaves it undefined and lets all
  // classes through.
  const [classId] = shopClassList
  // `filter` makes a new array, so sorting it leaves the shared catalogue in its own order. Both
  // price limits are inclusive.
  const found = shopGoods
    .filter(
      ({ platform, goodsName, goodsDiscountPrice, classId: own }) =>
        // The quality goods stand in the mall too.
        (platform === goodsPlatform || (goodsPlatform === 1 && platform === 3)) &&
        isFound(key, [goodsName]) &&
        (!classId || own === String(classId)) &&
        goodsDiscountPrice >= Number(price.lowPrice) &&
        goodsDiscountPrice <= Number(price.higPrice),
    )
    .sort(sorts[`${sort.sortTypeName}/${sort.sortTypeValue}`])
  // The page is cut after filtering and sorting, while the total counts everything found, so the
  // caller can tell whether more pages follow.
  return done({
    goodsList: cutPage(found, { page: pageNo, limit: pageSize }).map(
      ({ goodsId, goodsName, goodsDiscountPrice, goodsMainPhotoId }) => ({
        goodsId,
        goodsName,
        goodsDiscountPrice,
        goodsMainPhotoId,
      }),
    ),
    totalCount: found.length,
  })
}

const detail: Handler = ({ call }) => {
  const goods = shopGoodsById(call!.goodsId)
  if (!goods) return refused('商品不存在')
  const { goodsId, goodsName, goodsDiscountPrice, goodsMainPhotoId, freight, isOff } = goods
  // Goods come in one variety, whose id is the goods id with 01 added: 8201 gives 820101. Goods
  // that are off are still shown, with status -1. Odd ids such as 8201 get extra photos, even ones
  // such as 8202 just the main one.
  return done({
    integralGoodsDto: {
      goodsId,
      goodsMobileDetail: `<h3>${goodsName}</h3><p>全新正品，七天无理由退换。</p><p>兑换后 48 小时内发货。</p>`,
    },
    integralGoodsSkuList: [
      {
        gsId: `${goodsId}01`,
        gsName: '标准装',
        gsGoodsName: goodsName,
        gsDiscountPrice: goodsDiscountPrice,
        yfPrice: freight,
        gsStatus: isOff ? -1 : 0,
      },
    ],
    goodsPhotoRelaList: [goodsMainPhotoId, ...(Number(goodsId) % 2 ? morePhotos : [])].map(gpImgId => ({ gpImgId })),
  })
}

/** The owner of an exchange, what it is for, and where it goes. */
function exchangeOf(call: Call, world: World) {
  // Only the first entry of the goods array is read. A filled `ygUserId` wins over `currentUserId`
  // as owner, and the address is looked for among that owner's alone, so another account's address
  // comes out as undefined.
  const [{ goodsId, goodsCount }] = call.orderGoodsArr
  const owner = String(call.ygUserId || call.currentUserId)
  const goods = shopGoodsById(goodsId)
  const address = world.receivers.get(owner)?.find(({ dOrderReceiverId }) => dOrderReceiverId === call.currentReceiveId)
  return { owner, goods, count: Number(goodsCount), address }
}

/**
 * Quotes an exchange without booking or storing anything. The address falls back from the chosen
 * one to the owner's default and then to null.
 */
const price: Handler = ({ call }, world) => {
  const { owner, goods, count, address } = exchangeOf(call!, world)
  if (!goods || goods.isOff) return refused('商品已下架')
  // Price times count, so 2 pieces at 500 make 1000. Freight is reported in its own field and is
  // not part of this total.
  const total = goods.goodsDiscountPrice * count
  return done({
    defalutAddress: address ?? defaultAddress(world, owner) ?? null,
    goodsList: [
      {
        goodsName: goods.goodsName,
        gsSkuInfo: '标准装',
        goodsIntegralPrice: goods.goodsDiscountPrice,
        goodsCount: count,
        gsMainPhotoId: '',
        goodsMainPhotoId: goods.goodsMainPhotoId,
      },
    ],
    deliveryTotalAmount: String(goods.freight),
    integralTotalAmount: String(total),
    orderTotalAmount: String(total),
    cashTotalAmount: '0',
    dealerIntegral: balanceOf(world, owner),
  })
}

/**
 * Books the order's price as a negative entry. The result tells whether it could be paid, and each
 * caller moves the state on only then.
 */
const pay = (world: World, order: StoredPointsOrder) =>
  book(world, order.owner, `兑换：${order.goods.goodsName} × ${order.count}`, -priceOf(order))

const submit: Handler = ({ call }, world) => {
  const { owner, goods, count, address } = exchangeOf(call!, world)
  if (!goods || goods.isOff) return refused('商品已下架')
  // Unlike the quote, submitting doesn't fall back to the default address; the chosen one has to
  // exist.
  if (!address) return refused('收货地址不存在')
  const order: StoredPointsOrder = {
    orderId: nextOrderId(world),
    owner,
    platform: 'SELF',
    state: 10,
    goods,
    count,
    freight: goods.freight,
    message: String(call!.orderMsg ?? ''),
    started: timeText(),
    address,
  }
  // The order is stored whether or not the points suffice. Unpaid, it stays in state 10, from
  // where it can be paid later or cancelled.
  const paid = pay(world, order)
  if (paid) order.state = 20
  // Put in front, so the newest order comes first in the list and on its first page.
  world.pointsOrders.unshift(order)
  return done({ paysucc: paid ? 1 : 0, orderId: order.orderId })
}

/**
 * Wraps a step on one order with the lookup and the refusal of an unknown id. A step that returns
 * nothing is answered with `done()`, so it needs a `return` only to refuse or to send data.
 */
const onOrder =
  (step: (order: StoredPointsOrder, call: Call, world: World) => unknown): Handler =>
  ({ call, fields }, world) => {
    // The id may come in the call or in the form fields, and as a number or text; orders are
    // compared by text.
    const id = String(call?.orderId ?? fields.orderId)
    const order = world.pointsOrders.find(({ orderId }) => orderId === id)
    return order ? (step(order, call ?? {}, world) ?? done()) : refused('订单不存在')
  }

/** What was ordered before this reading is on its way at the next one. */
const orders: Handler = ({ call }, world) => {
  const { dealerId, platform, pageNo, pageSize } = call!
  const own = world.pointsOrders.filter(order => order.owner === String(dealerId) && order.platform === platform)
  const reply = done({
    dataKey: cutPage(own, { page: pageNo, limit: pageSize }).map(orderRow),
    totalCountKey: own.length,
  })
  // Has to come after the reply is built, or the list would be made from orders already sent. It
  // runs over all of the owner's orders on this platform, not just the page shown.
  for (const order of own) if (order.state === 20) send(order)
  return reply
}

const submitPrize = onOrder((order, { currentUserId, currentReceiveId }, { receivers }) => {
  // State 15 is a prize without an address. Nothing is booked here, because the points were dealt
  // with at the draw.
  if (order.state !== 15) return refused('该订单已提交')
  // Looked up among the current user's addresses only; an unknown id leaves the order in state 15,
  // ready for another try.
  const address = receivers.get(String(currentUserId))?.find(each => each.dOrderReceiverId === currentReceiveId)
  if (!address) return refused('收货地址不存在')
  Object.assign(order, { state: 20, address })
  return done({ orderId: order.orderId })
})

const addresses: Handler = ({ call }, { receivers }) => {
  const { dDealerId, dOrderReceiverId } = call!
  const own = receivers.get(String(dDealerId)) ?? []
  // With an id the reply is still an array, holding one address or none.
  return done(dOrderReceiverId ? own.filter(each => each.dOrderReceiverId === dOrderReceiverId) : own)
}

const addAddress: Handler = ({ call }, { receivers }) => {
  // `sid` and `optCode` are taken out so that they aren't stored with the address; `areaId` is
  // kept under the name `dExt1`.
  const { sid: _sid, optCode: _code, areaId, ...address } = call!
  const all = [...receivers.values()].flat()
  // One above the highest id of all owners, and at least 7701: with 7703 as the highest, the new
  // one is 7704. Ids must differ across owners because `changeAddress` finds an address by its id
  // alone.
  const id = String(Math.max(7700, ...all.map(({ dOrderReceiverId }) => Number(dOrderReceiverId))) + 1)
  const own = receivers.get(String(address.dDealerId)) ?? []
  receivers.set(String(address.dDealerId), [...own, { ...address, dExt1: areaId, dOrderReceiverId: id }])
  return done(id)
}

const changeAddress: Handler = ({ call }, { receivers }) => {
  const { sid: _sid, optCode: _code, areaId, deleteStatus, ...changed } = call!
  const found = [...receivers].find(([, own]) =>
    own.some(({ dOrderReceiverId }) => dOrderReceiverId === changed.dOrderReceiverId),
  )
  if (!found) return refused('收货地址不存在')
  const [owner, own] = found
  const isIt = (address: { dOrderReceiverId: string }) => address.dOrderReceiverId === changed.dOrderReceiverId
  // '-1' removes the address; any other value, or none, means a change.
  if (deleteStatus === '-1')
    receivers.set(
      owner,
      own.filter(address => !isIt(address)),
    )
  else {
    // '2' marks the default address, and an owner should have just one. The others are reset to
    // '1' before the change is applied; the other way round, the new default would be reset with
    // them.
    if (String(changed.dIsDefault) === '2') for (const address of own) address.dIsDefault = '1'
    // Without an `areaId` the last argument is undefined or empty text, which `Object.assign`
    // skips, so the stored area stays.
    Object.assign(own.find(isIt)!, changed, areaId && { dExt1: areaId })
  }
  return done()
}

const trace: Handler = ({ fields }, { pointsOrders }) => {
  const order = pointsOrders.find(({ orderId }) => orderId === fields.orderId)
  // Only an order that has been sent has a trace; an unknown order gets the same answer.
  if (!order?.sent) return { status: 500, message: '暂无物流信息' }
  // An order without an address gives four undefined parts, which `join` turns into empty text.
  const { dReceiverProvince, dReceiverCity, dReceiverDistrict, dReceiverAddress } = order.address ?? {}
  return ok({
    orderOutId: `DH${order.orderId}`,
    address: [dReceiverProvince, dReceiverCity, dReceiverDistrict, dReceiverAddress].join(''),
    nu: `SF14${order.orderId}77`,
    companyName: '顺丰速运',
    data: [
      { context: '快件已到达武汉江岸解放大道营业点，正在派送', time: order.sent },
      { context: '快件已从仓库发出', time: order.sent },
    ],
  })
}

const link = (text: string, as: string, page: string): Link => ({ text, as, page: `/jsIndex/pages/${page}` })

export default {
  title: '积分商城',
  after: ['network'],
  start(world) {
    addGoodsPictures(world)
    addPointsOrders(world)
  },
  endpoints: {
    'order integral.goods.service/searchIntegralGoodsInSolr': search,
    'order integral.goods.service/queryIntegralGoodsClass': () => done(goodsClasses),
    'order integral.goods.service/queryIntegralGoodsDetailForApp': detail,
    'order dealer.wallet.service/queryDealerWalletIntegralInfo': ({ call }, world) =>
      done({ inte: String(balanceOf(world, String(call!.dealerId))) }),
    'order dealer.wallet.service/queryDealerWalletIntegralByDealerId': ({ call }, world) =>
      done(balanceOf(world, String(call!.dealerId))),
    'order dealer.wallet.service/queryDealerIntegralLogListByDealerId': ({ call }, world) => {
      const { dealerId, pageNo, pageSize } = call!
      const entries = purseOf(world, String(dealerId))
      // Gains get a plus sign, while losses bring their own minus: 50 shows as +50 and -200 as
      // -200. The page is cut first, but the total below counts all entries.
      const rows = cutPage(entries, { page: pageNo, limit: pageSize }).map(({ text, points, time }) => ({
        dOperateInfo: text,
        dOperateValue: points > 0 ? `+${points}` : String(points),
        dOperateTime: time,
        userType: points > 1000 ? 'FWS' : 'ZDS',
        userName: '武汉骏途蓄电池服务有限公司',
        userMobile: '13800000001',
      }))
      return done({ dataKey: rows, totalCountKey: entries.length })
    },
    'order dealer.frame.dealer/queryDealerWalletData': ({ call }, world) =>
      done({
        dealerWalletList: purseOf(world, String(call!.workerId)).map(({ text, points, time }) => ({
          d_operate_info: text,
          d_operate_time: time,
          d_operate_value: points,
        })),
      }),
    'battery appUserService/queryDealerWorkerJFByWId': ({ fields }, world) => {
      // Purses are kept by points account, so the user's id is first translated through `idsOf`.
      const entries = purseOf(world, idsOf(fields.uId).points)
      // The first figure adds up gains only, the second everything. Entries of 300, -200 and 50
      // give 350 and 150.
      return ok({
        ZJF: entries.reduce((total, { points }) => total + Math.max(0, points), 0),
        dWalletIntegral: entries.reduce((total, { points }) => total + points, 0),
      })
    },
    'order integral.dealerorder.service/balanceIntegralGoodsInfoForOrder': price,
    'order integral.dealerorder.service/submitIntegralGoodsInfoForOrder': submit,
    'order integral.dealerorder.service/queryIntegralOrderListPageForAppByParam': orders,
    'order integral.dealerorder.service/queryIntegralDealerOrderByOrderId': onOrder(order => done(orderDetail(order))),
    'order integral.dealerorder.service/cancleIntegralOrder': onOrder(order => {
      // Only an unpaid order can be cancelled, so there are no points to give back.
      if (order.state !== 10) return refused('该订单不能取消')
      order.state = -10
    }),
    'order integral.dealerorder.service/exchangeIntegralOrder': onOrder((order, _call, world) => {
      if (order.state !== 10) return refused('该订单已支付')
      // The state moves on only after the booking went through; with too few points the order
      // stays in 10 and can be tried again.
      if (!pay(world, order)) return refused('积分不足')
      order.state = 20
    }),
    'order integral.dealerorder.service/confirmIntegralOrder': onOrder(order => {
      // Receipt can be confirmed only from state 30, and the time is recorded together with the
      // new state.
      if (order.state !== 30) return refused('该订单不能确认收货')
      Object.assign(order, { state: 40, ended: timeText() })
    }),
    'order integral.dealerorder.service/submitIntegralDrawOrder': submitPrize,
    'order dealer.order.service/queryDealerReceiverAddress': addresses,
    'order dealer.order.service/insertDealerReceiverAddress': addAddress,
    'order dealer.order.service/updateDealerReceiverAddress': changeAddress,
    'battery integralDealerOrderService/findLogisticsInfo': trace,
  },
  links: [link('积分商城', 'provider', 'home/index'), link('我的积分', 'provider', 'integral/index')],
} satisfies Area
