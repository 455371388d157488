/*
 * Answers what battery coupons a unit has obtained, issued, occupied and cashed. The handlers go
 * through ofUnit, which refuses an unknown unit before the figures are worked out. The three lists
 * are flat, and their rows repeat the totals of their month. The numbers are derived anew from
 * orders and coupon lots on each call, after the samples were added at the start.
 */
import { sum } from '@/common/values/numbers'
import { addSampleCoupons, finalLines, issuedCoupons, obtainedCoupons } from '../../oldBatteries/coupons'
import { goodsRow } from '../../oldBatteries/orderReplies'
import { isIn, ordersOf } from '../../oldBatteries/orders'
import { couponWeight } from '../../oldBatteries/receipts'
import { unitOf } from '../../oldBatteries/units'
import { no, ok, type Area, type Handler, type World } from '../../practice'

/**
 * Turns a function of world and unit id into a handler, so the answers below can count on a unit
 * that exists.
 */
const ofUnit =
  (answer: (world: World, unitId: string) => unknown): Handler =>
  ({ fields: { recordId } }, world) =>
    unitOf(world, recordId) ? ok(answer(world, recordId)) : no('单位不存在')

/**
 * Adds one field over the rows. The type parameter makes the compiler check that the rows have a
 * number under that name.
 */
const total = <Field extends string>(rows: Partial<Record<Field, number>>[], field: Field) =>
  sum(...rows.map(row => row[field])).toNumber()

/**
 * Cuts 2026-03-18 10:24:06 to 2026-03. It needs times that start with year and month.
 */
const monthOf = (time: string) => time.slice(0, 7)

const transferPointTotals = ofUnit((world, id) => {
  const lots = obtainedCoupons(world, id)
  return { allWeight: total(lots, 'tonnes'), canuseWeight: total(lots, 'usable'), occWeight: total(lots, 'occupied') }
})

const obtained = ofUnit((world, id) =>
  obtainedCoupons(world, id).map(({ order, type, tonnes, usable }, _at, lots) => {
    // With two lots of 2 and 3 tonnes in one month, both rows carry a goodsWeight of 5 beside
    // their own goods_weight.
    const month = lots.filter(lot => monthOf(lot.order.addTime) === monthOf(order.addTime))
    return {
      addMonth: monthOf(order.addTime),
      goodsWeight: total(month, 'tonnes'),
      canuseWeight: total(month, 'usable'),
      add_time: order.addTime,
      goods_type: type,
      goods_weight: tonnes,
      canuse_weight: usable,
      record_name: order.seller.name,
      out_id: order.outId,
    }
  }),
)

/**
 * Spendings without a cash value are left out, while a cash of 0 stays. Newest come first;
 * comparing the times as text works because they run from year to second. The sort acts on the new
 * array from flatMap, not on the stored spendings.
 */
const cashed = ofUnit((world, id) =>
  obtainedCoupons(world, id)
    .flatMap(lot => lot.spendings.filter(spent => spent.cash !== undefined))
    .sort((one, other) => other.addTime.localeCompare(one.addTime))
    .map(({ addTime, tonnes, cash, factoryId, toId }, _at, all) => {
      const month = all.filter(spent => monthOf(spent.addTime) === monthOf(addTime))
      return {
        addMonth: monthOf(addTime),
        couponWeigth: total(month, 'tonnes'),
        couponPrice: total(month, 'cash'),
        to_add_time: addTime,
        tg_coupon_weigth: tonnes,
        tg_coupon_price: cash,
        to_factory_name: unitOf(world, factoryId)?.name,
        to_id: toId,
      }
    }),
)

/**
 * The summary comes from the coupons issued, the list from the unit's completed sales. An order
 * whose final lines give a coupon weight of 0 is dropped, so it does not count in its month's
 * price either.
 */
const providerCoupons = ofUnit((world, id) => {
  const { usable, used, occupied, expiring } = issuedCoupons(world, id)
  const rows = ordersOf(world, 'seller', id)
    .filter(order => isIn(order, 'complete') && couponWeight(finalLines(order)))
    .map(order => ({
      add_time: order.addTime,
      goods_weight: couponWeight(finalLines(order)),
      goods_price: total(finalLines(order).map(goodsRow), 'price'),
      record_name: order.buyer.name,
      out_id: order.outId,
    }))
  return {
    fwsCashCoupon: { canUseWeight: usable, usedWeight: used, occWeight: occupied, gqWeight: expiring },
    list: rows.map(row => {
      const month = rows.filter(other => monthOf(other.add_time) === monthOf(row.add_time))
      return { ...row, goodsWeight: total(month, 'goods_weight'), goodsPrice: total(month, 'goods_price') }
    }),
  }
})

const page = '/recycle/pages/JZZYDSale/dzqList'

export default {
  title: '旧电回收',
  after: ['oldBatteries'],
  start: addSampleCoupons,
  endpoints: {
    'battery outOrderAppController/queryCashCoupon': transferPointTotals,
    'battery outOrderAppController/queryCashCouponHJ': obtained,
    'battery outOrderAppController/queryCashCouponSY': cashed,
    'battery outOrderAppController/queryCashCouponFWSSY': providerCoupons,
  },
  links: [
    { text: '电子券：转运点', as: 'transferPoint', page },
    { text: '电子券：服务商', as: 'provider', page },
  ],
} satisfies Area
