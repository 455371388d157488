/*
 * Answers the price requests for old batteries: the list in force for a day, the prices one unit
 * offers the caller, and the publishing of a new list. All of them work on `world.priceLists`
 * through the shared price helpers. `start` fills it with samples only while it is unset, so a
 * world that already has lists keeps them.
 */
import type { PricingMode } from '@/common/values/prices'
import { typeRows } from '../../oldBatteries/catalogue'
import { listField } from '../../oldBatteries/fields'
import {
  allTypes,
  bothKinds,
  dayText,
  listFor,
  listInForce,
  priceRows,
  publish,
  samplePriceLists,
  standard,
  type Price,
  type PriceKind,
} from '../../oldBatteries/prices'
import { signedIn, unitOf } from '../../oldBatteries/units'
import { no, ok, type Area, type Handler } from '../../practice'

const priceList: Handler = ({ fields }, world) => {
  const { queryType, recordId, managerUserId, gpUserType, gpEffectiveDate } = fields
  const unit = unitOf(world, recordId)
  if (!managerUserId && !unit) return no('单位不存在')
  const owner = managerUserId || queryType === '2' || queryType === '6' ? standard : recordId
  // Without a kind it is the terminals'; a factory has only the other.
  const kind = Number(gpUserType || (unit?.platform === 'HSGC' ? 1 : 2))
  // A `gpUserType` of '0' is non-empty text, so it skips the default and becomes 0, which lets
  // both kinds through.
  const lists = bothKinds
    .filter(each => !kind || each === kind)
    .map(each => listInForce(world, owner, each, gpEffectiveDate || undefined))
  // The publisher starts each day anew; everybody else goes on with the last prices until then.
  const todayOnly = managerUserId && !gpEffectiveDate
  // Only a manager who names no date has lists filtered by day: yesterday's list drops out for
  // them, while other readers still get it.
  return ok(priceRows(...lists.filter(list => !todayOnly || list?.day === dayText())))
}

/**
 * At most two decimals, and above zero: '8.55' passes, '0.00' fits the pattern but fails the
 * second test, and '1.234' or '-3' fails the pattern.
 */
const isPrice = (text: unknown) => /^\d+(\.\d{1,2})?$/.test(String(text)) && Number(text) > 0
const modes = ['ZL', 'AH', 'JB', 'ZS']

/**
 * With a `priceType`, `priceInfo` is one price for all types; without it, `priceInfo` is a list
 * with a row per type. One bad row makes the whole result undefined, so a list is never published
 * in part.
 */
function pricesIn({ priceType, priceInfo }: Record<string, string>): Price[] | undefined {
  const rows = priceType
    ? [{ typeName: allTypes, priceType, price: priceInfo }]
    : listField<{ typeName: string; priceType: string; price: string }>(priceInfo)
  const isType = (name?: string) => name === allTypes || typeRows.some(row => row.typeName === name)
  if (!rows?.every(row => isType(row.typeName) && modes.includes(row.priceType ?? '') && isPrice(row.price)))
    return undefined
  return rows.map(row => ({ type: row.typeName!, mode: row.priceType as PricingMode, price: Number(row.price) }))
}

/** With `recordId` 0 a manager publishes the standard list, and a company its own. */
const savePrices = signedIn((fields, world, { unit, userType }) => {
  const owner = userType === 'YWJL' ? standard : unit?.id
  // '0' stands for the caller's own list; any other id has to be that same owner, so no company
  // can publish for another.
  if (!owner || (fields.recordId !== '0' && fields.recordId !== owner)) return no('无权修改该单位的价格')
  // A single price for all types goes to kind 1. The cast checks nothing at run time, hence the
  // `bothKinds` test below.
  const kind = (fields.priceType ? 1 : Number(fields.userType)) as PriceKind
  const prices = pricesIn(fields)
  if (!prices || !bothKinds.includes(kind)) return no('价格信息不正确')
  publish(world, owner, kind, prices)
  return ok()
})

export default {
  title: '旧电订单',
  after: ['oldBatteries/accounts'],
  start(world) {
    world.priceLists ??= samplePriceLists()
  },
  endpoints: {
    'battery BaseRecordInfoService/queryRecordPriceList': priceList,
    'battery BaseRecordInfoService/queryRecordPrice': signedIn(({ recordId }, world, caller) => {
      const unit = unitOf(world, recordId)
      return unit ? ok(priceRows(listFor(world, unit, caller.unit))) : no('单位不存在')
    }),
    'battery BaseRecordInfoService/udpateRecordPrice': savePrices,
  },
} satisfies Area
