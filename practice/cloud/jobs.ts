import type { FullJob, JobOrder, JobReceiver, ListedJob, OrderRescue } from '@/cloud/jobs/records'
import { isOneOf } from '@/common/values/codes'
import type { World, Call } from '../practice'

export type JobInfo = NonNullable<FullJob['tradeDistributeInfo']>

/** A job in full, as the pages read it. */
export interface JobDetail extends FullJob {
  orderInfo: JobOrder
  tradeDistributeInfo: JobInfo
  orderDeliveryInfo: JobReceiver
  orderGoodsList: (NonNullable<FullJob['orderGoodsList']>[0] & { sku: string })[]
}

/** What the customer sends back. */
export interface Refund {
  refundNo: string
  refundReasonInfo: string
  refundRemark: string
  addTime: string
  refundAmount: string
  /** What the buyer wrote to the shop. */
  message: string
}

export interface Job {
  dId: string
  kind: 'delivery' | 'rescue' | 'return'
  /** The provider that got it from the order server. */
  dealerId: string
  detail: JobDetail
  refund?: Refund
  /** Staff who gave it back. */
  refusedBy: string[]
  /** The batteries that were installed. */
  batteries?: { goodsSku: string; barCodes: string; bzDate: string }[]
}

declare module '../practice' {
  interface World {
    /** Delivery, rescue and return jobs by their id. */
    jobs: Map<string, Job>
  }
}

/** Rescues carry their own record. */
export const rescueOf = (job: Job): OrderRescue => (job.detail.orderRescue ??= {})

/** The row that a list shows of a job. */
export function jobRow({ dId, detail, refund }: Job): ListedJob {
  const { orderInfo, tradeDistributeInfo, orderDeliveryInfo, orderGoodsList, orderRescue } = detail
  const { orderId, orderNo, orderOutId, orderStartTime, ...order } = orderInfo
  return {
    ...order,
    ...orderDeliveryInfo,
    ...tradeDistributeInfo,
    dId,
    dOrderId: orderId,
    dOrderNo: orderNo,
    dOrderOutId: orderOutId,
    orderAddTime: orderStartTime,
    orderGoods: orderGoodsList.map(goods => ({
      orderGoodsName: goods.goodsName,
      orderGoodsSpec: goods.gsSkuInfo,
      sdSkuCount: goods.sdSkuCount,
      orderNeedSendSumCount: goods.orderNeedSendSumCount,
      ...(refund && { orderGoodsCount: goods.orderNeedSendSumCount, orderGoodsMainPhoto: '' }),
    })),
    ...(refund && { dOrderRefundNo: refund.refundNo, refundAmount: refund.refundAmount }),
    ...(orderRescue && {
      adapterGoodsName: orderRescue.adapterGoodsName,
      vehicleNo: orderRescue.vehicleNo,
      vin: orderRescue.vin,
      rescueName: orderRescue.rescueName,
      rescueVehicleNo: orderRescue.rescueVehicleNo,
      completeType: orderRescue.completeType,
      cancleReson: orderRescue.cancleReson?.toString(),
    }),
  }
}

export function jobDetail({ detail }: Job): FullJob {
  const { dStatus, dServiceTime } = detail.tradeDistributeInfo
  return { ...detail, orderInfo: { ...detail.orderInfo, dStatus, dServiceTime } }
}

export function returnDetail({ dId, detail, refund }: Job) {
  const { orderInfo, tradeDistributeInfo, orderDeliveryInfo, orderGoodsList } = detail
  const { message, ...info } = refund!
  return {
    orderInfo,
    tradeDistributeInfo: { ...tradeDistributeInfo, dId },
    orderRefundDeliveryInfo: orderDeliveryInfo,
    orderRefundInfo: { ...info, refundOutId: `4410${dId}52`, orderPlatform: orderInfo.orderPlatform },
    orderRefundGoodsList: orderGoodsList.map(goods => ({
      goodsMainImage: '',
      goodsName: goods.goodsName,
      gsSkuInfo: goods.gsSkuInfo,
      needReturnCount: goods.orderNeedSendSumCount,
    })),
    orderRefundMsg: message,
  }
}

/** A staff member holds what it was assigned, a provider what it got or was handed. */
export const holds = (job: Job, { userId, dealerId, userType }: Call) =>
  isOneOf(userType, 2, 3)
    ? isOneOf(job.detail.tradeDistributeInfo.dDistributeUserId, userId)
    : isOneOf(dealerId, job.dealerId, job.detail.tradeDistributeInfo.dSubDealerId ?? '')

/** The tabs of the lists by the `type` that is sent for them. */
const tabs: Record<string, (state: number) => boolean> = {
  1: state => state <= 5,
  2: state => state >= 10 && state <= 50,
  3: state => state === 80,
  4: () => true,
  5: state => state === 60 || state === 65,
}
const returnTabs: typeof tabs = { 1: state => state === 50, 2: state => state === 80, 4: () => true }

const searched = ({ detail, refund }: Job) => {
  const { orderInfo, orderDeliveryInfo, orderGoodsList, orderRescue } = detail
  return [
    orderInfo.orderNo,
    orderInfo.orderOutId,
    refund?.refundNo,
    ...orderGoodsList.flatMap(goods => [goods.goodsName, goods.gsSkuInfo]),
    ...(orderRescue
      ? [
          orderRescue.rescueName,
          orderRescue.vehicleNo,
          orderRescue.rescueVehicleNo,
          orderDeliveryInfo.receiverDistrict,
          orderDeliveryInfo.receiverAddress,
        ]
      : []),
  ].join('\n')
}

/** The jobs of a tab that the caller holds and the search finds, the newest first. */
export function listJobs({ jobs }: World, kind: Job['kind'], call: Call) {
  const fits = (kind === 'return' ? returnTabs : tabs)[call.type] ?? (() => false)
  const words = String(call.keyWords ?? '').trim()
  const added = (job: Job) => job.detail.tradeDistributeInfo.dAddTime ?? ''
  return [...jobs.values()]
    .filter(
      job =>
        job.kind === kind &&
        holds(job, call) &&
        fits(Number(job.detail.tradeDistributeInfo.dStatus)) &&
        searched(job).includes(words),
    )
    .sort((one, other) => added(other).localeCompare(added(one)))
}
