/*
 * Reports a unit's stock by battery type and its stock movements by month. Stock totals are worked
 * out on request from bulk lines and single batteries, and movements are filtered by the form's
 * fields before they are grouped. The totals take over an existing endpoint only for requests that
 * carry a token field; other requests go on to next. The page link reuses the same totals, so its
 * weight agrees with the endpoint.
 */
import { sum } from '@/common/values/numbers'
import { typeRows, types } from '../../oldBatteries/catalogue'
import { kilosInTonnes, movementsOf, movementTypes, type Movement } from '../../oldBatteries/movements'
import { batteriesOf, isInStock, usableTonnes } from '../../oldBatteries/stock'
import { callerOf, companies, signedIn } from '../../oldBatteries/units'
import { no, ok, type Area, type World } from '../../practice'

/** Bulk stock and single batteries together, as far as no order holds them. */
const stockTotals = (world: World, unitId: string) =>
  typeRows.flatMap(({ typeName }) => {
    const singles = batteriesOf(world, unitId).filter(battery => isInStock(battery) && battery.goodsType === typeName)
    // Bulk stock is in tonnes and single batteries are in kilos, so the latter are converted
    // before adding. With 1.2 tonnes in bulk and two batteries of 25 kilos the sum is 1.25,
    // reported as 1250 and 1.25. A sum of zero drops the type from the list.
    const tonnes = usableTonnes(world, unitId, typeName).plus(kilosInTonnes(...singles.map(it => it.goodsWeight)))
    if (tonnes.eq(0)) return []
    return { goods_type: typeName, totalWeight: tonnes.times(1000).toNumber(), totalInvenotryWeight: tonnes.toNumber() }
  })

const isOut = (row: Movement) => row.invbType === movementTypes.out

/**
 * The filters are joined by "and", and a blank one lets the row through. The goods type may be
 * several names split by commas, and hsName is looked for in both the name and the type. Type 2
 * asks for outgoing rows; another filled value asks for the incoming ones.
 */
function isAsked(row: Movement, fields: Record<string, string>) {
  const { goodsType, hsName = '', type, purchaseType, arrivalDateStart, arrivalDateEnd } = fields
  // Keeps only the day from the time text. Days then compare as text, and a movement late on the
  // end day still falls within the range.
  const day = row.invArrivalDate.slice(0, 10)
  return (
    (!goodsType || goodsType.split(',').includes(row.invbGoodsType)) &&
    [row.invbHsName, row.invbGoodsType].some(text => text.includes(hsName)) &&
    (!type || isOut(row) === (type === '2')) &&
    (!purchaseType || purchaseType === row.invPurchaseType) &&
    (!arrivalDateStart || day >= arrivalDateStart) &&
    (!arrivalDateEnd || day <= arrivalDateEnd)
  )
}

const months = signedIn((fields, world, { unit }) => {
  if (!unit) return no('单位不存在')
  const rows = movementsOf(world, unit.id).filter(row => isAsked(row, fields))
  const tonnes = (some: Movement[]) => sum(...some.map(row => row.invbGoodsWeight)).toNumber()
  // Months come from the filtered rows, so a month without a match is left out, and they follow
  // the order in which the rows came. The first seven characters of the arrival time, year and
  // month, are the group's key.
  return ok(
    [...new Set(rows.map(row => row.invArrivalDate.slice(0, 7)))].map(date => {
      const own = rows.filter(row => row.invArrivalDate.startsWith(date))
      // Weights in and out are summed apart from the same rows that are listed, so the totals
      // respect the filters too.
      const totalWeightIn = tonnes(own.filter(row => !isOut(row)))
      return {
        totalByMonth: { date, totalWeightIn, totalWeightOut: tonnes(own.filter(isOut)) },
        goodsManagerBillList: own,
      }
    }),
  )
})

const pages = '/recycle/pages/oldBatLibraryNew'

export default {
  title: '旧电转运',
  after: ['oldBatteries', 'transfers/transfers'],
  endpoints: { 'battery goodsAppController/queryGoodsManagerBillInfoByRecordId': months },
  extends: {
    // Only the stock page sends its token as a field.
    'battery goodsAppController/queryGoodsTotalByRecord'(request, world, next) {
      // Tests that the field is present, not what it holds; an empty token counts as well.
      if (!('token' in request.fields)) return next()
      const unit = callerOf(request, world)?.unit
      return unit ? ok(stockTotals(world, unit.id)) : no('单位不存在')
    },
  },
  links(world) {
    // stockTotals leaves out types with no stock, so the row can be missing; the link then shows a
    // weight of 0.
    const weight = stockTotals(world, companies.provider).find(
      row => row.goods_type === types.above80,
    )?.totalInvenotryWeight
    return [
      { text: '旧电库', as: 'provider', page: `${pages}/oldBatLibraryNew` },
      {
        text: '旧电库：一种电池的记录',
        as: 'provider',
        page: `${pages}/typeRecord?type=${encodeURIComponent(types.above80)}&weight=${weight ?? 0}`,
      },
      { text: '出入库记录', as: 'provider', page: `${pages}/warehousingRecord` },
    ]
  },
} satisfies Area
