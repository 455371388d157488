/*
 * Seeds the world with sample orders in many states, from open and refused to received and paid,
 * plus older ones that fill the lists. Most are added straight in their final state, without going
 * through the receipt code, so nothing is spent or held for them here. The outlet's order is the
 * exception: it is sold through `sellBatteries`. Units, credit lines and stock must exist before
 * this runs, because the orders look them up and assume that they are found.
 */
import { hoursAgo, monthsAgo, type World } from '../practice'
import { types } from './catalogue'
import { creditLineOf, toCarOwner } from './credit'
import { addOrder, amountOf, pricedLine, states, type NewOrder, type OrderLine, type Payment } from './orders'
import { addClaimCode, addPhotos, photos } from './pictures'
import { sellBatteries } from './sales'
import { batteriesOf } from './stock'
import { companies, unitOf, type Unit } from './units'

/** The ids of the sample orders. Where the name doesn't say otherwise, the shop sells to the provider. */
export const sampleOrders = {
  everyMode: '910001',
  withCards: '910002',
  received: '910003',
  tradeIn: '910004',
  paid: '910005',
  fromCentre: '910006',
  shopToTransferPoint: '910007',
  withCoupons: '910008',
  withAdvance: '910009',
  fromCarOwner: '910010',
  refused: '910011',
  voided: '910012',
  tradeInDelivered: '910013',
  checkedIn: '910014',
  providerReceived: '910015',
  couponsUsed: '910016',
  collectedFromOutlet: '910017',
  outletBatteries: '910018',
}

const { above80, below80, eBike, motorcycle } = types

const byWeight = (type: string, price: number, tonnes: number, count?: number) =>
  pricedLine({ type, mode: 'ZL', price }, { tonnes, count })

/**
 * `number` needs two digits: 11 gives ZB2600000011, and 1 as the second argument of `monthsAgo`.
 */
const card = (number: number, reward_price: number | '') => ({
  warranty_no: `ZB26000000${number}`,
  warranty_time: monthsAgo(1, number - 10),
  reward_price,
})

/**
 * A seller without an account. Its platform `CZ` makes a receipt complete the order at once.
 */
const carOwner: Unit = {
  id: '0',
  platform: 'CZ',
  name: '张先生',
  contact: '张先生',
  mobile: '13900000601',
  districtId: 0,
  street: '',
}

export function addSampleOrders(world: World) {
  // The names on the left must keep the order of the list below, as they are matched by position.
  const [shop, provider, transferPoint, otherCentre, outlet] = (
    ['shop', 'provider', 'transferPoint', 'otherCentre', 'outlet'] as const
  ).map(name => unitOf(world, companies[name])!)

  // The credit lines and the stock are seeded as these orders left them.
  const add = (name: keyof typeof sampleOrders, lines: OrderLine[], more: Partial<NewOrder> = {}) => {
    const outId = sampleOrders[name]
    // Order 910005 is dated 0.5 hours ago and 910017 1.7 hours. `more` is spread last, so it can
    // replace the date, the seller and the buyer.
    return addOrder(world, {
      outId,
      addTime: hoursAgo((Number(outId) - 910000) / 10),
      seller: shop,
      buyer: provider,
      lines,
      ...more,
    })
  }
  // `more` ends up inside the receipt, not on the order itself.
  const settled = (status: number, lines: OrderLine[], more = {}) => ({
    status,
    receipt: { lines, amount: amountOf(lines), ...more },
  })
  // The payee is the unit passed in, while the credit is always the one that the plant grants the
  // transfer point.
  const byFactory = (status: number, amount: number, addTime: string, { name, contact, id }: Unit): Payment => ({
    status,
    amount,
    addTime,
    factoryId: companies.plant,
    type: '支付到转运点',
    creditIds: [creditLineOf(world, companies.plant, transferPoint.id)!.id],
    payee: { payCompany: name, payUser: contact, payBank: '汉江商业银行武汉分行', payBankNo: `4205011100880${id}` },
    vouchers: photos.voucher,
  })

  // One line for each pricing mode. Beside the weight, the `AH` line carries its 180 ampere-hours
  // and the `JB` line its 48 plates.
  add(
    'everyMode',
    [
      byWeight(above80, 8350, 0.12, 4),
      pricedLine({ type: below80, mode: 'AH', price: 2.1 }, { tonnes: 0.048, count: 3, ah: 180 }),
      pricedLine({ type: eBike, mode: 'JB', price: 4.5 }, { tonnes: 0.025, count: 4, plates: 48 }),
      pricedLine({ type: motorcycle, mode: 'ZS', price: 18 }, { tonnes: 0.012, count: 5 }),
    ],
    { remark: '电池放在后院，请下午三点以后来取' },
  )
  add('withCards', [byWeight(above80, 8350, 0.055, 2), byWeight(below80, 8350, 0.016, 1)], {
    isKR: 1,
    krqPrice: 21,
    cards: [card(11, 8), card(12, ''), card(13, 8)],
  })
  // The receipt has lines of its own: 0.2 tonnes were ordered and 0.1985 received.
  add(
    'received',
    [byWeight(above80, 8350, 0.2, 7)],
    settled(states.received, [byWeight(above80, 8350, 0.1985, 7)], { hkAmount: 200 }),
  )
  add('tradeIn', [byWeight(below80, 8350, 0.09, 6)], { purchaseIds: [] })
  // The factory pays 5000, which is only a part of the amount received.
  add('paid', [byWeight(above80, 8300, 0.6, 22), byWeight(below80, 8200, 0.3, 19)], {
    ...settled(states.complete, [byWeight(above80, 8300, 0.5964, 22), byWeight(below80, 8200, 0.3021, 19)]),
    addTime: monthsAgo(1, 26),
    payment: byFactory(3, 5000, monthsAgo(1, 26), shop),
  })
  add('fromCentre', [byWeight(above80, 8550, 1, 36), byWeight(below80, 8450, 0.3, 20)], { seller: otherCentre })
  add('shopToTransferPoint', [byWeight(above80, 8600, 2, 72), byWeight(below80, 8600, 1, 64)], { buyer: transferPoint })

  const toTransferPoint = { seller: provider, buyer: transferPoint }
  // The arguments are the full weights of the two lines, of which coupons cover 1.5 and 0.5
  // tonnes.
  const withCoupons = (above: number, below: number) => [
    { ...byWeight(above80, 8900, above, 72), occ_weight: 1.5, divide_ratio: 1 },
    { ...byWeight(below80, 8800, below, 64), occ_weight: 0.5, divide_ratio: 1 },
  ]
  add('withCoupons', [...withCoupons(2, 1), byWeight(eBike, 9300, 0.2, 32)], toTransferPoint)
  // With a `krqPrice` on the order, `receiveWeighed` asks for a check-in.
  add('withAdvance', withCoupons(2, 1), { ...toTransferPoint, krqPrice: 186 })

  const bought = [byWeight(below80, 8000, 0.0175, 1)]
  // Pairs of grantor and holder. Each holder is the grantor of the pair before it, so the chain
  // links the plant to the shop through the transfer point and the provider.
  const way = [
    [provider.id, shop.id],
    [transferPoint.id, provider.id],
    [companies.plant, transferPoint.id],
  ]
  add('fromCarOwner', bought, {
    seller: carOwner,
    buyer: shop,
    madeBy: 'buyer',
    payment: {
      status: 1,
      amount: amountOf(bought),
      addTime: hoursAgo(1),
      factoryId: companies.plant,
      type: toCarOwner,
      creditIds: way.map(([grantor, holder]) => creditLineOf(world, grantor, holder)!.id),
      codeImgId: photos.claimCode,
    },
  })
  // Stored under the id that the payment above names in `codeImgId`, and drawn for this very
  // order.
  addClaimCode(world, photos.claimCode, sampleOrders.fromCarOwner)

  add('refused', [byWeight(eBike, 8350, 0.05, 8)], { status: states.refused })
  add('voided', [byWeight(below80, 8350, 0.03, 2)], { status: states.void })
  add('tradeInDelivered', [byWeight(above80, 8350, 0.26, 10)], { purchaseIds: ['920002', '920004'] })

  const rewarded = [byWeight(above80, 8350, 0.0528, 2)]
  const checkIn = {
    xsdjImg: photos.stacked,
    zfpzImg: photos.voucher,
    qdLat: '30.631904',
    qdLng: '114.306218',
    qdAdder: '湖北省武汉市江岸区解放大道1560号',
  }
  // The two cards bring 7 each, which makes the `krqPrice` of 14.
  add('checkedIn', rewarded, {
    ...settled(states.complete, rewarded, { checkIn }),
    isKR: 2,
    krqPrice: 14,
    cards: [card(14, 7), card(15, 7)],
  })
  addPhotos(world)

  add('providerReceived', [byWeight(above80, 8400, 0.4, 15)], {
    ...settled(states.received, [byWeight(above80, 8400, 0.398, 15)]),
    seller: provider,
    buyer: otherCentre,
  })
  // The received weights differ a little from the ordered ones, but the covered weight stays at 2
  // tonnes, as `receiveWeighed` would demand.
  add('couponsUsed', withCoupons(2, 1), {
    ...toTransferPoint,
    ...settled(states.complete, withCoupons(1.98, 1.012)),
    addTime: monthsAgo(1, 20),
    payment: byFactory(2, 17800, monthsAgo(1, 20), provider),
  })
  const collected = [byWeight(eBike, 8350, 0.8, 128)]
  add('collectedFromOutlet', collected, { ...settled(states.complete, collected), seller: outlet, madeBy: 'buyer' })
  // No id is passed, so `addOrder` has to assign one; keep this call after the named orders and
  // before the loop. It takes the outlet's first three batteries, so their order in the stock
  // matters.
  sellBatteries(world, outlet, provider, batteriesOf(world, outlet.id).slice(0, 3))

  // Enough for a second page of both lists.
  for (let at = 0; at < 8; at++) {
    // Types alternate while the figures grow: for `at` 3 it is `below80` at 8230, with 0.36 tonnes
    // and 15 pieces.
    const lines = [byWeight(at % 2 ? below80 : above80, 8200 + at * 10, (15 + at * 7) / 100, 6 + at * 3)]
    // The first four orders fall one month back and the other four two months. Within each group
    // the second argument runs 18, 13, 8, 3.
    const addTime = monthsAgo(1 + Math.floor(at / 4), 18 - (at % 4) * 5)
    addOrder(world, { seller: shop, buyer: provider, lines, addTime, ...settled(states.complete, lines) })
  }
}
