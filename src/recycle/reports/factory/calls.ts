import type { Change } from '@/common/records/action'
import { orderIn } from '@/common/records/lostOrder'
import { changedRecord } from '@/common/records/recordChange'
import { patient, requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { daysAgo } from '@/common/values/dates'
import { exact } from '@/common/values/numbers'
import { needed } from '@/common/requests/failure'
import { anyDataOf, codeOf, listIn, messageOf, rowsOf, type Maybe } from '@/common/requests/reply'
import type { DayOrderRow, FactoryPriceRow, Figure, Id, ReportWeight } from '../records'

/** The recent days of a platform with their tonnes. */
export const readDays = async (reportId?: Id) =>
  rowsOf(
    await requests.recycling<ReportWeight[]>(
      '/reportOrderService/queryReportWeightListByReportId',
      { reportId },
      patient,
    ),
  )

const missing = '没有工厂账号'

interface Figures {
  bbQcWeight?: Figure
  bbFqcWeight1?: Figure
  bbFqcWeight?: Figure
  /** "1" suppliers may report, "2" they may not. */
  bbReportStatus?: string
}

/** The tonnes of one day, with those figures that the user has set: the others go out as they stand. */
export interface Release extends Figures {
  userId: Id
  bbFactoryId?: Id
  bbReportId?: Id
  bbReportName?: string
  bbReportDate: string
}

export const allowedFlag = (day: ReportWeight) => (sameCode(day.brwReportStatus, 1) ? '1' : '2')

/** A day as a release has left it; one that isn't released has no id. */
const releasedOf = (day?: ReportWeight): Figures & { brwId: Id } => ({
  brwId: day?.brwId ?? '',
  bbQcWeight: day?.fbQcWeight,
  bbFqcWeight1: day?.fbFqcWeight1,
  bbFqcWeight: day?.fbFqcWeight,
  bbReportStatus: day && allowedFlag(day),
})

/** @param shown the day as the user knows it; none when it isn't released yet */
export function releaseTonnes(release: Release, shown?: ReportWeight): Change {
  const { userId, bbFactoryId, bbReportId, bbReportName, bbReportDate, ...set } = release
  const names = Object.keys(set) as (keyof Figures)[]
  const known = releasedOf(shown)
  return {
    record: changedRecord({
      name: `tonnes of report platform ${bbReportId} on ${bbReportDate}`,
      entered: set,
      async read() {
        // A day can be listed before it is released: without an id.
        const day = (await readDays(bbReportId)).find(each =>
          known.brwId ? sameCode(each.brwId, known.brwId) : each.reportDate === bbReportDate,
        )
        // A list of recent days need not have a later one.
        return day || bbReportDate <= daysAgo(0) ? releasedOf(day) : undefined
      },
      shown: Object.fromEntries((['brwId', ...names] as const).map(name => [name, known[name]])),
      isDone: now => names.every(name => exact(now[name]).eq(exact(set[name]))),
    }),
    send: (now?: Figures) =>
      requests.recycling(
        '/reportOrderService/saveReportWeight',
        {
          ...known,
          ...now,
          ...set,
          userId: needed(userId, missing),
          bbFactoryId,
          bbReportId,
          bbReportName,
          bbReportDate,
        },
        patient,
      ),
  }
}

type TonnesLeft = Pick<ReportWeight, 'syQcWeight' | 'syFqcWeight1' | 'syFqcWeight'>

const askDayOrders = (reportId: Id | undefined, reportDate: string | undefined) =>
  requests.recycling<TonnesLeft & { orderList?: Maybe<DayOrderRow[]> }>(
    '/reportOrderService/queryReportOrderListByReportId',
    { reportId, reportDate },
    patient,
  )

/** Status 500 stands for a day without data; data counts under any other. */
const dayIn = (reply: Awaited<ReturnType<typeof askDayOrders>>) =>
  sameCode(codeOf(reply), 500) ? undefined : anyDataOf(reply)

/** Nothing for a day without orders. */
export async function readDayOrders(reportId?: Id, reportDate?: string) {
  const orders = listIn(dayIn(await askDayOrders(reportId, reportDate))?.orderList)
  return orders.length ? orders : undefined
}

/** Today's orders and what is left, or a `note` that tells why there is nothing. */
export async function readTodaySummary(reportId?: Id) {
  const day = daysAgo(0)
  const reply = await askDayOrders(reportId, day)
  const data = dayIn(reply)
  const left: TonnesLeft | undefined = data
  return { day, left, orders: listIn(data?.orderList), note: sameCode(codeOf(reply), 500) ? messageOf(reply) : '' }
}

/** The factory's categories with the prices in force; 0 for one whose price is not, so that it goes out with none. */
export async function readPricesToPublish(recordId: Id) {
  const today = daysAgo(0)
  const rows = rowsOf(
    await requests.recycling<FactoryPriceRow[]>(
      '/BaseRecordInfoService/queryRecordPriceList',
      {
        page: 1,
        limit: 30,
        sysPlatform: 'HSGC',
        isShow: 1,
        gpEffectiveStatus: 0,
        recordEnterpriseProperties: '自营单位',
        recordId,
        addTimeStart: `${today} 00:00:00`,
        endTimeStart: `${today} 23:59:50`,
      },
      { verb: 'POST' },
    ),
  )
  return rows.map(row => (sameCode(row.gpEffectiveStatus, 2) ? { ...row, gpPrice: '0' } : row))
}

interface NewPrice {
  row: FactoryPriceRow
  price: Figure
}

/**
 * Publishes all prices above 0: the new ones, and the others as they stand.
 *
 * @param shown the price list in which the new ones were typed
 */
export function publishPrices(
  { factoryId, userId }: Record<'factoryId' | 'userId', Id>,
  shown: FactoryPriceRow[],
  changed: NewPrice[],
): Change {
  let latest = shown
  const pricesOf = (rows: FactoryPriceRow[]) =>
    Object.fromEntries(rows.map(({ gpId, gpPrice }) => [String(gpId), gpPrice]))
  const entered = Object.fromEntries(changed.map(({ row, price }) => [String(row.gpId), price]))
  return {
    record: changedRecord({
      name: `prices of factory ${factoryId}`,
      entered,
      read: async () => pricesOf((latest = await readPricesToPublish(factoryId))),
      shown: pricesOf(changed.map(({ row }) => row)),
      isDone: now => Object.keys(entered).every(id => exact(now[id]).eq(exact(entered[id]))),
    }),
    send() {
      const updateInfo = latest
        .map(({ gpId, gpPrice }) => ({ gp_id: gpId, gp_price: String(entered[String(gpId)] ?? gpPrice) }))
        .filter(({ gp_price }) => exact(gp_price).gt(0))
      return requests.recycling(
        '/BaseRecordInfoService/updateRecordPriceStatus',
        {
          userId: needed(userId, missing),
          updateInfo: JSON.stringify(updateInfo),
        },
        patient,
      )
    },
  }
}

/** The prices from which a "一单一议" order starts. */
export const readBasePrices = async (factoryId: Id) =>
  rowsOf(
    await requests.recycling<FactoryPriceRow[]>('reportOrderService/getBaseRecordPrice', {
      page: 1,
      limit: 9999,
      factoryId,
    }),
  )

export interface Person {
  id: Id
  name: string
}

// Both searches give all their rows at once.
const unpaged = { page: '', pageSize: '' }

export async function findManagers(user_true_name: string): Promise<Person[]> {
  const reply = await requests.recycling<{ user_id?: Id; user_true_name?: string }[]>(
    'reportOrderService/getYwjlListWeb',
    { user_true_name, ...unpaged },
  )
  return rowsOf(reply).map(row => ({ id: row.user_id ?? '', name: row.user_true_name ?? '' }))
}

export async function findPurchasers(userTrueName: string): Promise<Person[]> {
  const reply = await requests.recycling<{ vlmUserId?: Id; userTrueName?: string }[]>('baseWeb/queryUserList', {
    userTrueName,
    userRoleStr: '采购员',
    ...unpaged,
  })
  return rowsOf(reply).map(row => ({ id: row.vlmUserId ?? '', name: row.userTrueName ?? '' }))
}

export interface NegotiatedOrder {
  bbFactoryId: Id
  bbReportId: Id
  bbExpectDate: string
  bbType: 1
  bbManagerId: Id
  bbManagerName: string
  buyerVlmUserId: Id
  buyerUserName: string
  expectBbWeight: string
  bbAttachmentImgId: string
  remark: string
  userId: Id
}

/** @param prices read when the order goes out: their list may still be on its way at the tap */
export const openNegotiatedOrder = (
  order: NegotiatedOrder,
  prices: () => { bbgType?: string; bbgPrice?: Figure }[],
): Change => ({
  ...orderIn('factoryReports'),
  send() {
    const [userId, bbFactoryId] = [order.userId, order.bbFactoryId].map(id => needed(id, missing))
    return requests.recycling(
      'reportOrderService/submitReportOrderSampleWeb',
      {
        order: JSON.stringify(order),
        list: JSON.stringify(prices().map(({ bbgType, bbgPrice }) => ({ bbgType, bbgPrice, bbFactoryId }))),
        userId,
      },
      patient,
    )
  },
  maybeDone: '网络异常，报备单可能已提交，请先到报备明细查看',
})
