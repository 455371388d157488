/*
 * Handles the creation of transfer orders to factories and sales of old batteries to a transfer
 * point, together with the price, stock and coupon answers those forms need. The endpoints check
 * the fields they were sent, turn text into numbers and pass the result to saveTransfer or
 * addOrder. The extensions answer only the requests meant for these forms, or add to the usual
 * reply, and otherwise hand over to next. Stock lines, price lists and units are shared through
 * the world, and start adds two more buyers and campaign stock to it once.
 */
import { exact, fixed, sum } from '@/common/values/numbers'
import { typeRows, types } from '../../oldBatteries/catalogue'
import { issuedCoupons } from '../../oldBatteries/coupons'
import { isFigure, isPositive, listField } from '../../oldBatteries/fields'
import { addOrder, pricedLine, weightOf } from '../../oldBatteries/orders'
import { partnerRow } from '../../oldBatteries/partners'
import { allTypes, dayText, listFor, listInForce, priceOf, priceRows } from '../../oldBatteries/prices'
import { badLines } from '../../oldBatteries/receipts'
import { sampleOrders } from '../../oldBatteries/samples'
import { allTransfers, factoryKind, saveTransfer, type LinePick } from '../../oldBatteries/transfers'
import { sampleTransfers } from '../../oldBatteries/transferSamples'
import { addCampaignStock, stockLineRow } from '../../oldBatteries/transferStock'
import { callerOf, companies, makeRecyclingUser, signedIn, unitOf, type Unit } from '../../oldBatteries/units'
import { no, ok, type Area, type Extension, type Link, type World } from '../../practice'

/** An outside factory with prices, and a transfer point that takes no coupons. */
export const buyers = {
  outsidePlant: {
    id: '200602',
    platform: 'HSGC',
    name: '湖北鄂西再生铅冶炼有限公司',
    contact: '沈志远',
    mobile: '13800000086',
    districtId: 420625,
    street: '循环经济园区 12 号',
    lat: 32.31,
    lng: 111.72,
  },
  secondPoint: {
    id: '200806',
    platform: 'JZZYD',
    name: '邯郸冀南旧电池集中转运点',
    contact: '韩冬',
    mobile: '13800000087',
    districtId: 130404,
    street: '联纺西路 210 号',
    lat: 36.63,
    lng: 114.43,
  },
} satisfies Record<string, Unit>

/**
 * One id serves twice: accounts creates the second point's user with it, and couponBalance
 * recognises that user by it.
 */
const secondPointUser = '100806'

/** The seller's share of a coupon's cash. */
const divideRatio = 0.5

/**
 * Stores copies of the units, so changes made in one world do not reach the exported constants.
 * The price lists are of kind 1, the kind dayPrices asks for.
 */
function addBuyers(world: World) {
  const prices = (...rows: [string, number][]) => rows.map(([type, price]) => ({ type, mode: 'ZL' as const, price }))
  const { outsidePlant, secondPoint } = buyers
  for (const unit of [outsidePlant, secondPoint]) world.recyclingUnits.set(unit.id, { ...unit })
  world.priceLists.push(
    { owner: outsidePlant.id, kind: 1, day: dayText(1), prices: prices([types.above80, 9180], [types.below80, 9060]) },
    { owner: secondPoint.id, kind: 1, day: dayText(1), prices: prices([types.above80, 8750], [types.eBike, 9150]) },
  )
}

/** `saleName` asks for lines in tonnes; without it the same endpoint lists batteries. */
const stockLines: Extension = (request, world, next) => {
  // An empty saleName still counts as given, because only undefined passes the request on.
  const { saleName, typeName } = request.fields
  if (saleName === undefined) return next()
  // A caller without a unit matches no stock line and gets an empty list, not a refusal.
  const unit = callerOf(request, world)?.unit
  // Lines with no usable tonnes left are hidden. Asking for allTypes matches a line of whatever
  // type, and saleName may be just part of the recorded name.
  const lines = world.stockLines
    .filter(line => line.goodsRecordId === unit?.id && line.goodsCanuseWeight > 0)
    .filter(line => [line.goodsType, allTypes].includes(typeName) && line.goodsSaleRecordName.includes(saleName))
  return ok(lines.map(line => stockLineRow(world, line)))
}

/** With `gpPrcie` 1 a factory's prices come type by type, also where it has one for all. */
const dayPrices: Extension = ({ fields }, world, next) => {
  // Requests without the flag, or for a unit the world does not know, keep the usual answer.
  if (fields.gpPrcie !== '1' || !unitOf(world, fields.recordId)) return next()
  // A blank date becomes undefined, so that listInForce is not asked about an empty day.
  const list = listInForce(world, fields.recordId, 1, fields.gpEffectiveDate || undefined)
  // Goes through the catalogue's types and looks up a price for each. The copy takes the type's
  // own name, so one price that covers three types comes out as three named rows; types without a
  // price are dropped.
  const prices = typeRows.flatMap(({ typeName: type }) => {
    const price = priceOf(list, type)
    return price ? { ...price, type } : []
  })
  return ok(priceRows(list && { ...list, prices }))
}

/** Nearby factories name their kind. */
const factoryKinds: Extension = async (_request, world, next) => {
  // The usual reply has to arrive first, since this only adds a field to its rows in place. A
  // reply without data passes through unchanged.
  const reply = await next<{ data?: { record_id: string; sys_platform: string }[] }>()
  for (const row of reply.data ?? [])
    if (row.sys_platform === 'HSGC')
      Object.assign(row, { record_enterprise_properties: factoryKind(unitOf(world, row.record_id)!) })
  return reply
}

/**
 * The first figure includes the second: with 3 tonnes usable and 1.5 occupied, useWeight is 4.5
 * and freezeWeight 1.5. What can still be spent is the difference, which is also the limit
 * sellToTransferPoint applies.
 */
const couponBalance = signedIn(({ jzzydUserId }, world, { unit }) => {
  // The second point's user gets a successful reply with null, so the form sees no coupon balance
  // and no error either.
  if (!unit || jzzydUserId === secondPointUser) return ok(null)
  const { usable, occupied } = issuedCoupons(world, unit.id)
  return ok({ useWeight: sum(usable, occupied).toNumber(), freezeWeight: occupied, divide_ratio: divideRatio })
})

/**
 * Checks the units, the operator and the picked lines in that order, and only then builds the
 * picks and saves. The new or changed transfer's id is the whole reply.
 */
const addTransferOrder = signedIn((fields, world, { unit: shipper }) => {
  const { carNo = '', receiver = '', toExceptDate, toZyNo = '', toId, qdLat, qdLng, qdAdder } = fields
  const factory = unitOf(world, fields.recordId)
  if (!shipper || !factory) return no('回收工厂不存在')
  if (!fields.operationId) return no('操作人不能为空')
  const sent = listField<Record<keyof LinePick, string>>(fields.toGoodsList)
  // A list that could not be read is refused here along with lines that have a bad weight or
  // price, so the conversions below work on checked figures.
  if (!sent?.every(line => isPositive(line.tgGoodsWeight) && isFigure(line.tgGoodsPrice))) return no(badLines)

  // The form sends text. A missing, zero or unreadable count becomes an empty string, and
  // hasCashCoupon becomes 1 for "1" but an empty string for "0" or nothing.
  const picks = sent.map(({ tgGoodsId = '', tgGoodsWeight, tgGoodsPrice, tgGoodsCount, hasCashCoupon }): LinePick => {
    const line = world.stockLines.find(({ goodsId }) => goodsId === tgGoodsId)
    // Takes as many warrants as there are batteries counted: a count of 2 takes the first two from
    // the stock line. Without a count, or with an unknown stock line, the list is empty.
    return {
      tgGoodsId,
      tgGoodsWeight: Number(tgGoodsWeight),
      tgGoodsPrice: Number(tgGoodsPrice),
      tgGoodsCount: Number(tgGoodsCount) || '',
      hasCashCoupon: Number(hasCashCoupon) ? 1 : '',
      warrantList: line ? stockLineRow(world, line).warrantList.slice(0, Number(tgGoodsCount) || 0) : [],
    }
  })
  // The short form names no day, and leaves a stored order's remark and slips alone.
  const given = Object.entries({
    toRemark: fields.toRemark,
    toWbImg: fields.toWbImg,
    toExceptDate: toExceptDate || undefined,
  })
  // Keys with undefined are removed rather than passed on, because a present key would overwrite a
  // stored value when objects are spread. An empty remark is kept and so can clear the old one,
  // while an empty date was already made undefined. The check-in place is added only if it has an
  // address.
  const about = {
    ...{ shipper, factory, carNo, receiver, toZyNo, toId },
    ...Object.fromEntries(given.filter(([, value]) => value !== undefined)),
    ...(qdAdder && { checkIn: { qdLat, qdLng, qdAdder } }),
  }
  // A string is the reason for refusal; otherwise the saved transfer comes back.
  const transfer = saveTransfer(world, about, picks)
  return typeof transfer === 'string' ? no(transfer) : ok(transfer.toId)
})

/**
 * Figures arrive as text inside the sent list and are summed from that text.
 */
type SoldLine = Record<'goodsId' | 'goodsType' | 'goodsWeigth' | 'goodsPayPrice' | 'goodsCount', string>
type CouponRow = Record<'goodsType' | 'goodsWeigth' | 'divide_ratio', string>

/** The order has one line for each type; the weights leave the very stock lines that were picked. */
const sellToTransferPoint = signedIn((fields, world, { unit: seller }) => {
  // The buyer has to be a transfer point other than the seller. This also rejects an unknown buyer
  // id, which yields no platform.
  const buyer = unitOf(world, fields.saleRecordId)
  if (!seller || buyer?.platform !== 'JZZYD' || buyer.id === seller.id) return no('集中转运点不正确')
  // An unreadable goods list becomes an empty one and is refused by the length check below. The
  // coupon list has no such fallback: unreadable is refused, empty is fine.
  const sent = listField<SoldLine>(fields.goodsInfo) ?? []
  const coupons = listField<CouponRow>(fields.cashCouponInfo)
  if (!coupons || !sent.length || !sent.every(line => isPositive(line.goodsWeigth))) return no(badLines)
  const total = (rows: Partial<SoldLine>[], field: keyof SoldLine) => sum(...rows.map(row => row[field]))

  // Adds up the tonnes by stock line before comparing, because several sent rows may draw on the
  // same line. Rows of 6 and 5 tonnes from a line with 10 left count as 11 and are refused, though
  // either would fit alone. Looking up by seller as well keeps one unit from selling another's
  // stock.
  const taken = [...new Set(sent.map(line => line.goodsId))].map(id => ({
    stock: world.stockLines.find(line => line.goodsId === id && line.goodsRecordId === seller.id),
    tonnes: total(
      sent.filter(line => line.goodsId === id),
      'goodsWeigth',
    ),
  }))
  // An id that is not the seller's has no stock and counts as 0 tonnes, so its positive weight is
  // refused. The deduction further down relies on this when it asserts that the stock exists.
  if (taken.some(({ stock, tonnes }) => tonnes.gt(stock?.goodsCanuseWeight ?? 0))) return no('可用库存不足')

  const list = listFor(world, buyer, seller)
  const names = [...new Set(sent.map(line => line.goodsType ?? ''))]
  // find returns the type's name, and that can be an empty string, so the result is compared with
  // undefined instead of being tested for truth. Past this check priceOf is known to find a price
  // for the names in use.
  const unpriced = names.find(type => !priceOf(list, type))
  if (unpriced !== undefined) return no(`该单位未维护${unpriced}的价格`)
  // Rows from different stock lines merge when they share a type: 2 and 3 tonnes of one type
  // become a single line of 5 tonnes, priced from the buyer's list rather than from what the form
  // sent. The sent price is only kept beside it as og_goods_price.
  const lines = names.map(type => {
    const own = sent.filter(line => line.goodsType === type)
    // A count of zero is passed on as undefined, meaning no count was given.
    const count = total(own, 'goodsCount').toNumber() || undefined
    const coupon = coupons.find(row => row.goodsType === type)
    return {
      ...pricedLine({ ...priceOf(list, type)!, type }, { tonnes: total(own, 'goodsWeigth'), count }),
      og_goods_price: fixed(total(own, 'goodsPayPrice')),
      occ_weight: exact(coupon?.goodsWeigth).toNumber(),
      divide_ratio: exact(coupon?.divide_ratio).toNumber(),
    }
  })
  // The second point takes no coupons, so a usable weight of 0 makes the check below refuse a
  // positive coupon weight there.
  const usable = buyer.id === buyers.secondPoint.id ? 0 : issuedCoupons(world, seller.id).usable
  const covered = total(coupons, 'goodsWeigth')
  // Coupons may exceed neither the seller's usable weight nor the weight of the order. With 5
  // tonnes usable, 4.5 tonnes of coupons on a 4 tonne order are refused.
  if (covered.gt(usable) || covered.gt(weightOf(lines))) return no('可用电子券不足')

  // Stock is reduced only after the last refusal, so a rejected sale leaves the stock lines as
  // they were.
  for (const { stock, tonnes } of taken)
    stock!.goodsCanuseWeight = exact(stock!.goodsCanuseWeight).minus(tonnes).toNumber()
  // A blank, zero or unreadable price is stored as undefined.
  const krqPrice = Number(fields.ltqPrice) || undefined
  const order = addOrder(world, { seller, buyer, lines, remark: fields.outRemark ?? '', krqPrice })
  return ok({ orderId: order.outId, orderNo: order.outNo, addTime: order.addTime })
})

/** A buyer as the chooser leaves it for the form. */
export function chosenBuyer(world: World, id: string) {
  // The id has to belong to a unit in the world; callers in this module pass known companies and
  // buyers.
  const unit = unitOf(world, id)!
  const priceList = priceRows(listFor(world, unit))
  return { ...partnerRow(world, unit), record_enterprise_properties: factoryKind(unit), priceList }
}

/**
 * Opens the forms in different states: with a chosen buyer, with an existing transfer id, or with
 * nothing handed over. Runs against the filled world, since the buyer rows and the sold order are
 * read from it.
 */
function links(world: World): Link[] {
  const pages = '/recycle/pages/newTransAcc'
  const form = `${pages}/nTransAccIndex`
  const short = '/recycle/pages/JZZYDSale'
  const to = (id: string) => ({ newTaHSGClist: chosenBuyer(world, id) })
  // The stock picker has the same page name in both page folders, so only the tail of the path is
  // built here. The type is encoded because it goes into a query.
  const stock = (price: number) => `addBatlist?type=${encodeURIComponent(types.above80)}&price=${price}`
  // The sample order with coupons must already be in the world; its number and time feed the page
  // that confirms a sale.
  const sold = world.outOrders.get(sampleOrders.withCoupons)!
  const soldQuery = `toId=${sold.outId}&toNo=${sold.outNo}&addTime=${encodeURIComponent(sold.addTime)}`
  const plantDay = { factoryType: '自营单位', pickBatTypeRecordId: companies.plant, pickBatTypeDate: dayText() }
  const { toShip, toStore } = sampleTransfers
  return [
    { text: '新建转运单：自营工厂', as: 'provider', page: form, handOver: to(companies.plant) },
    { text: '新建转运单：外部工厂，转运点发货', as: 'transferPoint', page: form, handOver: to(buyers.outsidePlant.id) },
    { text: '新建转运单：未选工厂', as: 'centre', page: form },
    { text: '修改转运单', as: 'provider', page: form, handOver: { toId: toShip } },
    { text: '卖给集中转运点', as: 'provider', page: `${form}?JZZYD=true`, handOver: to(companies.transferPoint) },
    { text: '转运：选择电池类型', as: 'provider', page: `${pages}/pickBatType`, handOver: plantDay },
    { text: '转运：选择库存', as: 'provider', page: `${pages}/${stock(9250)}&jzzyd=false` },
    { text: '转运：选择库存，带电子券', as: 'transferPoint', page: `${pages}/${stock(9250)}&jzzyd=false` },
    { text: '转运单已创建', as: 'provider', page: `${pages}/submit?toId=${toShip}` },
    { text: '卖给集中转运点：订单已创建', as: 'provider', page: `${pages}/submitJzzyd?${soldQuery}` },
    { text: '转运单的电池明细', as: 'provider', page: `${pages}/batDetLi?toId=${toStore}` },
    { text: '选择运输司机', as: 'provider', page: `${pages}/selRanDriver` },
    { text: '选择附近的回收工厂', as: 'provider', page: `${pages}/selRecPlant` },
    { text: '卖出旧电示例', as: 'provider', page: `${pages}/newTransAcc` },
    { text: '简易转运单', as: 'transferPoint', page: `${short}/mjdIndex`, handOver: to(buyers.outsidePlant.id) },
    { text: '简易转运单：修改', as: 'provider', page: `${short}/mjdIndex`, handOver: { toId: toShip } },
    { text: '简易转运单：选择库存', as: 'transferPoint', page: `${short}/${stock(9180)}` },
  ]
}

export default {
  title: '旧电转运',
  after: ['oldBatteries', 'collection', 'transfers/transfers'],
  accounts: () => [makeRecyclingUser(secondPointUser, buyers.secondPoint)],
  start(world) {
    // The second point's presence marks a world that is already filled. Without this check a
    // repeated start would push the price lists a second time.
    if (world.recyclingUnits.has(buyers.secondPoint.id)) return
    addBuyers(world)
    addCampaignStock(world)
  },
  endpoints: {
    'battery orderAppService/addOrder': addTransferOrder,
    'battery orderAppService/queryRecentlyReceiverName': signedIn((_fields, world, { unit }) =>
      ok(allTransfers(world).find(it => it.shipper.id === unit?.id && it.receiver)?.receiver ?? ''),
    ),
    'battery BaseRecordInfoService/queryUseWeight': couponBalance,
    'battery outOrderAppController/recycleAddOutOrderJZZYD': sellToTransferPoint,
  },
  extends: {
    'battery goodsAppController/queryGoodsInfoByRecordAndType': stockLines,
    'battery BaseRecordInfoService/queryRecordPriceList': dayPrices,
    'battery BaseRecordInfoService/queryNearByRecordList': factoryKinds,
  },
  links,
} satisfies Area
