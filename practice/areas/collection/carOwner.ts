/*
 * Lets a company buy batteries from a car owner on credit that reaches it from a factory. The
 * credit lines are followed upwards to find the possible ways, the company picks one, and buy
 * checks it, adds the order and opens a payment with status 1. The car owner then looks the
 * payment up by order id and collects it, which sets status 3. The picture of the claim code is
 * drawn on request and found through the id that buy stored on the payment.
 */
import { exact, fixed } from '@/common/values/numbers'
import { types } from '../../oldBatteries/catalogue'
import { toCarOwner, usableCredit, type CreditLine } from '../../oldBatteries/credit'
import { isPositive } from '../../oldBatteries/fields'
import { invoiceOf } from '../../oldBatteries/orderReplies'
import { addOrder, pricedLine, type OutOrder } from '../../oldBatteries/orders'
import { addClaimCode, claimAddress, photos } from '../../oldBatteries/pictures'
import { pay } from '../../oldBatteries/receipts'
import { sampleOrders } from '../../oldBatteries/samples'
import { companies, signedIn, unitOf, type Unit } from '../../oldBatteries/units'
import { done, no, ok, refused, type Area, type Extension, type Handler, type Link, type World } from '../../practice'

const singleLimit = 5000

/** Batteries to a tonne; the last type has no such figure. */
const goodsTypes = Object.entries({
  [types.above80]: 36,
  [types.below80]: 60,
  [types.eBike]: 160,
  [types.motorcycle]: 400,
  [types.ups]: '',
}).map(([type_name, transform_count]) => ({ type_name, transform_count }))

/**
 * The seller on each purchase made here. Its platform CZ is what purchases later filters by, so
 * the two must stay alike.
 */
const carOwner: Unit = { id: '0', platform: 'CZ', name: '车主', contact: '', mobile: '', districtId: 0, street: '' }

/** The ways by which a factory's credit reaches a company: its own line first, the factory's last. */
function waysTo(world: World, holderId: string, below: CreditLine[] = []): CreditLine[][] {
  return world.creditLines
    .filter(line => line.holderId === holderId)
    .flatMap(line => {
      // Walks from the company towards the factory: a line granted by an HSGC unit completes the
      // way, any other is followed to the lines its grantor holds. For a shop below a provider
      // below a transfer point the way is the shop's line, the provider's, then the point's. The
      // limit of three lines also ends the walk if grants run in a circle.
      const way = [...below, line]
      if (unitOf(world, line.grantorId)?.platform === 'HSGC') return [way]
      return way.length < 3 ? waysTo(world, line.grantorId, way) : []
    })
}

/**
 * Just the company's own line, the first of the way, must have the car owner mode; the lines above
 * it may have another.
 */
const waysToCarOwners = (world: World, holderId: string) =>
  waysTo(world, holderId).filter(([own]) => own.mode === toCarOwner)

function choiceOf(world: World, way: CreditLine[]) {
  // The last line is the one the factory granted, so its holder is the unit directly below the
  // factory. On a way of one line that is the buying company itself.
  const { grantorId: gcId, holderId: jzzydId } = way.at(-1)!
  // ed1 belongs to the company's own line. Shorter ways leave ed2 or ed3 undefined.
  const [ed1, ed2, ed3] = way.map(line => usableCredit(line).toNumber())
  return {
    gcId,
    gcName: unitOf(world, gcId)?.name,
    jzzydId,
    jzzydName: unitOf(world, jzzydId)?.name,
    fwsId: way.length === 3 ? way[1].holderId : undefined,
    ed1,
    ed2,
    ed3,
    dbxe: singleLimit,
  }
}

const choicesOf = (world: World, holderId: string) => waysToCarOwners(world, holderId).map(way => choiceOf(world, way))

const buy = signedIn((fields, world, { unit }) => {
  const {
    goodsType: type,
    goodsCount,
    goodsWeigth: tonnes,
    totalPrice,
    gcRecordId,
    jzzydRecordId,
    fwsRecordId,
  } = fields
  if (!unit || unit.id !== fields.buyRecordId) return no('回收单位不正确')
  // The ways are worked out again from the current credit lines, so a choice whose grant has gone
  // is refused. On a way of fewer than three lines fwsId is undefined, which matches a request
  // that leaves fwsRecordId out.
  const way = waysToCarOwners(world, unit.id).find(way => {
    const { gcId, jzzydId, fwsId } = choiceOf(world, way)
    return gcId === gcRecordId && jzzydId === jzzydRecordId && fwsId === fwsRecordId
  })
  if (!way) return no('该工厂未授权回收额度')
  if (!goodsTypes.some(row => row.type_name === type) || ![goodsCount, tonnes, totalPrice].every(isPositive))
    return no('旧电信息不完整')
  const amount = Number(totalPrice)
  // An amount of exactly 5000 still passes.
  if (amount > singleLimit) return no('旧电金额超过单笔限额')
  // The payment names the lines of the whole way, so each must cover the full amount. With 9000,
  // 6000 and 1500 usable, a purchase of 2000 is refused because of the last.
  if (way.some(line => usableCredit(line).lt(amount))) return no('可用额度不足')

  // The count has passed isPositive by now, so there is no division by zero.
  const price = Number(fixed(exact(amount).div(goodsCount)))
  const line = pricedLine({ type, mode: 'ZS', price }, { tonnes, count: Number(goodsCount) })
  // The line's price is put back to the agreed amount, since a rounded unit price need not
  // multiply up to it: 100 for three batteries has no exact price apiece.
  const order = addOrder(world, {
    seller: carOwner,
    buyer: unit,
    madeBy: 'buyer',
    remark: fields.outRemark ?? '',
    lines: [{ ...line, og_goods_price: fixed(amount) }],
  })
  const { outId, addTime } = order
  // Derived from the order id and stored with the payment; claimPicture finds the order again by
  // this value.
  const codeImgId = `9${outId}`
  const creditIds = way.map(line => line.id)
  pay(world, order, { status: 1, amount, factoryId: gcRecordId, type: toCarOwner, creditIds, addTime, codeImgId })
  return ok({ imgId: codeImgId, outId })
})

/**
 * Claims look through purchases from car owners alone, so the id of another order finds no payment
 * here.
 */
const purchases = ({ outOrders }: World) => [...outOrders.values()].filter(order => order.seller.platform === 'CZ')
const paymentOf = (world: World, outId: string) => purchases(world).find(order => order.outId === outId)?.payment

const claimState: Handler = ({ fields }, world) => {
  const payment = paymentOf(world, fields.id)
  return payment ? ok({ amount: payment.amount, order_status: payment.status }) : no('付款单不存在')
}

const payOut: Handler = ({ fields }, world) => {
  const payment = paymentOf(world, fields.outOrderId)
  if (!payment) return no('付款单不存在')
  // Status 1 is the one state that can be collected. A second claim meets status 3 and is refused,
  // a cancelled order has -1.
  if (payment.status !== 1) return no(payment.status === -1 ? '订单已取消' : '该款项已领取')
  payment.status = 3
  return ok()
}

/** Drawn when it is asked for: only then is the address known under which a second phone reaches the app. */
const claimPicture: Extension = ({ query, origin }, world, next) => {
  const order = purchases(world).find(({ payment }) => payment?.codeImgId === query.id)
  // The code must be added before next runs, so that the handler behind can find it. Requests for
  // other pictures pass straight through.
  if (order) addClaimCode(world, query.id, order.outId, origin)
  return next()
}

const claimLink = ({ outId, outNo, payment }: OutOrder): Link => ({
  text: `车主领取：${outNo} ￥${fixed(payment!.amount)}`,
  href: claimAddress(outId),
})

const link = (text: string, page: string, handOver?: Record<string, unknown>): Link => ({
  text: `从车主回收：${text}`,
  as: 'shop',
  page: `/recycle/pages/batchDeliveryFWS/${page}`,
  handOver,
})

export default {
  title: '旧电回收',
  after: ['oldBatteries', 'files'],
  endpoints: {
    'battery userCreditLine/querySQAmountList': ({ fields }, world) => ok(choicesOf(world, fields.creditUserId)),
    'battery userCreditLine/queryFactoryInvoice': ({ fields: { recordId } }, world) =>
      ok(unitOf(world, recordId)?.platform === 'HSGC' ? [invoiceOf(world, recordId)] : []),
    'battery outOrderAppController/queryGoodTypeList': () => ok(goodsTypes),
    'battery outOrderAppController/addOutOrderByCZ': buy,
    'battery outOrderWebController/queryFPdata': claimState,
    'battery outOrderAppController/payAmountCZ': payOut,
    'order dealer.frame.dealer/getOpenId': ({ call }) =>
      call!.code ? done({ openid: `openid-${call!.code}` }) : refused('登录凭证无效'),
  },
  extends: { 'order ImgBase/sys/DownFileServlet': claimPicture },
  // Built from the world because purchases still waiting to be collected each get a claim link.
  links: world => [
    link('选择额度', 'chooseFactory'),
    link('更换额度', 'chooseFactory-two'),
    link('录入旧电', 'recycleCZ', { recycleCZInfo: choicesOf(world, companies.shop)[0] }),
    link('收款二维码', `qrCode?imgId=${photos.claimCode}&price=140&outId=${sampleOrders.fromCarOwner}`),
    link('支付成功（样例）', 'paymentSuccess'),
    ...purchases(world)
      .filter(order => order.payment?.status === 1)
      .map(claimLink),
  ],
} satisfies Area
