import { requests, type OrderServerCall } from '@/common/backend'
import { sameCode } from '@/common/codes'
import { jobCaller } from '@/cloud/jobs/caller'
import { callJobs, done, listIn, surely } from '@/cloud/jobs/calls'
import type { DistributeOrder, JobHolder, JobReceiver, OrderInfo } from '@/cloud/jobs/records'

/** Goods that a car owner sends back, in full. */
export interface DistributeRefundDetail {
  orderRefundInfo?: {
    orderPlatform?: string
    refundNo?: string
    refundReasonInfo?: string
    refundRemark?: string
    addTime?: string
    refundAmount?: string | number
  }
  orderRefundGoodsList?: {
    goodsMainImage?: string
    goodsName?: string
    gsSkuInfo?: string
    needReturnCount?: string | number
  }[]
  orderRefundDeliveryInfo?: JobReceiver
  orderInfo?: OrderInfo
  tradeDistributeInfo?: JobHolder & { dId?: string }
  /** What the buyer wrote. */
  orderRefundMsg?: unknown
}

/** Calls about returns name the operation behind its fields. */
const callReturns = <Data>(optCode: string, fields: OrderServerCall) =>
  requests.doPost<Data>('control/BusinessServlet', { ...fields, optCode, sid: 'distribute.frame.service' })

/** Which return jobs a list shows. */
export const returnTypes = { waiting: 1, returned: 2, all: 4 }

/** One page of return jobs. The provider asks for them, whoever is logged in. */
export async function listReturns(type: number, keyWords: string, pageNo: number, pageSize: number) {
  const { userId, dealerId, dealerStatus } = jobCaller()
  const optCode = 'queryTradeDistributeListByKeyWordsForNewVersion'
  const { biz } = await callReturns<{ dataKey?: DistributeOrder[] } | null>(optCode, {
    pageNo,
    pageSize,
    userId,
    dealerId,
    keyWords,
    userType: 1,
    type,
    dlTopDealerStatus: dealerStatus,
    distributeType: 3,
  })
  return { rows: listIn(biz?.data?.dataKey) }
}

export function readReturn(dId: string) {
  const { dealerId, userId } = jobCaller()
  return callJobs<DistributeRefundDetail | null>('queryDistributeRefundOrderDetail', { dId, dealerId, userId })
}

/** The return can be confirmed by whoever holds the job: a person, or the provider it was handed to. */
export const canFinish = ({ dStatus, dTransferStatus, dSubDealerId }: JobHolder, dealerId: string) =>
  sameCode(dStatus, 50) &&
  (sameCode(dTransferStatus, 2) || (sameCode(dTransferStatus, 1) && sameCode(dSubDealerId, dealerId)))

/** Whoever collected the money gives it back; otherwise the settlement keeps it. */
export const finishQuestion = ({ payType, refundAmount }: Pick<DistributeOrder, 'payType' | 'refundAmount'>) =>
  sameCode(payType, 1)
    ? `确定退货成功？该订单的费用是由您直接收取，也将由您直接退款给车主，建议退款金额：￥${refundAmount ?? ''}`
    : '确定退货成功？请注意订单结算时会扣除这笔订单费用。'

/** Tells the server that the goods came back. */
export const finishReturn = (dId: string) =>
  surely(
    callReturns('deliverFinishDistributeRefundOrder', { dIds: dId, userId: jobCaller().userId, userType: 1 }),
    async () => sameCode((await readReturn(dId)).biz?.data?.tradeDistributeInfo?.dStatus, 80) && done,
  )
