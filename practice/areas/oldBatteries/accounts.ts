/*
 * Provides the companies that trade in old batteries, the accounts to sign in with and the search
 * for units nearby. `start` puts the sample units and the links between outlets and centres into
 * the world, and the search reads both from there. Each hit is described from the asking unit's
 * side: its distance from that unit and the prices that apply between the two.
 */
import { listFor, priceRows } from '../../oldBatteries/prices'
import {
  companies,
  kilometres,
  makeRecyclingUser,
  sampleUnits,
  unitOf,
  unitRow,
  type Unit,
} from '../../oldBatteries/units'
import { no, ok, type Area, type Handler, type World } from '../../practice'

/** Those that others can find: who has a recycling account alone, and who buys at prices of its own. */
const listedUnits = (world: World) =>
  [...new Set([...world.recyclingUnits.keys(), ...world.priceLists.map(list => list.owner)])].flatMap(
    id => unitOf(world, id) ?? [],
  )

/** `operationType` 1 asks for an outlet's own centres, 7 for the transfer points too. */
const nearbyUnits: Handler = ({ fields }, world) => {
  // The default search text is empty, and every text includes the empty one, so without a search
  // text all candidates pass.
  const { recordId, sysPlatformStrList = '', nearRecordInfo = '', operationType } = fields
  const own = unitOf(world, recordId)
  if (!own) return no('单位不存在')
  const platforms = [...sysPlatformStrList.split(','), ...(operationType === '7' ? ['JZZYD'] : [])]
  // An outlet's centres are reached through `centreLinks`, from `hswdId` to `sczxId`. `?? []`
  // inside `flatMap` drops ids that have no unit.
  const candidates =
    operationType === '1'
      ? world.centreLinks.filter(link => link.hswdId === own.id).flatMap(link => unitOf(world, link.sczxId) ?? [])
      : listedUnits(world)
  const isFound = ({ name, contact, mobile, street }: Unit) =>
    [name, contact, mobile, street].some(text => text.includes(nearRecordInfo.trim()))
  // The asking unit is left out of its own results. Sorting comes last because the distance exists
  // only on the finished rows.
  return ok(
    candidates
      .filter(unit => unit.id !== own.id && platforms.includes(unit.platform) && isFound(unit))
      .map(unit => ({
        ...unitRow(unit),
        dgType: 1,
        distance: kilometres(own, unit),
        priceList: priceRows(listFor(world, unit, own)),
      }))
      .sort((one, other) => one.distance - other.distance),
  )
}

export default {
  title: '旧电订单',
  accounts(world) {
    const units = new Map(sampleUnits().map(unit => [unit.id, unit]))
    const userOf = (userId: string, company: string) => makeRecyclingUser(userId, units.get(company)!)
    // The spread makes a copy, so the other contact and phone apply to this account and not to the
    // provider's unit itself.
    const store = { ...unitOf(world, companies.provider)!, contact: '罗建国', mobile: '13800000071' }
    return [
      { ...makeRecyclingUser('100801', store), account: 'centre', note: '收储中心，与服务商骏途同一家公司' },
      { ...userOf('100802', companies.outlet), account: 'outlet', note: '回收网点' },
      { ...userOf('100600', companies.plant), account: 'plant', note: '回收工厂' },
      userOf('100803', companies.otherCentre),
      userOf('100804', companies.farCentre),
    ]
  },
  start(world) {
    // `??=` keeps units and links that the world already has, so starting again does not undo
    // changes.
    world.recyclingUnits ??= new Map(sampleUnits().map(unit => [unit.id, unit]))
    world.centreLinks ??= [companies.outlet, companies.shop].map(hswdId => ({ sczxId: companies.provider, hswdId }))
  },
  endpoints: { 'battery BaseRecordInfoService/queryNearByRecordList': nearbyUnits },
} satisfies Area
