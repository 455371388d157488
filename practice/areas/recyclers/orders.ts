/*
 * Answers the calls that recyclers and their dealers make about their orders, and serves a page
 * where the factory pays them. All handlers work on the one map `world.recyclerOrders`, which
 * `start` fills when it is missing. An order in status 1 can be reviewed, one in status 1 or 2
 * cancelled, and only one in status 2 is paid. `update` and `payments` check the status and who
 * may act, then leave the change itself to `drop`, `pass` or `pay`.
 */
import { fixed, sum } from '@/common/values/numbers'
import { voucher } from '../../oldBatteries/pictures'
import { makeRecyclingUser, signedIn } from '../../oldBatteries/units'
import { cutPage, no, ok, PracticeFile, type Area, type Handler, type World } from '../../practice'
import { drop, pass, pay, voucherPath, type PlacedOrder } from '../../recyclers/orders'
import { recyclerIds, recyclerUnits, sampleAuthorisations } from '../../recyclers/parties'
import { addSampleOrders, sampleRecyclerOrders } from '../../recyclers/samples'
import { makeTerminals } from '../../recyclers/terminals'
import { codeFits } from '../../users'
import { escapeHtml, htmlPage } from '../../webPage'

/**
 * A Map keeps the order of insertion, so the order added last comes first. `reverse` works in
 * place, here on the copy that the spread makes.
 */
const newestFirst = (world: World) => [...world.recyclerOrders.values()].reverse()

/**
 * '0' and '2123' let every order through and '12' gathers the negative states, such as -1 and -2.
 * Anything else must equal the status as text, so '2' finds status 2.
 */
function fitsFilter({ order }: PlacedOrder, filter: string) {
  if (filter === '0' || filter === '2123') return true
  return filter === '12' ? order.brStatus < 0 : String(order.brStatus) === filter
}

const list = signedIn((fields, world) => {
  const { batteryUserId, dealerId, brStatus, supplierInfo = '', contactInfo = '' } = fields
  if (!batteryUserId && !dealerId) return no('缺少回收商或经销商')
  // A dealer searches recyclers' names with `contactInfo`, a recycler searches suppliers' names
  // with `supplierInfo`, and both may type an order number. The default '' is part of every text,
  // so an empty search keeps each order that has one of the two texts.
  const isFound = ({ order }: PlacedOrder) =>
    [dealerId ? order.recycleDeptName : order.supplierName, order.brOrderNo].some(text =>
      text?.includes(dealerId ? contactInfo : supplierInfo),
    )
  const orders = newestFirst(world)
    .filter(placed => (dealerId ? placed.dealerId === dealerId : placed.batteryUserId === batteryUserId))
    .filter(placed => fitsFilter(placed, brStatus) && isFound(placed))
    .map(placed => placed.order)
  // The total counts the matches before the page is cut, not the rows sent.
  return ok(cutPage(orders, fields), { total: orders.length })
})

const detail = signedIn(({ orderId }, world) => {
  const placed = world.recyclerOrders.get(orderId)
  if (!placed) return no('订单不存在')
  const { order, goodsList, payInfo } = placed
  return ok({ order, goodsList, payInfo })
})

const update = signedIn((fields, world, caller) => {
  const { type, orderId, reason = '' } = fields
  const placed = world.recyclerOrders.get(orderId)
  if (!placed) return no('订单不存在')
  const { brStatus } = placed.order
  if (type === 'cancle') {
    // Both the id that was sent and the id of the signed-in caller must be the order's recycler;
    // one match alone is refused.
    if (![fields.batteryUserId, caller.userId].every(id => id === placed.batteryUserId)) return no('无权取消该订单')
    if (brStatus !== 1 && brStatus !== 2) return no('订单当前状态不能取消')
    drop(world, placed, -1, reason)
    return ok()
  }
  if (type !== 'pass' && type !== 'nopass') return no('操作类型不正确')
  // Same double check for the dealer, here against the caller's unit instead of the caller.
  if (![fields.dealerId, caller.unit?.id].every(id => id === placed.dealerId)) return no('无权审核该订单')
  if (brStatus !== 1) return no('订单当前状态不能审核')
  const mobile = world.recyclingUsers.get(caller.userId)?.battery.userMobile ?? ''
  // Only passing an order asks for the code; a refusal goes through without one.
  if (type === 'nopass') drop(world, placed, -2, reason)
  else if (codeFits(world, mobile, fields.verifyCode)) pass(placed)
  else return no('验证码错误')
  return ok()
})

/** A dealer's credit is that of its recyclers together. Whoever is not authorised has none. */
const credit = signedIn(({ type, batteryUserId }, { authorisations }) => {
  // With type 'jxs' the id is compared with each recycler's dealer, otherwise with the recycler
  // itself. Two recyclers with credits 300 and 200 under one dealer count 500 for the dealer.
  const held = [...authorisations].filter(([id, { dealerId }]) => (type === 'jxs' ? dealerId : id) === batteryUserId)
  return ok({ creditCanUse: fixed(sum(...held.map(([, { credit }]) => credit))) })
})

/** The factory's accounts office: pays the order that the address names, and lists those that still wait. */
const payments: Handler = ({ query }, world) => {
  const chosen = world.recyclerOrders.get(query.orderId)
  // Kept from before the payment, because the message below needs the state in which the order was
  // found. Opening the address again once the order has left status 2 pays nothing and says so.
  const pays = chosen?.order.brStatus === 2
  if (pays) pay(chosen)
  const told = chosen && `<section>订单 ${chosen.order.brOrderNo} ${pays ? '已付款' : '不在待支付状态'}</section>`
  // Built after the payment, so the list already shows what `pay` did to the chosen order.
  const waiting = newestFirst(world)
    .filter(({ order }) => order.brStatus === 2)
    .map(
      ({ order }) => `<section><h2>${order.brOrderNo}</h2>
<p>${escapeHtml(order.brFactoryName)} 付给 ${escapeHtml(order.supplierName)}</p>
<a class="button" href="/practice/factoryPays?orderId=${order.brOrderId}">付款 ￥${order.brPayOtherPrice}</a></section>`,
    )
  return htmlPage(
    '工厂付款',
    `<main><h1>工厂付款</h1>${told ?? ''}${waiting.join('') || '<section>没有待支付的订单</section>'}
<a href="/practice">返回练习后台</a></main>`,
  )
}

const pages = '/recycle/pages/tabBar/recycleOrder'
const detailOf = (name: keyof typeof sampleRecyclerOrders) =>
  `${pages}/orderDetail?orderId=${sampleRecyclerOrders[name]}`

export default {
  title: '回收账号与授权回收商',
  after: ['oldBatteries'],
  accounts() {
    const units = recyclerUnits()
    const userOf = (name: keyof typeof recyclerIds) => makeRecyclingUser(recyclerIds[name], units[name])
    return [
      { ...userOf('recycler'), account: 'recycler', note: '授权回收商' },
      { ...userOf('dealer'), account: 'dealer', note: '经销商，审核授权回收商的订单' },
      userOf('otherRecycler'),
    ]
  },
  // Each part is filled only where it is missing, so orders and units that were changed earlier
  // survive another start.
  start(world) {
    for (const unit of Object.values(recyclerUnits()))
      if (!world.recyclingUnits.has(unit.id)) world.recyclingUnits.set(unit.id, unit)
    world.authorisations ??= sampleAuthorisations()
    world.recycleTerminals ??= makeTerminals()
    if (!world.recyclerOrders) addSampleOrders(world)
  },
  endpoints: {
    'sale couponService/querySaleDealerBatteryRecyclerOrderList': list,
    'sale couponService/querySaleDealerBatteryRecyclerOrderDetail': detail,
    'sale couponService/updateSaleDealerBatteryRecyclerOrderInfo': update,
    'sale couponService/querySaleDealerRecyclerCenterInfo': credit,
    [`battery upload/${voucherPath}`]: () => new PracticeFile(voucher, 'image/svg+xml'),
    'practice factoryPays': payments,
  },
  links: [
    { text: '回收订单：授权回收商', as: 'recycler', page: `${pages}/recycleOrder` },
    { text: '回收订单：经销商', as: 'dealer', page: `${pages}/recycleOrderJxs` },
    { text: '回收订单详情：待审核', as: 'recycler', page: detailOf('toReview') },
    { text: '回收订单详情：已完成', as: 'recycler', page: detailOf('paid') },
    { text: '回收订单审核', as: 'dealer', page: `${detailOf('ofOther')}&type=jxs&auditFlag=audit` },
    { text: '回收订单详情：审核不通过', as: 'dealer', page: `${detailOf('refused')}&type=jxs` },
    { text: '支付凭证', as: 'recycler', page: `${pages}/sharePhoto?url=${voucherPath}` },
    { text: '工厂付款', href: '/practice/factoryPays' },
  ],
} satisfies Area
