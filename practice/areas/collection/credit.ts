/*
 * Lets a unit pass part of its recycling credit on to others and shows the payments and repayments
 * on a line. A grant creates or changes the receiver's line and books the difference on the
 * grantor's own line, so both must change together. The movements come from world.creditMovements,
 * filled at the start. An extension of the price query gives sellers' prices by battery type.
 */
import { exact, sum } from '@/common/values/numbers'
import { types } from '../../oldBatteries/catalogue'
import { creditLineOf, grantCredit, usableCredit } from '../../oldBatteries/credit'
import { movementsOf, sampleMovements, type MovementKind } from '../../oldBatteries/creditMovements'
import { isFigure } from '../../oldBatteries/fields'
import { allUnits, partnerRow, sellersOf } from '../../oldBatteries/partners'
import { listFor, priceOf, priceRows } from '../../oldBatteries/prices'
import { addressOf, callerOf, companies, signedIn, unitOf, unitRow, type Unit } from '../../oldBatteries/units'
import { cutPage, no, ok, type Area, type Extension, type Handler, type Link, type World } from '../../practice'

/** A transfer point can grant to every provider and shop, a provider to those that sell to it. */
const granteesOf = (world: World, grantor: Unit) =>
  grantor.platform === 'JZZYD'
    ? allUnits(world).filter(unit => unit.sfaUserId && unit.platform !== 'JZZYD')
    : sellersOf(world, grantor)

const granteeRow = (unit: Unit) => ({ ...unitRow(unit), areaAddress: addressOf(unit) })

const grantees: Handler = ({ fields: { userId, recordInfo = '' } }, world) => {
  const grantor = unitOf(world, world.users.get(userId)?.accounts.battery?.userCompanyId)
  if (!grantor) return no('用户不存在')
  // Without a search text every unit is found, as each string includes the empty one.
  const isFound = ({ name, contact, mobile }: Unit) => [name, contact, mobile].some(text => text.includes(recordInfo))
  return ok(granteesOf(world, grantor).filter(isFound).map(granteeRow))
}

/** What is granted comes out of the grantor's own line. */
const grant = signedIn((fields, world, { unit }) => {
  const { creditQuota, creditUserId, recycleFactoryId, creditId, reservedExt4 } = fields
  // The caller can grant in the name of its own unit alone.
  if (!unit || unit.id !== recycleFactoryId) return no('无权授权')
  if (!unitOf(world, creditUserId) || creditUserId === unit.id) return no('授权对象不正确')
  if (!isFigure(creditQuota)) return no('授权额度不正确')
  const line = creditLineOf(world, unit.id, creditUserId)
  // An existing line can be changed only by naming its id, so a second first-time grant to the
  // same unit is refused instead of overwriting the quota.
  if (line && !creditId) return no('该单位已有授权额度')
  if (creditId && creditId !== line?.id) return no('授权记录不存在')
  const source = world.creditLines.find(held => held.holderId === unit.id)
  // What counts against the grantor is the change, not the new quota. Raising 5000 to 8000 gives
  // 3000, lowering it to 2000 gives -3000, and a first grant counts in full. It is taken from the
  // old quota and so has to come before grantCredit.
  const more = exact(creditQuota).minus(line?.quota ?? 0)
  // A reduction skips the comparison with the grantor's usable credit, so it is possible even when
  // nothing is left there.
  if (!source || (more.gt(0) && more.gt(usableCredit(source)))) return no('授权额度不能大于您的可用额度')
  // Credit in use cannot be withdrawn: lowering by 3000 needs at least 3000 still usable on the
  // receiver's line.
  if (line && usableCredit(line).plus(more).lt(0)) return no('授权额度不能小于已占用额度')
  grantCredit(world, unit.id, creditUserId, Number(creditQuota), reservedExt4)
  // A negative difference lowers passedOn and so gives the credit back to the grantor.
  source.passedOn = sum(source.passedOn, more).toNumber()
  return ok()
})

/**
 * Makes the handlers for payments and repayments, which differ in kind, number prefix and the
 * reply field that holds the unit's name.
 */
const movements =
  (kind: MovementKind, prefix: string, nameField: string): Handler =>
  ({ fields }, world) => {
    // The grantor's id comes first, then the holder's. Without such a line the reply is an empty
    // page with a total of 0.
    const line = creditLineOf(world, fields.batteryUserId, fields.receiptUserId)
    // The receipt number joins prefix, day and running number: a payment of 2026-03-18 starts with
    // FK20260318.
    const rows = (line ? movementsOf(world, line, kind) : []).map(({ number, status, amount, addTime, unitName }) => ({
      receipt_no: prefix + addTime.slice(0, 10).replace(/-/g, '') + number,
      order_status: status,
      amount,
      add_time: addTime,
      [nameField]: unitName,
    }))
    // The total counts all rows, not those of the page that is sent.
    return ok(cutPage(rows, fields), { total: rows.length })
  }

/** A buyer that publishes prices asks under the seller's id what it pays that seller; an order needs them by type. */
const sellerPrices: Extension = (request, world, next) => {
  const { queryType, recordId } = request.fields
  const [buyer, seller] = [callerOf(request, world)?.unit, unitOf(world, recordId)]
  // Other query types, unknown units and a unit that asks about itself go on to the handler this
  // one extends.
  if (!['4', '5'].includes(queryType) || !buyer || !seller || seller.id === buyer.id) return next()
  const list = listFor(world, buyer, seller)
  // Goes through the catalogue's types and writes the type on each price found; types without a
  // price are dropped.
  const prices = Object.values(types).flatMap(type => {
    const price = priceOf(list, type)
    return price ? { ...price, type } : []
  })
  return ok(priceRows(list && { ...list, prices }))
}

const pages = '/recycle/pages/JZZYDhsed'

/** The transfer point has weighed three tonnes at the shop: more than its factory can pay. */
function confirmLink(world: World, shop: Unit): Link {
  // The amounts are given ready-made and must fit the tonnes: 2 at 8600 make 17200.00 and 1 makes
  // 8600.00, 25800 in all.
  const line = (goodsType: string, tonnes: number, goodsPayPrice: string) => ({
    goodsCount: 0,
    payTypeCount: tonnes,
    goodsType,
    payType: 'ZL',
    goodsWeigth: tonnes,
    payCityPrice: '8600元/吨',
    goodsPayPrice,
  })
  const jzzydRecycleParam = {
    saleRecordType: '1',
    saleRecordId: shop.id,
    goodsInfo: JSON.stringify([line(types.above80, 2, '17200.00'), line(types.below80, 1, '8600.00')]),
    purchaseOrderId: '',
    purchaseType: 1,
    outRemark: '已过磅，托盘下次带回',
    userId: shop.sfaUserId,
    actId: 0,
    recordId: shop.id,
  }
  return {
    text: '收旧电：工厂代付与回款',
    as: 'transferPoint',
    page: `${pages}/confirmOrder?creditUserId=${shop.id}`,
    handOver: { jzzydRecycleParam, addOutOrderBatch: partnerRow(world, shop) },
  }
}

export default {
  title: '旧电回收',
  after: ['oldBatteries'],
  start(world) {
    // Samples are made just for a world that has no movements yet.
    world.creditMovements ??= sampleMovements(world)
  },
  endpoints: {
    'battery userCreditLine/querySQRecordList': grantees,
    'battery userCreditLine/updateUserCreditLine': grant,
    'battery outOrderWebController/queryReceivingOrder': movements('payment', 'FK', 'zdsName'),
    'battery outOrderWebController/queryReceivingOrderHK': movements('repayment', 'HK', 'fwsName'),
  },
  extends: { 'battery BaseRecordInfoService/queryRecordPriceList': sellerPrices },
  links(world) {
    // Both companies must be in the world when the links are built, since the rows and addresses
    // below read their fields directly.
    const [shop, plant] = [companies.shop, companies.plant].map(id => unitOf(world, id)!)
    // Shared by the payment and repayment links. The plant's name is encoded because it goes into
    // the page's query.
    const ofPlant = `rId=${plant.id}&cId=${companies.transferPoint}&fName=${encodeURIComponent(plant.name)}`
    return [
      { text: '回收额度：服务商', as: 'provider', page: `${pages}/hsedList` },
      { text: '回收额度：转运点', as: 'transferPoint', page: `${pages}/hsedList` },
      { text: '回收额度：终端', as: 'shop', page: `${pages}/hsedList` },
      { text: '回收额度：选择授权对象', as: 'provider', page: `${pages}/chooseList` },
      {
        text: '回收额度：设置授权额度',
        as: 'provider',
        page: `${pages}/setLimit?type=1`,
        handOver: { authInfoZDS: granteeRow(shop) },
      },
      { text: '回收额度：付款记录', as: 'transferPoint', page: `${pages}/orderList?type=fk&${ofPlant}` },
      { text: '回收额度：回款记录', as: 'transferPoint', page: `${pages}/orderList?type=hk&${ofPlant}` },
      confirmLink(world, shop),
    ]
  },
} satisfies Area
