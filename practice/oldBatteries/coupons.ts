import { exact, sum } from '@/common/values/numbers'
import { timeText, type World } from '../practice'
import { types } from './catalogue'
import { isIn, ordersOf, type OutOrder } from './orders'
import { couponWeight } from './receipts'
import { sampleOrders } from './samples'
import { companies } from './units'

// A provider is issued coupons and uses them on its out-orders (`occ_weight` of their lines). The transfer point that
// completes such an order obtains them, and cashes them with a transfer order to a factory.

interface CouponIssue {
  holderId: string
  tonnes: number
  expires: string
}

/** What one transfer order takes of the coupons that one line of an out-order brought. */
interface CouponSpending {
  toId: string
  outId: string
  type: string
  tonnes: number
  /** Yuan, once the transfer order is settled. Until then the tonnes are occupied. */
  cash?: number
  factoryId: string
  addTime: string
}

declare module '../practice' {
  interface World {
    couponIssues: CouponIssue[]
    couponSpendings: CouponSpending[]
  }
}

const inDays = (days: number) => timeText(Date.now() + days * 86_400_000)
const tonnesOf = (rows: { tonnes: number }[]) => sum(...rows.map(row => row.tonnes))

export const finalLines = (order: OutOrder) => order.receipt?.lines ?? order.lines

/** A provider's tonnes. Those that expire first are used first. */
export function issuedCoupons(world: World, holderId: string) {
  const issues = world.couponIssues.filter(issue => issue.holderId === holderId)
  const orders = ordersOf(world, 'seller', holderId)
  const used = couponWeight(orders.filter(order => isIn(order, 'complete')).flatMap(finalLines))
  const occupied = couponWeight(orders.filter(order => isIn(order, 'open', 'received')).flatMap(finalLines))
  const left = (some: CouponIssue[]) => Math.max(0, tonnesOf(some).minus(sum(used, occupied)).toNumber())
  return { usable: left(issues), used, occupied, expiring: left(issues.filter(issue => issue.expires < inDays(7))) }
}

/** A transfer point's coupons, one lot for each order line that brought some; the newest first. */
export const obtainedCoupons = (world: World, transferPointId: string) =>
  ordersOf(world, 'buyer', transferPointId)
    .filter(order => isIn(order, 'complete'))
    .flatMap(order =>
      finalLines(order).flatMap(({ og_goods_type: type, occ_weight: tonnes }) => {
        if (!tonnes) return []
        const spendings = world.couponSpendings.filter(spent => spent.outId === order.outId && spent.type === type)
        return {
          order,
          type,
          tonnes,
          spendings,
          usable: exact(tonnes).minus(tonnesOf(spendings)).toNumber(),
          occupied: tonnesOf(spendings.filter(spent => spent.cash === undefined)).toNumber(),
        }
      }),
    )

export function addSampleCoupons(world: World) {
  const holderId = companies.provider
  world.couponIssues ??= [
    { holderId, tonnes: 7.25, expires: inDays(5) },
    { holderId, tonnes: 5, expires: inDays(90) },
  ]
  const from = { outId: sampleOrders.couponsUsed, factoryId: companies.plant }
  // Of the transfer point's two sample transfers.
  world.couponSpendings ??= [
    { ...from, toId: '930006', type: types.above80, tonnes: 0.625, cash: 75, addTime: inDays(-5) },
    { ...from, toId: '930007', type: types.below80, tonnes: 0.2, addTime: inDays(-1) },
  ]
}
