import type { Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { daysAgo } from '@/common/values/dates'
import { exact } from '@/common/values/numbers'
import { needed } from '@/common/requests/failure'
import { codeOf, dataOf, listIn, messageOf, rowsOf, type Maybe } from '@/common/requests/reply'
import type { DayOrderRow, FactoryPriceRow, Figure, Id, ReportWeight } from '../records'
import { tonneField, tonneKinds } from '../tonnes'

/** The recent days of a platform with their tonnes. */
export const readDays = async (reportId?: Id) =>
  rowsOf(await requests.doPostFQ<ReportWeight[]>('/reportOrderService/queryReportWeightListByReportId', { reportId }))

const missing = '没有工厂账号'

export interface Release {
  /** Empty for a new day. */
  brwId: Id
  userId: Id
  bbFactoryId?: Id
  bbReportId?: Id
  bbReportName?: string
  bbReportDate: string
  bbQcWeight: string
  bbFqcWeight: string
  bbFqcWeight1: string
  /** "1" suppliers may report, "2" they may not. */
  bbReportStatus: string
}

export const allowedFlag = (day: ReportWeight) => (sameCode(day.brwReportStatus, 1) ? '1' : '2')

const holds = (day: ReportWeight, release: Release) =>
  day.reportDate === release.bbReportDate &&
  allowedFlag(day) === release.bbReportStatus &&
  tonneKinds.every(kind => exact(day[tonneField('fb', kind)]).eq(exact(release[tonneField('bb', kind)])))

/** @param former the day as it stood before, when it is changed */
export const releaseTonnes = (release: Release, former?: ReportWeight): Change => ({
  key: ['saveReportWeight', release],
  send: () =>
    requests.doPostFQ('/reportOrderService/saveReportWeight', { ...release, userId: needed(release.userId, missing) }),
  isDone: async () => (await readDays(release.bbReportId)).some(day => holds(day, release)),
  heldBefore: former && holds(former, release),
})

type TonnesLeft = Pick<ReportWeight, 'syQcWeight' | 'syFqcWeight1' | 'syFqcWeight'>

const askDayOrders = (reportId: Id | undefined, reportDate: string | undefined) =>
  requests.doPostFQ<TonnesLeft & { orderList?: Maybe<DayOrderRow[]> }>(
    '/reportOrderService/queryReportOrderListByReportId',
    { reportId, reportDate },
  )

/** Nothing for a day without orders. */
export async function readDayOrders(reportId?: Id, reportDate?: string) {
  const orders = listIn(dataOf(await askDayOrders(reportId, reportDate))?.orderList)
  return orders.length ? orders : undefined
}

/** Today's orders and what is left. Status 500 stands for a day without data; its `note` tells why. */
export async function readTodaySummary(reportId?: Id) {
  const day = daysAgo(0)
  const reply = await askDayOrders(reportId, day)
  const data = dataOf(reply, 500)
  const left: TonnesLeft | undefined = data
  return { day, left, orders: listIn(data?.orderList), note: sameCode(codeOf(reply), 500) ? messageOf(reply) : '' }
}

/** The factory's categories, also those whose price is not in force. */
export async function readPricesToPublish(recordId: Id) {
  const today = daysAgo(0)
  return rowsOf(
    await requests.doGiftRequest<FactoryPriceRow[]>(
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
      'post',
    ),
  )
}

/** It sets prices by their ids, so a repeat does no harm. */
export const publishPrices = (userId: Id, prices: { gp_id?: Id; gp_price: string }[]): Change => ({
  send: () =>
    requests.doPostFQ('/BaseRecordInfoService/updateRecordPriceStatus', {
      userId: needed(userId, missing),
      updateInfo: JSON.stringify(prices),
    }),
  maybeDone: '网络异常，价格可能尚未发布，请再次提交',
})

/** The prices from which a "一单一议" order starts. */
export const readBasePrices = async (factoryId: Id) =>
  rowsOf(
    await requests.doGiftRequest<FactoryPriceRow[]>('reportOrderService/getBaseRecordPrice', {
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
  const reply = await requests.doGiftRequest<{ user_id?: Id; user_true_name?: string }[]>(
    'reportOrderService/getYwjlListWeb',
    { user_true_name, ...unpaged },
  )
  return rowsOf(reply).map(row => ({ id: row.user_id ?? '', name: row.user_true_name ?? '' }))
}

export async function findPurchasers(userTrueName: string): Promise<Person[]> {
  const reply = await requests.doGiftRequest<{ vlmUserId?: Id; userTrueName?: string }[]>('baseWeb/queryUserList', {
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
  send() {
    const [userId, bbFactoryId] = [order.userId, order.bbFactoryId].map(id => needed(id, missing))
    return requests.doPostFQ('reportOrderService/submitReportOrderSampleWeb', {
      order: JSON.stringify(order),
      list: JSON.stringify(prices().map(({ bbgType, bbgPrice }) => ({ bbgType, bbgPrice, bbFactoryId }))),
      userId,
    })
  },
  maybeDone: '网络异常，报备单可能已提交，请先到报备明细查看',
})
