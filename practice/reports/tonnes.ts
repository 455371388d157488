import { exact, sum } from '@/common/values/numbers'
import type { ReportGoodsLine } from '@/recycle/reports/records'
import { types } from '../oldBatteries/catalogue'
import { nextId } from '../oldBatteries/fields'
import type { World } from '../practice'
import { dayOf, type Order, type Platform, type Release, type Tonnes } from './records'

export const stems = ['QcWeight', 'FqcWeight1', 'FqcWeight'] as const

/** "1" car, "2" electric bike, "3" other. */
export const typeIsCarOf = (typeName: string) =>
  typeName === types.above80 || typeName === types.below80 ? '1' : typeName === types.eBike ? '2' : '3'

/** A line that names no kind counts as other batteries. */
const stemOf = ({ bbgIsCar }: ReportGoodsLine) => stems[Number(bbgIsCar) - 1] ?? 'FqcWeight'

const tonnesBy = (figure: (stem: keyof Tonnes) => number) =>
  Object.fromEntries(stems.map(stem => [stem, figure(stem)])) as unknown as Tonnes

export const tonnesOfLines = (lines: ReportGoodsLine[]) =>
  tonnesBy(stem => sum(...lines.filter(line => stemOf(line) === stem).map(line => line.bbgWeight)).toNumber())

export const tonnesOf = (...orders: Order[]) =>
  tonnesOfLines(orders.flatMap(order => order.entries).flatMap(entry => entry.bbSupplierGoodsInfoJson))

export const totalOf = (tonnes: Tonnes) => sum(...Object.values(tonnes)).toNumber()

/** `{ syQcWeight, syFqcWeight1, syFqcWeight }` for "sy". */
export const prefixed = (prefix: string, tonnes: Tonnes) =>
  Object.fromEntries(stems.map(stem => [prefix + stem, tonnes[stem]]))

/** The orders of both kinds that were filed on a platform that day and are not cancelled. */
export const ordersOfDay = ({ reports }: World, platformId: string, day: string) =>
  reports.orders.filter(
    order => order.head.bbReportId === platformId && dayOf(order) === day && order.head.bbStatus !== 4,
  )

export const releaseOf = ({ reports }: World, platformId: string, day: string) =>
  reports.releases.find(release => release.platformId === platformId && release.day === day)

/** Only single orders take released tonnes. */
export const reportedOn = (world: World, platformId: string, day: string) =>
  tonnesOf(...ordersOfDay(world, platformId, day).filter(order => order.head.bbType === '0'))

export function leftOn(world: World, platformId: string, day: string) {
  const released = releaseOf(world, platformId, day)?.tonnes
  const reported = reportedOn(world, platformId, day)
  return tonnesBy(stem => Math.max(0, exact(released?.[stem]).minus(reported[stem]).toNumber()))
}

/** Sets the figures of a platform's day, and adds the day when it is new. */
export function release(world: World, platformId: string, day: string, tonnes: Tonnes, status = '1') {
  const { releases } = world.reports
  const standing = releaseOf(world, platformId, day)
  if (standing) return Object.assign(standing, { tonnes, status })
  const id = nextId(
    releases.map(each => each.id),
    830001,
  )
  releases.push({ id, platformId, day, tonnes, status })
  return releases.at(-1)!
}

/** A day as the factory's list and the calendar have it. */
export function releaseRow(world: World, { id, platformId, day, tonnes, status }: Release) {
  const left = leftOn(world, platformId, day)
  return {
    brwId: id,
    reportDate: day,
    brwReportDate: day,
    brwReportStatus: status,
    brwCanuseCargoWeight: totalOf(left),
    ...prefixed('fb', tonnes),
    ...prefixed('yb', reportedOn(world, platformId, day)),
    ...prefixed('sy', left),
  }
}

export function platformRow(world: World, { id, name, factoryId }: Platform, day: string) {
  const left = leftOn(world, id, day)
  return {
    reportPlatformId: id,
    reportPlatformName: name,
    factoryId,
    canuseReportWeight: totalOf(left),
    ...prefixed('sy', left),
  }
}
