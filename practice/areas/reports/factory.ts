/*
 * Lets a factory's employee release daily tonnages on a reporting platform, follow the orders
 * filed against them, publish prices and open a separately agreed order for a manager. The
 * handlers that write turn the sent `userId` into a factory with `factoryOf` and refuse platforms
 * or prices of another one. Releases and orders belong to the shared `world`, so a tonnage saved
 * here shows up in the lists, and what has been reported limits later changes. Days are compared
 * as text, which needs one sortable format throughout.
 */
import { isFigure, isPositive, listField } from '../../oldBatteries/fields'
import { dayText } from '../../oldBatteries/prices'
import { companies } from '../../oldBatteries/units'
import { no, ok, type Area, type Handler, type World } from '../../practice'
import { addOrder } from '../../reports/orders'
import { pricesInForce, pricesOf, publishPrice } from '../../reports/prices'
import { platformOf, type Order, type Tonnes } from '../../reports/records'
import { people, platforms } from '../../reports/samples'
import {
  leftOn,
  ordersOfDay,
  platformRow,
  prefixed,
  release,
  releaseOf,
  releaseRow,
  reportedOn,
  stems,
  tonnesOf,
} from '../../reports/tonnes'

// What a factory's employee does. Its calls carry no token: `userId` tells who acts.

/** The factory of an employee; nothing for anybody else. */
function factoryOf({ users }: World, userId: string) {
  // For an employee, `wxOpenId` holds the id that is compared with a platform's `factoryId`. For
  // any other role the result is `undefined`, which makes that comparison fail.
  const user = users.get(userId)
  return user?.role === 'HSGC-YG' ? user.user?.wxOpenId : undefined
}

/**
 * The day 15 days ago is itself left out, and releases for coming days are included because there
 * is no upper limit. `filter` returns a new array, so sorting leaves the stored releases in their
 * order.
 */
const recentDays: Handler = ({ fields: { reportId } }, world) =>
  platformOf(world, reportId)
    ? ok(
        world.reports.releases
          .filter(({ platformId, day }) => platformId === reportId && day > dayText(15))
          .sort((one, other) => other.day.localeCompare(one.day))
          .map(each => releaseRow(world, each)),
      )
    : no('报备平台不存在')

const saveRelease: Handler = ({ fields }, world) => {
  const { userId, bbReportId, bbReportDate, bbReportStatus } = fields
  const platform = platformOf(world, bbReportId)
  if (!platform || platform.factoryId !== factoryOf(world, userId)) return no('无权发布该平台的报备吨位')
  // Written as a negated comparison so that a missing date is refused too: comparing `undefined`
  // gives false.
  if (!(bbReportDate >= dayText())) return no('不能发布今日之前的报备吨位')
  // Digits with at most five decimals: '12.34567' and '12.' pass, while '-1', '.5' and '12.345678'
  // fail. A missing field is tested as the text 'undefined' and fails as well.
  if (!stems.every(stem => /^\d+\.?\d{0,5}$/.test(fields[`bb${stem}`]))) return no('吨位格式不正确')
  const tonnes = Object.fromEntries(stems.map(stem => [stem, Number(fields[`bb${stem}`])])) as unknown as Tonnes
  const reported = reportedOn(world, bbReportId, bbReportDate)
  // A release may be lowered, but not below what is already reported. With 50 released and 30
  // reported, 30 is accepted and 29 refused.
  if (stems.some(stem => tonnes[stem] < reported[stem])) return no('发布吨位不能小于已报吨位')
  release(world, bbReportId, bbReportDate, tonnes, bbReportStatus)
  return ok()
}

function dayOrderRow(order: Order) {
  // An order without entries has no supplier names to join, so its row shows the manager's name
  // instead.
  const { QcWeight, FqcWeight1, FqcWeight } = tonnesOf(order)
  return {
    bbId: order.head.bbId,
    recordName: order.entries.map(entry => entry.supplierName).join('、') || `一单一议(${order.head.bbManagerName})`,
    qcWeight: QcWeight,
    fqcWeight1: FqcWeight1,
    fqcWeight: FqcWeight,
  }
}

const dayOrders: Handler = ({ fields: { reportId, reportDate } }, world) => {
  const orders = ordersOfDay(world, reportId, reportDate)
  // Refused only if the day has neither orders nor a release. A released day without orders
  // answers with an empty list and the tonnes left.
  if (!orders.length && !releaseOf(world, reportId, reportDate)) return no('当日未发布报备吨位')
  return ok({ ...prefixed('sy', leftOn(world, reportId, reportDate)), orderList: orders.map(dayOrderRow).reverse() })
}

const publishPrices: Handler = ({ fields: { userId, updateInfo } }, world) => {
  // The ids of the prices this employee may change; each row sent must name one of them.
  const own = pricesOf(world, factoryOf(world, userId) ?? '').map(price => price.gpId)
  const rows = listField<{ gp_id: string; gp_price: string }>(updateInfo)
  // Both checks go through all rows before the first price is published, so one bad row refuses
  // the whole list and none is published halfway.
  if (!rows?.length || !rows.every(row => isPositive(row.gp_price))) return no('价格信息不正确')
  if (!rows.every(row => own.includes(String(row.gp_id)))) return no('无权发布该工厂的价格')
  for (const row of rows) publishPrice(world, String(row.gp_id), Number(row.gp_price))
  return ok()
}

/**
 * Serves both the search for managers and the check in `openOrder`. A missing name becomes '', so
 * the search can call `includes` on it.
 */
const managersOf = ({ users }: World) =>
  [...users.values()]
    .filter(({ role }) => role === 'YWJL')
    .map(({ record }) => ({ user_id: record.userId, user_true_name: record.userContactName ?? '' }))

const purchasers = [
  { userTrueName: '何晓峰', vlmUserId: '880001' },
  { userTrueName: '罗敏', vlmUserId: '880002' },
  // Has no account in this app yet.
  { userTrueName: '郑海', vlmUserId: '' },
]

const openOrder: Handler = ({ fields }, world) => {
  // The order arrives as a single object, while `listField` reads lists, so brackets are put
  // around it and the first element is taken. If nothing can be read, `order` is undefined and is
  // refused below.
  const [order] = listField<Record<string, string>>(`[${fields.order}]`) ?? []
  const prices = listField<{ bbgType: string; bbgPrice: string }>(fields.list)
  if (!order || !prices?.every(price => isFigure(Number(price.bbgPrice)))) return no('报备信息不完整')
  const platform = platformOf(world, order.bbReportId)
  // Same ownership rule as in `saveRelease`: the platform must belong to the employee's own
  // factory.
  if (!platform || platform.factoryId !== factoryOf(world, fields.userId)) return no('无权在该平台报备')
  // Looked up among the users by id, so the name filed with the order comes from the manager's
  // record and not from the call.
  const manager = managersOf(world).find(({ user_id }) => user_id === order.bbManagerId)
  if (!manager) return no('业务经理不存在')
  if (!isPositive(order.expectBbWeight)) return no('预计到货吨位不正确')
  // Filed under the manager, in whose list it waits to be filled.
  const head = {
    bbType: '1',
    bbReportId: platform.id,
    bbFactoryId: platform.factoryId,
    bbRecordId: '',
    bbApplyId: manager.user_id,
    bbApplyPlatform: 'YWJL',
    bbRecordPlatform: 'SCZX',
    bbApplyName: manager.user_true_name,
    bbManagerId: manager.user_id,
    bbManagerName: manager.user_true_name,
    expectBbWeight: order.expectBbWeight,
  }
  // These prices go with this one order; they do not pass through `publishPrice`, so the factory's
  // published prices stay as they are.
  const ownPrices = prices.map(price => ({ gpRuleName: price.bbgType ?? '', gpPrice: Number(price.bbgPrice) }))
  addOrder(world, head, [], ownPrices)
  return ok()
}

const link = (text: string, page: string) => ({ text, as: 'factory', page: `/recycle/pages/ReportOrder/${page}` })
const employee = `userId=${people.factory}`
const factory = `factoryId=${companies.plant}`

export default {
  title: '废铅报备',
  after: ['reports/records'],
  endpoints: {
    'battery reportOrderService/queryReportWeightListByReportId': recentDays,
    'battery reportOrderService/saveReportWeight': saveRelease,
    'battery reportOrderService/queryReportOrderListByReportId': dayOrders,
    'battery BaseRecordInfoService/updateRecordPriceStatus': publishPrices,
    'battery reportOrderService/getBaseRecordPrice': ({ fields }, world) => ok(pricesInForce(world, fields.factoryId)),
    'battery reportOrderService/getYwjlListWeb': ({ fields }, world) =>
      ok(managersOf(world).filter(manager => manager.user_true_name.includes(fields.user_true_name ?? ''))),
    'battery baseWeb/queryUserList': ({ fields }) =>
      ok(purchasers.filter(purchaser => purchaser.userTrueName.includes(fields.userTrueName ?? ''))),
    'battery reportOrderService/submitReportOrderSampleWeb': openOrder,
  },
  // A function, because some links need ids and rows from the releases the world holds at that
  // moment.
  links(world) {
    const sampleDay = (daysAgo: number) => {
      const day = releaseOf(world, platforms.main, dayText(daysAgo))
      return day && releaseRow(world, day)
    }
    // Today's and yesterday's releases. Either may be missing, in which case its `brwId` in the
    // link is empty.
    const [today, earlier] = [sampleDay(0), sampleDay(1)]
    // As the hub leaves them.
    const applyList = world.reports.platforms
      .filter(({ factoryId }) => factoryId === companies.plant)
      .map(platform => platformRow(world, platform, dayText()))
    // For pages that expect the data the hub hands over: the plant's platforms with today's
    // figures, and whatever `more` adds.
    const fromHub = (text: string, page: string, more = {}) => ({
      ...link(text, page),
      handOver: { applyList, ...more },
    })
    // Shared by both task links. Yesterday's adds the release's `brwId` and hands its row over as
    // `DetailList`.
    const task = `TaskDetail?reportId=${platforms.main}&${factory}`
    return [
      fromHub('每日任务', `DetailList?${employee}`),
      link('发布报备吨位', `ReportRelease?${employee}&type=fabu&current=1&brwId=`),
      fromHub('修改今日吨位', `ReportRelease?${employee}&type=xiugai&current=0&brwId=${today?.brwId ?? ''}`),
      link('任务详情（今日）', task),
      fromHub('任务详情（昨日）', `${task}&brwId=${earlier?.brwId ?? ''}`, { DetailList: earlier }),
      fromHub('报备明细', `ReportDetail?userType=HSGC-YG&${factory}&current=0`),
      link('报备明细（未发布吨位）', `ReportDetail?userType=HSGC-YG&${factory}&current=1`),
      link('电池价格发布', `publishPrice?${factory}`),
      fromHub('新增一单一议', `addReportOrderYDYY?${factory}`),
    ]
  },
} satisfies Area
