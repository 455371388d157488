/*
 * Lets a recycling centre or transfer point see, link and unlink the outlets it manages, and look
 * at an outlet's batteries by type. The handlers are wrapped by asCentre, which admits only a
 * caller acting for its own unit. The links live in the world's centreLinks as pairs of centre and
 * outlet; changeLinks replaces that list, and the other two handlers read it through isLinked.
 */
import { sum } from '@/common/values/numbers'
import { allUnits } from '../../oldBatteries/partners'
import { batteriesOf, batteryStatus, type StockBattery } from '../../oldBatteries/stock'
import { companies, kilometres, signedIn, unitOf, unitRow, type Unit } from '../../oldBatteries/units'
import { no, ok, type Area, type World } from '../../practice'
import { areaFields } from '../../samples'

type Fields = Record<string, string>

/** An endpoint for the centre or transfer point whose own id stands in the named field. */
const asCentre = (field: string, answer: (fields: Fields, world: World, centre: Unit) => unknown) =>
  signedIn((fields, world, { unit }) =>
    unit && unit.id === fields[field] && ['SCZX', 'JZZYD'].includes(unit.platform)
      ? answer(fields, world, unit)
      : no('无权管理该单位的回收网点'),
  )

/**
 * The pair must match on both sides, since the same outlet may be linked to another centre.
 */
const isLinked = ({ centreLinks }: World, centre: Unit, hswdId: string) =>
  centreLinks.some(link => link.sczxId === centre.id && link.hswdId === hswdId)

/**
 * Splits an outlet's batteries in two: sold picks those with status gone, and false picks the
 * rest, whatever their status.
 */
const batteries = (world: World, hswdId: string, sold: boolean) =>
  batteriesOf(world, hswdId).filter(battery => (battery.goodsStatus === batteryStatus.gone) === sold)

const outletList = asCentre('recordId', ({ type, cityId, hswdmc = '' }, world, centre) => {
  if (type !== '1' && type !== '2') return no('查询类型不正确')
  // Type 1 lists the linked outlets and ignores city and name. Type 2 lists those still free to
  // link for this centre, within one city and with the typed text in their name; an empty text
  // matches every name.
  const isWanted = ({ id, districtId, name }: Unit) =>
    type === '1'
      ? isLinked(world, centre, id)
      : !isLinked(world, centre, id) && areaFields(districtId).cityId === cityId && name.includes(hswdmc)
  // Sorting happens in place, but on the new array that map made, so the world's units keep their
  // order.
  return ok(
    allUnits(world)
      .filter(unit => unit.platform === 'HSWD' && isWanted(unit))
      .map(unit => ({
        ...unitRow(unit),
        distance: kilometres(centre, unit),
        wxs: batteries(world, unit.id, false).length,
        yxs: batteries(world, unit.id, true).length,
      }))
      .sort((one, other) => one.distance - other.distance),
  )
})

/**
 * Type 1 links and type 2 unlinks. The ids are checked as a whole before the list changes, so one
 * bad id means nothing is changed.
 */
const changeLinks = asCentre('sczxId', ({ type, hswdId = '' }, world, centre) => {
  if (type !== '1' && type !== '2') return no('操作类型不正确')
  // A missing field gives one empty id, not an empty list, so the checks below still have
  // something to test.
  const ids = hswdId.split(',')
  if (ids.some(id => unitOf(world, id)?.platform !== 'HSWD')) return no('回收网点不存在')
  const links = type === '1'
  // Refuses ids that are already in the wanted state: linking needs them unlinked, unlinking needs
  // them linked.
  if (ids.some(id => isLinked(world, centre, id) === links)) return no(links ? '回收网点已关联' : '回收网点未关联')
  // Unlinking drops only this centre's pairs; other centres keep theirs to the same outlets.
  world.centreLinks = links
    ? [...world.centreLinks, ...ids.map(hswdId => ({ sczxId: centre.id, hswdId }))]
    : world.centreLinks.filter(link => link.sczxId !== centre.id || !ids.includes(link.hswdId))
  return ok()
})

const outletGoods = asCentre('sczxId', ({ hswdId, type }, world, centre) => {
  // A centre may look into an outlet's stock only while the two are linked.
  if (!isLinked(world, centre, hswdId)) return no('回收网点未关联')
  const all = batteries(world, hswdId, type === '2')
  // Types appear in the order their first battery does, and a type without batteries has no row.
  const goodsList = [...new Set(all.map(battery => battery.goodsType))].map(goods_type => {
    const own = all.filter(battery => battery.goodsType === goods_type)
    const total = (of: (battery: StockBattery) => number) => sum(...own.map(of)).toNumber()
    return {
      goods_type,
      totalNum: own.length,
      totalWeight: total(battery => battery.goodsWeight),
      totalJb: total(battery => battery.goodsJb),
      totalAh: total(battery => battery.goodsAh),
    }
  })
  return ok({ goodsList })
})

const pages = '/recycle/pages/relationHSWD'

export default {
  title: '旧电转运',
  after: ['oldBatteries'],
  endpoints: {
    'battery BaseRecordInfoService/queryRecordRelationList': outletList,
    'battery BaseRecordInfoService/updateRecordRelation': changeLinks,
    'battery BaseRecordInfoService/queryRecordRelationInfo': outletGoods,
  },
  links: [
    { text: '已关联回收网点', as: 'centre', page: `${pages}/relationHSWD` },
    { text: '添加关联回收网点', as: 'centre', page: `${pages}/addRan` },
    { text: '回收网点详情', as: 'centre', page: `${pages}/hsgcDet?id=${companies.outlet}` },
  ],
} satisfies Area
