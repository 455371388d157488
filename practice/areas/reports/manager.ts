/*
 * Serves a manager's suppliers and the tonnes reported through them. The supplier endpoints list,
 * show, add and delete, and each asks owns whether the caller stands for the owner. The two
 * tonnage endpoints start from ordersOf, which picks a manager's orders on one platform within a
 * range of days: supplierTonnes groups them by supplier, and orderTonnes then breaks one supplier
 * down by order.
 */
import { dayText } from '../../oldBatteries/prices'
import { signedIn, type Caller } from '../../oldBatteries/units'
import { cutPage, no, ok, type Area, type World } from '../../practice'
import { isOpen } from '../../reports/orders'
import { dayOf, orderOf, type Entry } from '../../reports/records'
import { orders, platforms, suppliers } from '../../reports/samples'
import { addSupplier, removeSupplier, supplierOf, suppliersOf } from '../../reports/suppliers'
import { tonnesOfLines, totalOf } from '../../reports/tonnes'
import { areaFields } from '../../samples'

type Fields = Record<string, string>

/**
 * The owner may be the caller's user id or the id of the caller's unit. The Boolean test is needed
 * because unit can be absent: a missing ownerId would then equal the undefined in the list, and
 * includes would answer true.
 */
const owns = ({ userId, unit }: Caller, ownerId: string) => Boolean(ownerId) && [userId, unit?.id].includes(ownerId)

const supplierList = signedIn((fields, world, caller) => {
  if (!owns(caller, fields.managerId)) return no('无权查看该供应商列表')
  const rows = suppliersOf(world, fields.managerId, fields.keyName).map(
    ({ recordId, recordName, dgContactName, dgMobile, sysPlatForm }) => ({
      recordId,
      recordName,
      dgContactName,
      dgMobile,
      sysPlatForm,
    }),
  )
  // The total is counted before the page is cut, so it covers all matches and not just the rows
  // returned.
  return ok(cutPage(rows, fields), { total: rows.length })
})

const supplierInfo = signedIn(({ recordId }, world, caller) => {
  const supplier = supplierOf(world, recordId)
  // A supplier of another owner gets the same reply as one that doesn't exist.
  return supplier && owns(caller, supplier.ownerId) ? ok(supplier) : no('供应商不存在')
})

const addition = signedIn((fields, world, caller) => {
  const { supplierName, contactName, contactMobile, address, fqdwdCreatedUserId: ownerId } = fields
  const { provinceName, cityName, districtName } = areaFields(Number(fields.areaId))
  if (!owns(caller, ownerId)) return no('无权新增供应商')
  // Empty texts fail as well as missing ones. Of the three area names the district alone is
  // required, so an area without a district name is refused.
  if (![supplierName, contactName, contactMobile, address, districtName].every(Boolean)) return no('供应商信息不完整')
  // Names are compared exactly and within one owner's suppliers, so two owners can each have a
  // supplier of the same name.
  if (suppliersOf(world, ownerId).some(each => each.recordName === supplierName)) return no('该供应商已存在')
  addSupplier(world, {
    ownerId,
    recordName: supplierName,
    dgContactName: contactName,
    dgMobile: contactMobile,
    areaAddress: provinceName + cityName + districtName,
    dgAddress: address,
    managerTrueName: fields.managerName,
  })
  return ok()
})

const deletion = signedIn(({ recordId, fqdwdCreatedUserId: ownerId }, world, caller) => {
  const supplier = supplierOf(world, recordId)
  // A missing supplier gives undefined on the left. Should the request lack an owner id too, the
  // two would be equal, but owns then refuses, so supplier is set from here on.
  if (supplier?.ownerId !== ownerId || !owns(caller, ownerId)) return no('供应商不存在')
  if (supplier.sysPlatForm !== 'FQDWD') return no('该供应商不能删除')
  // Entries refer to suppliers by id, so a supplier still named in an open order must stay. Orders
  // that are no longer open don't block the deletion.
  const entries = world.reports.orders.filter(isOpen).flatMap(order => order.entries)
  if (entries.some(entry => entry.supplierId === recordId)) return no('该供应商有未完成的报备单，不能删除')
  removeSupplier(world, recordId)
  return ok()
})

/** The orders of both kinds in a manager's care that are not cancelled, the newest first. */
const ordersOf = (world: World, managerId: string, { reportPlatformId, startTime, endTime }: Fields) =>
  world.reports.orders
    .filter(({ head }) => head.bbManagerId === managerId && head.bbReportId === reportPlatformId && head.bbStatus !== 4)
    .filter(order => dayOf(order) >= startTime && dayOf(order) <= endTime)
    .reverse()

const weightOf = (entries: Entry[]) => totalOf(tonnesOfLines(entries.flatMap(entry => entry.bbSupplierGoodsInfoJson)))

/**
 * When no supplier is found the number is an empty text; the supplier's name doesn't depend on
 * this, as it is read from the order entries.
 */
const numberOf = (world: World, supplierId: string) => supplierOf(world, supplierId)?.recordNo ?? ''

const supplierTonnes = signedIn((fields, world) => {
  const entries = ordersOf(world, fields.userId, fields)
    .flatMap(order => order.entries)
    .filter(entry => entry.supplierName.includes(fields.keySearch ?? ''))
  // A Set keeps first-seen order and the orders come newest first, so suppliers are listed by
  // their latest order. If the newest order names B and the one before it A and B, the list is B,
  // A. Each own list has at least one entry, and its first gives the name as written on the latest
  // order.
  const recordList = [...new Set(entries.map(entry => entry.supplierId))].map(id => {
    const own = entries.filter(entry => entry.supplierId === id)
    return { record_id: id, record_no: numberOf(world, id), record_name: own[0].supplierName, ybb: weightOf(own) }
  })
  return ok({ recordList })
})

const orderTonnes = signedIn((fields, world, { userId }) => {
  // This check has to come before isAsked: numberOf yields an empty text for an unknown supplier,
  // which an empty recordId would match.
  if (!fields.recordId) return no('供应商不能为空')
  const isAsked = ({ supplierId }: Entry) => [supplierId, numberOf(world, supplierId)].includes(fields.recordId)
  // Orders are kept if one entry matches, but the weight counts the matching entries alone. An
  // order with 3 tonnes from the asked supplier and 5 from another shows 3.
  return ok(
    ordersOf(world, userId, fields)
      .filter(order => order.entries.some(isAsked))
      .map(order => ({ bb_id: order.head.bbId, bbrq: dayOf(order), ybb: weightOf(order.entries.filter(isAsked)) })),
  )
})

function links(world: World) {
  const [reports, gys] = ['/recycle/pages/ReportOrder', '/recycle/pages/tabBar/batteryGys']
  const [{ bbId, id, supplierId, supplierName }] = orderOf(world, orders.negotiatedFilled)!.entries
  const info = new URLSearchParams({ info: JSON.stringify({ bbId, supplierId, supplierTblId: id }) })
  const line = new URLSearchParams({
    record_no: supplierId,
    reportPlatformId: platforms.main,
    record_name: supplierName,
    startTime: dayText(90),
    endTime: dayText(),
  })
  return [
    ['供应商', `${gys}/batteryGysList`],
    ['新增供应商', `${gys}/batteryAddGys`],
    ['供应商详情', `${gys}/batteryGysDetail?recordId=${suppliers.longName}`],
    ['一单一议：待录入', `${reports}/moreTransferDetail?bbId=${orders.negotiatedEmpty}`],
    ['一单一议：已录入', `${reports}/moreTransferDetail?bbId=${orders.negotiatedFilled}`],
    ['一单一议：一家供应商', `${reports}/reportOrderMore?${info}`],
    ['报备任务列表', `${reports}/reportTaskList`],
    ['报备单明细', `${reports}/reportTaskListDetail?${line}`],
  ].map(([text, page]) => ({ text, as: 'manager', page }))
}

export default {
  title: '废铅报备',
  after: ['reports/records'],
  endpoints: {
    'battery reportOrderService/queryJJZYDListByManagerId': supplierList,
    'battery reportOrderService/querySupplierInfo': supplierInfo,
    'battery reportOrderService/addFqdwdSupplierInfo': addition,
    'battery reportOrderService/deleteFqdwdSupplierInfo': deletion,
    'battery orderAppService/queryReportOrderRaskListByManager': supplierTonnes,
    'battery orderAppService/queryReportOrderRaskDetailByManager': orderTonnes,
  },
  links,
} satisfies Area
