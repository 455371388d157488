/*
 * Seeds the report data and serves the requests for platforms, order detail and filing. A platform
 * is usable when the user's application stands at 2 and its release for the day isn't shut;
 * fileOrder tests both again, then the tonnes left, before it stores a new order. Orders of type
 * '1' leave that path early and go to fillNegotiated, which adds entries to an existing order. The
 * two extensions wrap endpoints and reach the wrapped handler through next. The handlers read
 * world.reports, so start has to run before them.
 */
import { isFigure, listField } from '../../oldBatteries/fields'
import { dayText } from '../../oldBatteries/prices'
import { signedIn } from '../../oldBatteries/units'
import { no, ok, type Area, type Extension, type Handler, type World } from '../../practice'
import { addEntry, addOrder, headRow, isOpen, type NewEntry, type NewHead } from '../../reports/orders'
import { pricesInForce, pricesOf } from '../../reports/prices'
import { orderOf, platformOf, type Entry } from '../../reports/records'
import { seedReports } from '../../reports/samples'
import { leftOn, platformRow, releaseOf, stems, tonnesOfLines, typeIsCarOf } from '../../reports/tonnes'

// What several report pages ask for.

const isAdmitted = ({ reports }: World, userId: string, platformId: string) =>
  reports.applications[userId]?.[platformId] === 2

/**
 * A day without a release isn't shut, since undefined differs from '2'.
 */
const isShut = (world: World, platformId: string, day: string) => releaseOf(world, platformId, day)?.status === '2'

const usablePlatforms = signedIn(({ reportDate }, world, { userId }) =>
  ok(
    world.reports.platforms
      .filter(({ id }) => isAdmitted(world, userId, id) && !isShut(world, id, reportDate))
      .map(platform => platformRow(world, platform, reportDate)),
  ),
)

const factoryPlatforms: Handler = ({ fields: { factoryId, reportDate } }, world) =>
  factoryId
    ? ok(
        world.reports.platforms
          .filter(platform => platform.factoryId === factoryId)
          .map(platform => platformRow(world, platform, reportDate)),
      )
    : no('回收工厂不能为空')

const orderDetail: Handler = ({ fields: { bbId, supplierTblId } }, world) => {
  const order = orderOf(world, bbId)
  if (!order) return no('报备单不存在')
  // One id narrows both lists, because a delivery's entryId refers to an entry's id. Without it
  // all entries and deliveries of the order are returned.
  const isAsked = (entryId: string) => !supplierTblId || entryId === supplierTblId
  return ok({
    reportOrder: headRow(world, order),
    orderSuppliersList: order.entries.filter(entry => isAsked(entry.id)),
    reportTransferOrderList: world.reports.deliveries
      .filter(delivery => delivery.bbId === bbId && isAsked(delivery.entryId))
      .map(({ id, orderNo, goods }) => ({ id, orderNo, transferOrderGoodsList: goods })),
  })
}

/**
 * The empty weight is tested apart because Number('') is 0 and would read as a figure. Goods need
 * at least one line, as every is true for an empty list; the driver list must be there but may be
 * empty.
 */
const isComplete = ({
  supplierId,
  bbSupplierGoodsInfoJson: goods,
  bbSupplierDriverInfoJson: drivers,
}: Partial<Entry>) =>
  supplierId &&
  Array.isArray(drivers) &&
  Array.isArray(goods) &&
  goods.length > 0 &&
  goods.every(line => line.bbgType && line.bbgWeight !== '' && isFigure(Number(line.bbgWeight)))

function fillNegotiated(world: World, bbId: string, entries: Partial<Entry>[]) {
  const order = orderOf(world, bbId)
  if (order?.head.bbType !== '1') return no('报备单不存在')
  if (!isOpen(order)) return no('该报备单不能修改')
  // Entries that carry an id are skipped, so sending the whole list back adds just the new ones.
  for (const entry of entries) if (!entry.id) addEntry(world, order, entry as NewEntry)
  return ok()
}

const fileOrder = signedIn(({ supplierInfoJson, bbWeight, ...head }, world, { userId }) => {
  const entries = listField<Entry>(supplierInfoJson)
  if (!entries?.length || !entries.every(isComplete) || !isFigure(bbWeight)) return no('供应商信息不完整')
  // Filling an existing order returns before the admission, shut-day and tonnage checks, which
  // apply to new orders.
  if (head.bbType === '1') return fillNegotiated(world, head.bbId, entries)

  const [platformId, today] = [head.bbReportId, dayText()]
  if (!platformOf(world, platformId) || !isAdmitted(world, userId, platformId)) return no('无权在该平台报备')
  if (isShut(world, platformId, today)) return no('该平台今日不允许报备')
  // Goods of all suppliers are summed by kind, so several small entries can't together exceed what
  // is left.
  const asked = tonnesOfLines(entries.flatMap(entry => entry.bbSupplierGoodsInfoJson!))
  const left = leftOn(world, platformId, today)
  // Finds the first kind that falls short, or -1 when all fit; asking for exactly what is left is
  // allowed. The labels below follow the order of stems: with 5 asked and 4 left at index 1, the
  // reply names 电动车 and 4 tonnes.
  const short = stems.findIndex(stem => asked[stem] > left[stem])
  if (short >= 0) return no(`${['汽车', '电动车', '非电动车'][short]}电池可报吨位不足，剩余${left[stems[short]]}吨`)
  addOrder(world, head as unknown as NewHead, entries as NewEntry[])
  return ok()
})

/** The report pages name the factory's platform code; the old-battery orders don't. */
const categoryPrices: Extension = ({ fields: { sysPlatform, recordId, gpEffectiveStatus, bbId } }, world, next) => {
  if (sysPlatform !== 'HSGC') return next()
  // Prices stored on the order win over the recorder's current ones. Each gets an id from the
  // order id and its position, so order 12 yields 120, 121 and so on.
  const own = orderOf(world, bbId)?.prices
  if (own) return ok(own.map((price, at) => ({ ...price, gpId: `${bbId}${at}`, gpEffectiveStatus: 1 })))
  return ok(gpEffectiveStatus === '1' ? pricesInForce(world, recordId) : pricesOf(world, recordId))
}

/**
 * The wrapped handler answers first and its rows then gain typeIsCar; the other fields of the
 * reply are kept, and null data becomes undefined.
 */
const withKinds: Extension = async (_request, _world, next) => {
  const reply = await next<{ data?: { typeName: string }[] | null }>()
  return { ...reply, data: reply.data?.map(row => ({ ...row, typeIsCar: typeIsCarOf(row.typeName) })) }
}

export default {
  title: '废铅报备',
  after: ['oldBatteries', 'transfers/form'],
  start(world) {
    // Existing report data is kept, so a further start doesn't overwrite what users have changed.
    if (!world.reports) seedReports(world)
  },
  endpoints: {
    'battery BaseRecordInfoService/queryCanuseReportPlatformByWd': usablePlatforms,
    'battery reportOrderService/queryReportPlatformListByHSGC': factoryPlatforms,
    'battery BaseRecordInfoService/queryReportPlatformList': signedIn((_fields, { reports }, { userId }) =>
      ok(
        reports.platforms.map(({ id, name }) => ({
          rpId: id,
          rpName: name,
          reReportStatus: reports.applications[userId]?.[id] ?? 0,
        })),
      ),
    ),
    'battery reportOrderService/queryReportOrderDetailNew': orderDetail,
    'battery reportOrderService/addReportOrderNew': fileOrder,
  },
  extends: {
    'battery BaseRecordInfoService/queryRecordPriceList': categoryPrices,
    'battery goodsAppController/queryGoodsTypeList': withKinds,
  },
} satisfies Area
