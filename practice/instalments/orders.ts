/*
 * Answers the requests about selling batteries in instalments: a merchant's sign-up, the check of
 * a battery, its order and payment, and the shops that sell on a provider's account. State lives
 * in `world.instalments`, which `addInstalmentSamples` has to fill before a handler runs.
 * `merchants` decides who may sell, what a term costs and whether a battery is free; the handlers
 * here apply those rules and change the state. An order starts unpaid in `create`, and from there
 * either `payState` turns it to paid or `close` cancels it. Refusals go back through `no` with the
 * text for the user.
 */
import QRCode from 'qrcode'
import { sameCode } from '@/common/values/codes'
import { cutPage, no, ok, PracticeFile, timeText, type Handler } from '../practice'
import {
  accountOf,
  authorisationOf,
  checkBattery,
  merchantRecord,
  orderOfBattery,
  ratesOf,
  termNames,
  type SoldOrder,
} from './merchants'

/**
 * Only a first application is entered, as under review (2). Applying again changes nothing, so an
 * approved merchant (4) isn't thrown back, and one that was turned down (3) stays so.
 */
const apply: Handler = ({ fields }, { instalments: { merchants } }) => {
  if (!merchants.has(fields.userId)) merchants.set(fields.userId, 2)
  return ok()
}

/** Takes an order only as the pages must send it: on the right account, with the price of the chosen term. */
const create: Handler = ({ fields }, world) => {
  // `operateUser` is who acts, `userId` the merchant whose account gets the money, and `ckUserId`
  // the shop that the battery leaves. Without a `ckUserId` the merchant itself is that shop.
  const { userId, ckUserId, operateUser, goodsBarCode, sku, periodizationCount, amount } = fields
  const shop = world.users.get(ckUserId || userId)?.record
  const merchant = world.users.get(userId)?.record
  const account = merchantRecord(world, operateUser)
  // The account is worked out again from `operateUser`: an authorised shop must name its provider
  // here, anybody else themselves.
  if (!shop || !merchant || !account || accountOf(world, operateUser) !== userId) return no('结算商家未开通京东白条')
  if (shop.userId !== operateUser) return no('出库门店与操作人不一致')
  // `merchantRecord` adds these two numbers only for an approved merchant, so the `in` check is
  // also what lets TypeScript read them.
  if (!('btRecordNo' in account) || account.btRecordNo !== fields.storeNo || account.btUserId !== fields.btUserId)
    return no('白条门店编号不正确')
  // Has to come before `checkBattery`, which answers '2' or '3' for a battery with an order; the
  // next line would then report it as a product that can't be sold in instalments.
  if (orderOfBattery(world, goodsBarCode)) return no('该电池已生成白条订单，不可重复创建订单')
  if (checkBattery(world, operateUser, goodsBarCode).type !== '0') return no('该产品不支持白条分期')

  const rates = ratesOf(sku)
  const term = termNames[Number(periodizationCount) as keyof typeof termNames]
  if (!rates || !term) return no('分期数不正确')
  // With type 3 the buyer pays the bare price for 3 or 6 instalments, but the interest as well for
  // 12. At a price of 800 that is 800.00 for 6 and 857.60 for 12. The amounts are compared as
  // texts, so "800" is refused where "800.00" is due.
  const isSubsidised = rates.type === 3 && periodizationCount !== '12'
  if (amount !== (isSubsidised ? rates.skuPrice : rates[`${term}Amount`])) return no('订单金额不正确')

  const { orders } = world.instalments
  // Goes on from the nine samples: 980001 to 980009 are taken, so the first new order is 980010
  // and its number ends in 0010. This relies on orders never leaving the map; a closed one stays
  // in it.
  const orderId = String(980001 + orders.size)
  const time = timeText()
  const order: SoldOrder = {
    orderId,
    orderNo: `BT${time.replace(/\D/g, '')}${orderId.slice(-4)}`,
    orderStatus: '0',
    goodsBarCode,
    sku,
    goodsName: fields.goodsName,
    userId,
    userRecordName: merchant.userRecordName ?? '',
    userRecordNo: String(merchant.userRecordNo ?? ''),
    ckUserId: shop.userId,
    ckUserRecordName: shop.userRecordName ?? '',
    ckUserRecordNo: String(shop.userRecordNo ?? ''),
    orderAmount: fields.goodsPrice,
    payAmount: amount,
    periodizationCount,
    interestRate: fields.interestRate,
    businessAmount: fields.businessAmount,
    isSubsidy: isSubsidised ? 2 : 1,
    orderTime: time,
    createTime: time,
    payTime: '',
    payUrl: `https://pay.example.com/bt/${orderId}`,
  }
  // From here on `orderOfBattery` finds the order, which blocks a second sale of the battery until
  // the order is closed.
  orders.set(orderId, order)
  return ok({ data: order })
}

/** The car owner has paid by the third question. */
const payState: Handler = ({ fields }, { instalments: { orders, questions } }) => {
  const order = orders.get(fields.orderId)
  if (!order) return no('订单不存在')
  // Questions are counted by order, whatever its status, but only an unpaid order changes. The
  // first two answers say '0'; the third already says '4' with its `payTime`, because the fields
  // are read after the change. A cancelled order stays cancelled however often it is asked about.
  const count = (questions.get(order.orderId) ?? 0) + 1
  questions.set(order.orderId, count)
  if (count >= 3 && order.orderStatus === '0') Object.assign(order, { orderStatus: '4', payTime: timeText() })
  const { orderStatus, payAmount, payTime, orderNo, orderId } = order
  return ok({ orderStatus, payAmount, payTime, orderNo, orderId })
}

const close: Handler = ({ fields }, { instalments: { orders } }) => {
  const order = orders.get(fields.orderId)
  // Only the merchant whose account gets the money can close an order. A shop that sold it on its
  // provider's account is told the same as for an unknown order.
  if (!order || order.userId !== fields.operateUser) return no('订单不存在')
  if (order.orderStatus !== '0') return no('订单状态已变化，不能关闭')
  // `orderOfBattery` passes over status 2, so the battery can be sold again.
  order.orderStatus = '2'
  return ok()
}

const list: Handler = ({ fields }, { instalments: { orders } }) => {
  const { orderId, userId, ckUserId, orderStatus, orderTimeStart = '', orderTimeEnd = '' } = fields
  // An `orderId` overrules the other filters, the owner included, and gives a list of one order or
  // none.
  if (orderId) {
    const order = orders.get(orderId)
    return ok(order ? [order] : [], { total: order ? 1 : 0 })
  }
  // Times are compared and sorted as text, which follows the clock only while the limits are
  // written in the same layout as `orderTime`.
  const rows = [...orders.values()]
    .filter(
      order =>
        (ckUserId ? order.ckUserId === ckUserId : order.userId === userId) &&
        (orderStatus === undefined || sameCode(order.orderStatus, orderStatus)) &&
        order.orderTime >= orderTimeStart &&
        order.orderTime <= orderTimeEnd,
    )
    .sort((one, other) => other.orderTime.localeCompare(one.orderTime))
  return ok(cutPage(rows, fields), { total: rows.length })
}

/**
 * Answers with a picture instead of the usual `ok` or `no`, so an unknown order becomes a plain
 * text with status 404. Orders are kept by id, hence the search through them for the number.
 */
const payCode: Handler = async ({ query }, { instalments: { orders } }) => {
  const order = [...orders.values()].find(({ orderNo }) => orderNo === query.orderNo)
  return order
    ? new PracticeFile(await QRCode.toString(order.payUrl, { type: 'svg', margin: 2, width: 400 }), 'image/svg+xml')
    : new PracticeFile('没有这个订单', 'text/plain; charset=utf-8', {}, 404)
}

/**
 * Lists the shops under a provider: with status '2' those that may sell on its account, otherwise
 * those that may not yet. The `id` is that of the authorisation, which `revoke` asks for, and not
 * the shop's.
 */
const shops: Handler = ({ fields: { userId, status, recordInfo = '' } }, world) => {
  const rows = [...world.users.values()].flatMap(({ record }) => {
    if (record.userType !== 'ZDS' || record.userPid !== userId) return []
    const authorisation = authorisationOf(world, record.userId)
    const { userContactName, userContactPhone, userRecordName = '' } = record
    const isWanted = `${userRecordName} ${userContactPhone}`.includes(recordInfo.trim())
    if (!isWanted || Boolean(authorisation) !== (status === '2')) return []
    return {
      id: authorisation?.id ?? '',
      user_id: record.userId,
      user_record_name: userRecordName,
      user_contact_name: userContactName,
      user_contact_phone: userContactPhone,
      user_address: record.userAddress,
    }
  })
  return ok(rows)
}

/**
 * Here `userId` is the shop and `addUserId` the provider, while in `shops` the provider is
 * `userId`. A shop can have one provider at a time, since `authorisationOf` takes the first match.
 */
const authorise: Handler = ({ fields: { userId, addUserId } }, world) => {
  const { authorisations, merchants } = world.instalments
  if (merchants.get(addUserId) !== 4) return no('您还未开通京东白条')
  if (world.users.get(userId)?.record.userPid !== addUserId) return no('该终端商不在您的名下')
  if (authorisationOf(world, userId)) return no('该终端商已授权')
  // Counts from the highest id and not from the length, because `revoke` takes entries out. With
  // 970001 revoked and 970002 left, the next is 970003; the length would give 970002 a second
  // time. An empty list starts at 970001.
  const last = Math.max(970000, ...authorisations.map(({ id }) => Number(id)))
  authorisations.push({ id: String(last + 1), providerId: addUserId, shopId: userId })
  return ok()
}

/**
 * Puts a new array in place of the old one, so the list has to be read from `instalments` on each
 * request and not held on to. Orders that the shop has already made stay as they are.
 */
const revoke: Handler = ({ fields }, { instalments }) => {
  const { authorisations } = instalments
  if (!authorisations.some(({ id }) => id === fields.id)) return no('授权记录不存在')
  instalments.authorisations = authorisations.filter(({ id }) => id !== fields.id)
  return ok()
}

/**
 * The check that the pages ask for and the one inside `create` are the same `checkBattery`, so the
 * two can't disagree. It answers with `ok` even for a battery that can't be sold; the reason is in
 * `type`.
 */
export const orderEndpoints: Record<string, Handler> = {
  'battery appBtService/findBaseUserBtInfoByUserId': ({ fields }, world) => ok(merchantRecord(world, fields.userId)),
  'battery appBtService/applyOpenJdBt': apply,
  'battery appBtService/checkGoodsBarCode': ({ fields }, world) =>
    ok(checkBattery(world, fields.userId, fields.goodsBarCode)),
  'battery appBtService/findBtOrderInterestRate': ({ fields }) => {
    const rates = ratesOf(fields.sku)
    return rates ? ok(rates) : no('该产品没有分期价格')
  },
  'battery appBtService/createOrder': create,
  'battery appBtService/findPayState': payState,
  'battery appBtService/closeOrder': close,
  'battery appBtService/findBtOrderPage': list,
  'battery appBtService/findOrderPayUrl': payCode,
  'battery appBtService/queryBtSqUserList': shops,
  'battery appBtService/addBtSqUser': authorise,
  'battery appBtService/qxBtSqUser': revoke,
}
