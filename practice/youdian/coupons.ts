/*
 * Supplies coupon activities for the practice world and works out their figures. addActivities
 * fills world.couponActivities once; budgetOf and activityRow then compute their sums at each call
 * from the stored coupons, and activityRow also from the world's orders, so no stored total can go
 * stale. runningActivity picks the activity whose dates cover the present moment and hands it to
 * activityRow. The users must be in the world before addActivities runs, because it looks up the
 * provider and its terminals.
 */
import type { IssuedProgrammeCoupon, ProgrammeCouponActivity } from '@/youdian/coupons/activities'
import { timeText, type World } from '../practice'
import { total } from '../sales/answer'
import { dealerOf } from '../sales/dealers'
import { goodsOf } from '../sales/goods'
import { ordersIn } from '../sales/orders'
import { idsOf, userByAccount } from '../users'

type Setting = 'start_time' | 'end_time' | 'pz_qt_price' | 'pz_qt_count' | 'pz_fqt_price' | 'pz_fqt_count'

interface StoredCoupon extends IssuedProgrammeCoupon {
  /**
   * Kept with the coupon itself, so the sums don't follow a later change of the activity's price
   * settings.
   */
  price: number
  startStop: boolean
}

export interface StoredActivity extends Record<Setting, string> {
  id: string
  /** The provider that pays it. */
  ownerId: string
  /** Ordered before the sample orders begin: start-stop batteries, and others. */
  earlier: [number, number]
  coupons: StoredCoupon[]
}

declare module '../practice' {
  interface World {
    /** Coupon activities of the shop programme, the newest first. */
    couponActivities: Map<string, StoredActivity>
  }
}

/**
 * One sum for all activities of a provider together, whatever their dates.
 */
const budget = 12000
/** The campaign in whose cart the shops order. */
const purchase = '7006'

const amount = (coupons: StoredCoupon[]) => total(coupons, ({ price }) => price)

/** What a provider has issued in coupons, and what it may still issue. */
export function budgetOf({ couponActivities }: World, ownerId: string) {
  // With the samples alone this gives 24 × 30 + 41 × 15 + 50 × 25 + 90 × 12.5 = 3710 issued, which
  // leaves 8290.
  const issued = [...couponActivities.values()].flatMap(each => (each.ownerId === ownerId ? each.coupons : []))
  return { yfq: amount(issued), kfq: budget - amount(issued) }
}

/** With its counters. */
export function activityRow(world: World, { ownerId, earlier, coupons, ...activity }: StoredActivity) {
  const supplier = idsOf(ownerId).sales
  // Times are compared as text, which needs the same year-first layout on both sides. Both ends
  // count, so an order at 23:59:59 on the last day is still in.
  const lines = ordersIn(world, purchase)
    .filter(({ submitTime }) => activity.start_time <= submitTime && submitTime <= activity.end_time)
    .flatMap(({ buyerId, lines }) => (dealerOf(world, buyerId)?.supplierId === supplier ? lines : []))
  // A line counts on exactly one side: series 启停 for true, any other series for false.
  const ordered = (startStop: boolean) =>
    total(lines, ({ sku, count }) => ((goodsOf(sku).series === '启停') === startStop ? count : 0))
  const issued = (startStop: boolean) => coupons.filter(coupon => coupon.startStop === startStop)
  return {
    ...activity,
    qt_xd_count: earlier[0] + ordered(true),
    qt_fq_count: issued(true).length,
    qt_fq_amount: amount(issued(true)),
    fqt_xd_count: earlier[1] + ordered(false),
    fqt_fq_count: issued(false).length,
    fqt_fq_amount: amount(issued(false)),
  } satisfies ProgrammeCouponActivity
}

/** The activity that covers what a supplier's shops order today. */
export function runningActivity(world: World, supplierId: string | undefined) {
  const now = timeText()
  // The first match in map order wins if activities overlap.
  const found = [...world.couponActivities.values()].find(
    ({ ownerId, start_time, end_time }) => idsOf(ownerId).sales === supplierId && start_time <= now && now <= end_time,
  )
  return found && activityRow(world, found)
}

/** One that runs, one that comes, and one that is over. */
export function addActivities(world: World) {
  if (world.couponActivities) return
  const ownerId = userByAccount(world, 'provider')!.record.userId
  const shops = [...world.users.values()].filter(
    ({ record }) => record.userPid === ownerId && record.userType === 'ZDS',
  )
  const day = (days: number) => timeText(Date.now() + days * 86_400_000).slice(0, 10)
  // The prefix and the start day keep barcodes apart: from -18 gives numbers from 10018000, from
  // -88 numbers from 10088000, so a batch may hold at most 1000. Dates spread over ten days from
  // the start, which keeps the samples in the past and within their activity.
  const couponsOf = (count: number, startStop: boolean, price: number, from: number) =>
    Array.from({ length: count }, (_, at): StoredCoupon => {
      // Goes round the terminals again when there are more coupons than shops; the provider needs
      // at least one.
      const { record } = shops[at % shops.length]
      return {
        startStop,
        price,
        user_record_name: record.userRecordName,
        user_record_no: record.userRecordNo,
        barcode: `${startStop ? 'KS' : 'ZV'}26${String(10_000_000 + Math.abs(from) * 1000 + at)}`,
        add_time: `${day(from + (at % 10))} 10:${String(10 + (at % 50)).padStart(2, '0')}:24`,
      }
    })
  // What is passed in `more` comes last and so replaces the empty counters and coupons.
  const activity = (
    id: string,
    [from, to]: [number, number],
    [pz_qt_price, pz_qt_count, pz_fqt_price, pz_fqt_count]: [string, string, string, string],
    more?: Partial<StoredActivity>,
  ): StoredActivity => ({
    id,
    ownerId,
    start_time: `${day(from)} 00:00:00`,
    end_time: `${day(to)} 23:59:59`,
    pz_qt_price,
    pz_qt_count,
    pz_fqt_price,
    pz_fqt_count,
    earlier: [0, 0],
    coupons: [],
    ...more,
  })
  const activities = [
    activity('975003', [30, 60], ['35', '40', '18', '80']),
    activity('975002', [-20, 25], ['30', '60', '15', '120'], {
      earlier: [36, 70],
      coupons: [...couponsOf(24, true, 30, -18), ...couponsOf(41, false, 15, -18)],
    }),
    activity('975001', [-90, -40], ['25', '50', '12.5', '100'], {
      earlier: [50, 96],
      coupons: [...couponsOf(50, true, 25, -88), ...couponsOf(90, false, 12.5, -88)],
    }),
  ]
  world.couponActivities = new Map(activities.map(each => [each.id, each]))
}
