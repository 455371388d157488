/*
 * Fills a world with linked sample data: dealers, customers, addresses, carts, orders, after-sales
 * cases and battery stock. addSalesSamples creates the empty collections and then runs the steps
 * in a fixed order, since later ones use what earlier ones stored. The orders go through
 * addSample, which replays their steps with times counted back from now, so that the stamps agree
 * with the state. Order ids, case ids and some battery codes are also exported as constants, so
 * serial ranges and the sequence of calls have to stay in line with them.
 */
import { daysAgo, lately, type World } from '../practice'
import { addAfterSale, afterSaleStates, passAfterSale } from './afterSales'
import { recordEvent, stockStates } from './batteries'
import { findOffer, sampleCampaigns } from './campaigns'
import { cartOf } from './carts'
import { addressNear, dealerOf, dealers, fieldRep, type Customer, type Dealer } from './dealers'
import { deliver } from './delivery'
import { codeOf, goodsOf, skus } from './goods'
import { addOrder, moveOrder, type SalesOrder, type State } from './orders'
import { storeBattery } from './stock'

/**
 * Orders added without an id get the highest one plus 1, so the histories start at 920033. Added
 * before the named orders, they would take these ids and then be overwritten in the map.
 */
export const sampleOrders = {
  toTake: '920001',
  toDeliver: '920002',
  foreign: '920003',
  underWay: '920004',
  partly: '920005',
  oneModel: '920006',
  saved: '920007',
  delivered: '920008',
  returned: '920009',
  closed: '920010',
  cancelled: '920011',
  coupon: '920012',
  promotion: '920013',
  old: '920014',
  toConfirm: '920021',
  toAssign: '920022',
  toGrab: '920023',
  toShip: '920024',
  toReceive: '920025',
  received: '920026',
  counted: '920027',
  countedDone: '920028',
  repCancelled: '920029',
  repClosed: '920030',
  restock: '920031',
  restocked: '920032',
}

/** They get their ids in this order. */
export const sampleAfterSales = {
  open: '940001',
  passed: '940002',
  rejected: '940003',
  cancelled: '940004',
  byProvider: '940005',
}

/**
 * The serials must match what is created below: the order 'returned' delivers efb 1011 to 1016,
 * and addStock puts agm80 3001 and 3002 at the provider.
 */
export const sampleCodes = {
  returned: codeOf(skus.efb, 1011),
  inShop: codeOf(skus.efb, 1012),
  withCard: codeOf(skus.efb, 1013),
  atProvider: codeOf(skus.agm80, 3001),
  carton: 'CTN26110001',
}

const { provider, several, secondTier, farSecondTier, largeProvider, shop, severalShop, wholesaler } = dealers
/**
 * Used by more than one record, so each takes a copy of the array.
 */
const fourSuppliers = [provider, several, secondTier, largeProvider]

function addDealers(world: World) {
  const withoutAccount: [id: string, name: string, type: string, string, string, districtId: number, string][] = [
    [
      wholesaler,
      '湖北楚天新能源蓄电池销售服务集团有限公司',
      'JXS',
      '楚云飞',
      '13900000311',
      420112,
      '东西湖区九通路 6 号',
    ],
    [
      dealers.lithiumWholesaler,
      '武汉锂程驻车电源有限公司',
      'JXS',
      '程力',
      '13900000312',
      420115,
      '江夏区阳光大道 18 号',
    ],
    [dealers.prospect, '新洲区阳逻港汽修厂', 'LS', '罗港生', '13900000313', 420117, '新洲区阳逻街平江路 77 号'],
  ]
  for (const [id, name, type, contact, mobile, districtId, address] of withoutAccount)
    world.salesDealers.set(id, { id, dealerId: id, name, type, contact, mobile, districtId, address })

  // The last element is the days since the visit; without it the customer gets no visitTime.
  const customers: [id: string, classify: string, supplierIds: string[], visited?: number][] = [
    [shop, '3', fourSuppliers, 2],
    [dealers.chainShop, '2', [provider, secondTier, largeProvider], 9],
    [dealers.smallShop, '4', [provider], 21],
    [dealers.remindedShop, '3', [provider], 30],
    [dealers.longNamedShop, '5', [provider], 140],
    [dealers.prospect, '1', []],
  ]
  for (const [id, classify, supplierIds, visited] of customers) {
    const customer: Customer = { repId: fieldRep.userId, classify, supplierIds: [...supplierIds] }
    world.customers.set(id, visited ? { ...customer, visitTime: daysAgo(visited) } : customer)
  }

  const shops = [shop, severalShop, dealers.chainShop, dealers.remindedShop]
  for (const id of [...shops, provider, several, secondTier, farSecondTier]) {
    const dealer = dealerOf(world, id)!
    const long = '汽配城 A 区 17 号，送货请提前半小时电话联系，货车从北门进'
    world.deliveryAddresses.push(
      addressNear(dealer, `${id}1`, '仓库 李师傅', '13900000301', '物流园 3 号仓库'),
      addressNear(dealer, `${id}2`, '门店收货', '13900000302', long),
    )
  }
}

/** One shop has something in every cart, so that each kind of order can be confirmed at once. */
function fillCarts(world: World) {
  const lines: [actId: number, sku: string, count: number][] = [
    [0, skus.agm60, 2],
    [0, skus.set, 120],
    [0, skus.truck, 1],
    [0, skus.lithium, 1],
    [1, skus.left, 2],
    [1, skus.low, 1],
    [2, skus.agm60, 1],
    [2, skus.agm80, 2],
    [3, skus.marine, 4],
    [4, skus.oil, 12],
    [4, skus.efb, 1],
    [5, skus.agm60, 2],
    [6, skus.agm80, 3],
  ]
  // A cart maps an offer's actGoodsId to a count. Each SKU above must be on offer under its actId,
  // or this throws while the samples load.
  for (const [actId, goodsSku, count] of lines)
    cartOf(world, severalShop, actId).set(findOffer(world, actId, { goodsSku })!.actGoodsId, count)
}

/** With `sent`, so many batteries are delivered, numbered from `first`. */
type Line = [sku: string, count: number, sent?: number, first?: number]

/**
 * Consecutive codes: a count of 3 from 1001 ends in 1001, 1002 and 1003.
 */
const numbered = (sku: string, count: number, first: number) =>
  Array.from({ length: count }, (_, at) => codeOf(sku, first + at))

/**
 * Places an order and walks it to its state. With 5 days it is submitted 5 days ago, assigned at
 * 4.95, sent at 4.8 and finished at 4.7. Below 0.3 days the last time would lie ahead, so such an
 * age suits only states that moveOrder stamps no time for, such as toTake.
 */
function addSample(world: World, buyer: Dealer, state: State, days: number, lines: Line[], more: Partial<SalesOrder>) {
  const offers = world.salesCampaigns.get(more.campaignId ?? '')?.offers
  const priced = lines.map(([sku, count]) => {
    // The campaign's offer sets price and certificate; a SKU without an offer falls back to the
    // list price.
    const offer = offers?.find(each => each.sku === sku)
    return { sku, count, price: (offer ?? goodsOf(sku)).price, certificate: offer?.certificate }
  })
  // Today's orders are of this month, whatever the hour.
  const submitTime = days < 1 ? lately(days) : daysAgo(days)
  // `more` is spread last, so an explicit undefined supplierId removes the default supplier, as
  // the orders to assign or to grab need.
  const order = addOrder(world, buyer, priced, { supplierId: buyer.supplierId, submitTime, ...more })
  // moveOrder keeps the first distributeTime and sendTime it sets, so the later moves don't
  // overwrite this one.
  if (['toShip', 'toReceive', 'complete'].includes(state)) moveOrder(order, 'toShip', daysAgo(days - 0.05))
  const codes = lines.flatMap(([sku, , sent = 0, first = 1001]) => numbered(sku, sent, first))
  // A completed order without codes passes through toReceive instead, or its sendTime would equal
  // its finishTime.
  if (codes.length) deliver(world, order, codes, daysAgo(days - 0.2))
  else if (state === 'complete') moveOrder(order, 'toReceive', daysAgo(days - 0.2))
  // Sets the wanted state whatever the delivery made of it: 'partly' has batteries sent and still
  // stands at toShip.
  moveOrder(order, state, daysAgo(days - 0.3))
  return order
}

function addNamedOrders(world: World) {
  const { agm60, agm80, efb, set, plain60, zv60, truck } = skus
  const add = (
    name: keyof typeof sampleOrders,
    state: State,
    days: number,
    lines: Line[],
    more?: Partial<SalesOrder>,
  ) =>
    addSample(world, dealerOf(world, more?.buyerId ?? shop)!, state, days, lines, {
      orderId: sampleOrders[name],
      ...more,
    })

  add('toTake', 'toTake', 0.1, [[agm60, 4]])
  add('toDeliver', 'toShip', 0.5, [[agm60, 4]], { remark: '下午三点前送到' })
  add('foreign', 'toShip', 1, [[agm60, 4]], { buyerId: severalShop })
  add('underWay', 'toReceive', 2, [
    [efb, 4, 4],
    [set, 2, 1],
  ])
  // Six agm80 and both efb stay undelivered; the first after-sales case claims from the agm80
  // line.
  add('partly', 'toShip', 3, [
    [agm80, 10, 4],
    [efb, 2],
  ])
  add('oneModel', 'toShip', 3.5, [
    [plain60, 5],
    [zv60, 2],
  ])
  const saved = add('saved', 'toShip', 4, [[agm60, 3]])
  const { orderGoodsId } = saved.lines[0]
  // Set afterwards, because line ids exist only once the order is added. Two of the three ordered
  // batteries are scanned.
  saved.savedScans = numbered(agm60, 2, 2001).map(barcode => ({ orderGoodsId, barcode, goodsSku: agm60 }))
  add('delivered', 'complete', 5, [[agm60, 3, 3]])
  // The saleOrderId has the form that sync writes, so syncing this order is refused as already
  // done. Serials 1012 and 1013 are the two in passedOn.
  add('returned', 'complete', 6, [[efb, 6, 6, 1011]], { saleOrderId: `77${sampleOrders.returned}` })
  add('closed', 'closed', 7, [[truck, 2]])
  add('cancelled', 'void', 8, [[zv60, 6]])
  add('coupon', 'toShip', 9, [[agm60, 4]], { actId: 6, campaignId: '7006' })
  add('promotion', 'complete', 10, [[plain60, 2, 2]], { actId: 2, campaignId: '7105' })
  add('old', 'complete', 45, [[zv60, 3, 3]])

  const byPhone = { orderType: 'MOBILE', repId: fieldRep.userId } as const
  const counted = { ...byPhone, orderType: 'VISIT_STAT', visitId: '950002' } as const
  add(
    'toConfirm',
    'toConfirm',
    0.6,
    [
      [agm60, 6],
      [truck, 2],
    ],
    { ...byPhone, remark: '客户每月固定补货' },
  )
  add('toAssign', 'toAssign', 1.2, [[efb, 8]], { ...byPhone, supplierId: undefined })
  add('toGrab', 'toTake', 1.4, [[agm80, 12]], { ...byPhone, supplierId: undefined, offeredTo: [...fourSuppliers] })
  add('toShip', 'toShip', 2.5, [[plain60, 10]], byPhone)
  add('toReceive', 'toReceive', 4.5, [[set, 1280]], { ...byPhone, orderType: 'VISIT_DELI', visitId: '950001' })
  // Completed with photos and without codes, the way completeWithPhotos leaves a rep's order.
  add('received', 'complete', 11, [[agm60, 5]], { ...byPhone, receivePics: '9001,9003' })
  add('counted', 'toConfirm', 12, [[zv60, 20]], counted)
  add('countedDone', 'complete', 13, [[zv60, 15]], { ...counted, receivePics: '9003' })
  add('repCancelled', 'void', 14, [[efb, 3]], { ...byPhone, cancelReason: '客户取消订单' })
  add('repClosed', 'closed', 15, [[truck, 1]], byPhone)

  // Here the provider is the buyer, and its own supplier delivers.
  add('restock', 'toShip', 2.2, [[agm60, 200]], { buyerId: provider })
  add('restocked', 'complete', 18, [[agm80, 2, 2, 1101]], { buyerId: provider })
}

/** What the distributors have bought over some months, and other shops in the campaigns. */
function addHistories(world: World) {
  const byPhone = { orderType: 'MOBILE', repId: fieldRep.userId } as const
  const history: [State, days: number, Partial<SalesOrder>][] = [
    ['toTake', 16, { ...byPhone, supplierId: undefined, offeredTo: [wholesaler, dealers.lithiumWholesaler] }],
    ['toShip', 19, {}],
    ['complete', 23, { actId: 1, campaignId: '7001' }],
    ['void', 27, {}],
    ['complete', 41, { supplierId: wholesaler }],
    ['complete', 75, byPhone],
    ['complete', 104, {}],
  ]
  for (const [index, id] of [several, secondTier, farSecondTier].entries())
    for (const [at, [state, days, more]] of history.entries()) {
      const count = 12 - at
      // Completed orders deliver in full, except a rep's, which end without codes like 'received'
      // above.
      const sent = state === 'complete' && !more.repId ? count : 0
      // Serial blocks lie 20 apart by row and 200 by buyer, and no count exceeds 12, so no two of
      // these orders hold the same battery. The second buyer's fifth row delivers 5281 to 5288.
      const line: Line = [more.actId ? skus.left : skus.plain60, count, sent, 5001 + 200 * index + 20 * at]
      // Three buyers run through the same history rows; without the clone their orders would share
      // one offeredTo array.
      addSample(world, dealerOf(world, id)!, state, days, [line], structuredClone(more))
    }

  const promotion = { actId: 2, campaignId: '7101' }
  addSample(world, dealerOf(world, dealers.chainShop)!, 'complete', 17, [[skus.agm60, 3, 3, 1201]], promotion)
  addSample(world, dealerOf(world, dealers.smallShop)!, 'toShip', 16, [[skus.agm60, 2]], promotion)

  // Everything after the days is an order line, gathered by the rest pattern in the loop.
  const oilOrders: [string, State, number, ...Line[]][] = [
    [dealers.chainShop, 'complete', 12, [skus.oil, 6, 6], [skus.efb, 3, 3, 1301]],
    [dealers.smallShop, 'toShip', 11, [skus.oil, 4], [skus.efb, 2]],
  ]
  for (const [id, state, days, ...lines] of oilOrders)
    addSample(world, dealerOf(world, id)!, state, days, lines, { actId: 4, campaignId: '7107' })
}

/** With the one that is up for grabs, the large provider has 120 orders in its list. */
function addBusyMonth(world: World) {
  const cycle: State[] = ['toShip', 'complete', 'toTake', 'complete', 'closed']
  const shops = [...world.users.values()].filter(({ record }) => record.userPid === '100131')
  const buyers = shops.slice(0, 24).map(({ accounts }) => dealerOf(world, accounts.sfa!.userId)!)
  // These 119 and 'toGrab', which invites the large provider too, make the 120.
  for (let at = 0; at < 119; at++) {
    const [state, count] = [cycle[at % cycle.length], 1 + (at % 3)]
    // A count is at most 3, so steps of 3 keep the serials apart: at 3 the order is complete with
    // one battery, number 6010.
    const line: Line = [skus.zv60, count, state === 'complete' ? count : 0, 6001 + 3 * at]
    // The ages run from 16 to about 26.7 days.
    addSample(world, buyers[at % buyers.length], state, 16 + at / 11, [line], { supplierId: largeProvider })
  }
}

function addAfterSales(world: World) {
  // The tuple gives the line's index in its order, the pieces claimed and the codes among them. A
  // count above the number of codes claims undelivered pieces as well.
  function add(orderId: string, days: number, [line, count, codes]: [number, number, string[]], remark: string) {
    const { orderGoodsId } = world.salesOrders.get(orderId)!.lines[line]
    const claims = [{ orderGoodsId, count, codes }]
    return addAfterSale(world, { orderId, applicantId: shop, remark, claims, addTime: daysAgo(days) })
  }
  // Cases are numbered as they are added, so the calls below must keep the order of
  // sampleAfterSales.
  const { partly, returned, underWay } = sampleOrders

  // Claims two delivered batteries by code and one that is still undelivered.
  add(partly, 1, [0, 3, numbered(skus.agm80, 2, 1001)], '两只外壳破损，另有一只不再需要')
  passAfterSale(world, add(returned, 5, [0, 1, [sampleCodes.returned]], '端子松动'), daysAgo(4.5))
  Object.assign(add(returned, 4, [0, 1, [codeOf(skus.efb, 1014)]], '客户不要了'), {
    status: afterSaleStates.rejected,
    auditTime: daysAgo(3.5),
    refuseReason: '电池已装车使用，不符合退换条件',
  })
  Object.assign(add(returned, 3, [0, 1, [codeOf(skus.efb, 1015)]], ''), {
    status: afterSaleStates.cancelled,
    cancelTime: daysAgo(2.9),
  })
  // `add` enters the shop as applicant, so the provider is put in afterwards. The claim is for the
  // undelivered piece of the order's second line.
  Object.assign(add(underWay, 1.5, [1, 1, []], '该型号缺货'), { applicantId: provider })
}

/** Batteries that the provider took in before it delivered them. */
const passedOn = [sampleCodes.inShop, sampleCodes.withCard]

function addEarlierStock(world: World) {
  // Nine days ago lies before 'returned' delivers these two, at 5.8 days, so they pass from the
  // provider to the shop in the right sequence.
  for (const code of passedOn) storeBattery(world, dealerOf(world, provider)!, code, daysAgo(9))
}

function addStock(world: World) {
  for (const code of numbered(skus.agm80, 2, 3001)) storeBattery(world, dealerOf(world, provider)!, code, lately(1))
  for (const code of numbered(skus.efb, 2, 3011))
    storeBattery(world, dealerOf(world, dealers.transferPoint)!, code, lately(1))
  for (const code of passedOn) storeBattery(world, dealerOf(world, shop)!, code, lately(2))
  recordEvent(world, sampleCodes.withCard, '已生成质保卡', lately(0.5)).status = stockStates.withCard
}

export function addSalesSamples(world: World) {
  // salesCarts marks that the samples are in, so a second call changes nothing.
  if (world.salesCarts) return
  world.salesCarts = new Map()
  world.salesDealers = new Map()
  world.customers = new Map()
  world.deliveryAddresses = []
  world.salesCampaigns = new Map(sampleCampaigns().map(campaign => [campaign.id, campaign]))
  world.salesOrders = new Map()
  world.newBatteries = new Map()
  world.afterSales = new Map()
  // The collections must exist by now, since the steps add to them.
  addDealers(world)
  // Looks up its offers in the campaigns set above.
  fillCarts(world)
  // Comes before the named orders, because one of them delivers these batteries.
  addEarlierStock(world)
  addNamedOrders(world)
  addHistories(world)
  addBusyMonth(world)
  // Needs the named orders, whose lines it finds by order id and index.
  addAfterSales(world)
  addStock(world)
}
