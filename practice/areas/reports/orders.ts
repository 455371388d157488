/*
 * Handles platform applications, the order list, edits to open orders and the detail of a
 * delivery. applicationNote and apply share the states kept per user in
 * world.reports.applications, where 1 is applied for and 2 is admitted. orderList and editOrder
 * work on the same stored orders, so an edit shows in the next list. transferDetail starts from a
 * delivery and follows its bbId and entryId to the order and the supplier.
 */
import { listField } from '../../oldBatteries/fields'
import { companies, signedIn } from '../../oldBatteries/units'
import { cutPage, no, ok, type Area, type Handler } from '../../practice'
import { isOpen, weightOf } from '../../reports/orders'
import { orderOf, platformOf, type Entry, type Order } from '../../reports/records'
import { deliveries, orders, people } from '../../reports/samples'
import { tonnesOf } from '../../reports/tonnes'

const applicationNote = signedIn((_fields, { reports }, { userId }) => {
  // A user who has never applied has no states yet; the empty object makes the count 0.
  const admitted = Object.values(reports.applications[userId] ?? {}).filter(state => state === 2)
  return ok(`已通过${admitted.length}个平台`)
})

const apply = signedIn(({ type, rpIds = '' }, world, { userId }) => {
  const ids = rpIds.split(',')
  // An absent rpIds splits into one empty id, so it is still looked up and doesn't pass as an
  // empty list. The ids are checked before the first state is written, so one unknown platform
  // leaves the others unchanged too.
  if (type !== '1' || !ids.every(id => platformOf(world, id))) return no('报备平台不存在')
  const states = (world.reports.applications[userId] ??= {})
  // Applying again must not take back an admission. With A at 2 and B unset, a request for "A,B"
  // leaves A at 2 and sets B to 1.
  for (const id of ids) if (states[id] !== 2) states[id] = 1
  return ok()
})

/**
 * Relies on bbAddTime being text that begins with a four-digit year, a separator and a two-digit
 * month.
 */
const monthOf = ({ head }: Order) => head.bbAddTime.slice(0, 7)

const orderList = signedIn((fields, { reports }) => {
  const { bbApplyId, bbRecordPlatform, reportId, startTime, endTime, bbStatus, keySearch = '' } = fields
  if (!reportId) return no('报备平台不能为空')
  // Times are compared as text, so both bounds need the format of bbAddTime. An empty bbStatus
  // lets each status through, and otherwise it may hold several separated by commas. The sort is
  // stable, so reversing first puts the later stored of two orders with equal times ahead.
  const found = reports.orders
    .filter(
      ({ head, entries }) =>
        head.bbApplyId === bbApplyId &&
        head.bbRecordPlatform === bbRecordPlatform &&
        head.bbReportId === reportId &&
        head.bbAddTime >= startTime &&
        head.bbAddTime <= endTime &&
        (!bbStatus || bbStatus.split(',').includes(String(head.bbStatus))) &&
        [head.bbNo, head.bbApplyName, ...entries.map(entry => entry.supplierName)].some(text =>
          text?.includes(keySearch),
        ),
    )
    .reverse()
    .sort((one, other) => other.head.bbAddTime.localeCompare(one.head.bbAddTime))
  return ok(
    cutPage(found, fields).map(order => {
      const { bbId, bbNo, bbStatus, bbType, bbAddTime } = order.head
      const tonnes = tonnesOf(order)
      // The month is gathered from all found orders, not from the current page, so a month split
      // over two pages shows the same total on both. Orders with status 4 stay in the list but are
      // left out of the total.
      const counted = found.filter(other => monthOf(other) === monthOf(order) && other.head.bbStatus !== 4)
      return {
        ...{ bbId, bbNo, bbStatus, bbType, bbAddTime },
        bbMonth: monthOf(order),
        monthTotalWeight: weightOf(...counted),
        bbWeightQc: tonnes.QcWeight,
        bbWeightFqc1: tonnes.FqcWeight1,
        bbWeightFqc: tonnes.FqcWeight,
      }
    }),
  )
})

const editOrder = signedIn(({ bbId, supplierInfoJson }, world) => {
  const order = orderOf(world, bbId)
  if (!order) return no('报备单不存在')
  if (!isOpen(order)) return no('该报备单不能修改')
  const changes = listField<Entry>(supplierInfoJson) ?? []
  const entryOf = (change: Partial<Entry>) => order.entries.find(entry => entry.id === change.id)
  // Each change must name an entry of this order by id before anything is written, so a bad id
  // can't leave the order half edited.
  if (!changes.length || !changes.every(entryOf)) return no('供应商信息不完整')
  for (const change of changes) {
    const entry = entryOf(change)!
    // What the factory has settled stays on its line.
    const goods = (change.bbSupplierGoodsInfoJson ?? entry.bbSupplierGoodsInfoJson).map(line => ({
      ...entry.bbSupplierGoodsInfoJson.find(stored => stored.bbgType === line.bbgType),
      ...line,
    }))
    // The merged goods come last because change may carry its own bbSupplierGoodsInfoJson, which
    // would otherwise replace them and lose the stored fields. The entry is altered in place. A
    // stored goods line whose bbgType is absent from the sent list is dropped.
    Object.assign(entry, change, { bbSupplierGoodsInfoJson: goods })
  }
  return ok()
})

const transferDetail: Handler = ({ fields }, world) => {
  const delivery = world.reports.deliveries.find(({ id }) => id === fields.id)
  if (!delivery) return no('流转单不存在')
  const { goods, ...reportTransferOrder } = delivery
  // A delivery must point at an existing order; without one, taking head and entries apart would
  // throw.
  const { head, entries } = orderOf(world, delivery.bbId)!
  return ok({
    reportTransferOrder,
    reportOrder: {
      supplier_name: entries.find(entry => entry.id === delivery.entryId)?.supplierName,
      managerName: head.bbManagerName,
    },
    reportOrderGoods: goods,
  })
}

const hub = '/recycle/pages/tabBar/batterySale/batterySaleSCZX'
const pages = '/recycle/pages/ReportOrder'
const detail = (bbId: string) => `${pages}/ReportOrder?bbId=${bbId}`

export default {
  title: '废铅报备',
  after: ['reports/records'],
  endpoints: {
    'battery BaseRecordInfoService/querySczxReportPlatformInfo': applicationNote,
    'battery BaseRecordInfoService/updateReportPlatformStatus': apply,
    'battery orderAppService/queryReportOrderList': orderList,
    'battery reportOrderService/editReportOrder': editOrder,
    'battery reportTransferOrder/queryReportTransferOrderDetail': transferDetail,
  },
  links: [
    { text: '废铅报备（供应商）', as: 'transferPoint', page: `${hub}?type=FWSFQBB` },
    { text: '废铅报备（业务经理）', as: 'manager', page: `${hub}?type=YWJLFQBB` },
    {
      text: '废铅报备（工厂员工）',
      as: 'factory',
      page: `${hub}?type=HSGC-YG&factoryId=${companies.plant}&userId=${people.factory}`,
    },
    { text: '废铅报备（只有平台申请）', as: 'centre', page: hub },
    { text: '报备单列表', as: 'transferPoint', page: `${pages}/ReportOrderList?type=FWSFQBB` },
    { text: '报备单列表（业务经理）', as: 'manager', page: `${pages}/ReportOrderList?type=YWJLFQBB` },
    { text: '报备单（可改司机）', as: 'transferPoint', page: detail(orders.partlyArrived) },
    { text: '报备单（已完成）', as: 'transferPoint', page: detail(orders.done) },
    { text: '报备单（工厂看未填写的一单一议）', as: 'factory', page: `${detail(orders.negotiatedEmpty)}&type=HSGC-YG` },
    { text: '流转单详情', as: 'transferPoint', page: `${pages}/transferDetail?id=${deliveries.ofDone}` },
  ],
} satisfies Area
