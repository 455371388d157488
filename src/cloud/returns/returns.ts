import { sameCode } from '@/common/values/codes'
import { yuan } from '@/common/values/figures'
import type { ListedJob, JobHolder, JobReceiver, JobOrder } from '@/cloud/jobs/records'

/** Goods that a car owner sends back, in full. */
export interface ReturnJob {
  orderRefundInfo?: {
    orderPlatform?: string
    refundNo?: string
    /** The return's number on the selling platform. */
    refundOutId?: string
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
  orderInfo?: JobOrder
  tradeDistributeInfo?: JobHolder & { dId?: string }
  /** What the buyer wrote. */
  orderRefundMsg?: unknown
}

/** Which return jobs a list shows. */
export const returnTypes = { waiting: 1, returned: 2, all: 4 }

/** The return can be confirmed by whoever holds the job: a person, or the provider it was handed to. */
export const canFinish = ({ dStatus, dTransferStatus, dSubDealerId }: JobHolder, dealerId: string) =>
  sameCode(dStatus, 50) &&
  (sameCode(dTransferStatus, 2) || (sameCode(dTransferStatus, 1) && sameCode(dSubDealerId, dealerId)))

/** Whoever collected the money gives it back; otherwise the settlement keeps it. */
export const finishQuestion = ({ payType, refundAmount }: Pick<ListedJob, 'payType' | 'refundAmount'>) =>
  sameCode(payType, 1)
    ? `确定退货成功？该订单的费用是由您直接收取，也将由您直接退款给车主，建议退款金额：${yuan(refundAmount)}`
    : '确定退货成功？请注意订单结算时会扣除这笔订单费用。'
