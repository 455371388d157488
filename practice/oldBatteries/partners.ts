import type { World } from '../practice'
import { idsOf } from '../users'
import { unitOf, unitRow, type Unit } from './units'

export function allUnits(world: World) {
  const owners = [...world.users.values()].map(({ record }) => idsOf(record.userId).company)
  return [...new Set([...owners, ...world.recyclingUnits.keys()])].flatMap(id => unitOf(world, id) ?? [])
}

const ownerOf = ({ users }: World, unit: Unit) =>
  [...users.values()].find(({ record }) => idsOf(record.userId).company === unit.id)?.record

/** Who collects from a shop or an outlet: the first centre that it is linked to, else its superior. */
export function providerOf(world: World, unit: Unit) {
  const link = world.centreLinks.find(({ hswdId }) => hswdId === unit.id)
  const superior = ownerOf(world, unit)?.userPid
  return unitOf(world, link?.sczxId ?? (superior ? idsOf(String(superior)).company : undefined))
}

/** A shop sells to its provider; everybody else to the factories and transfer points. */
export function buyersOf(world: World, seller: Unit) {
  if (seller.platform === 'HSWD') return [providerOf(world, seller) ?? []].flat()
  return allUnits(world).filter(({ id, platform }) => id !== seller.id && ['HSGC', 'JZZYD'].includes(platform))
}

/** Whoever holds credit from it, then the units that are linked to it, then its other shops. */
export function sellersOf(world: World, buyer: Unit) {
  const ids = [
    ...world.creditLines.filter(line => line.grantorId === buyer.id).map(line => line.holderId),
    ...[...world.centreLinks.flatMap(link => unitOf(world, link.hswdId) ?? []), ...allUnits(world)]
      .filter(unit => unit.platform === 'HSWD' && providerOf(world, unit)?.id === buyer.id)
      .map(unit => unit.id),
  ]
  return [...new Set(ids)].flatMap(id => unitOf(world, id) ?? [])
}

/** A unit of the platform as the other party of a batch order. */
export const partnerRow = (world: World, unit: Unit) => ({
  ...unitRow(unit),
  dgType: 1,
  sfaUserId: unit.sfaUserId ?? '',
  userId:
    ownerOf(world, unit)?.userId ??
    [...world.recyclingUsers.values()].find(({ battery }) => battery.userCompanyId === unit.id)?.battery.userId ??
    '',
})
