import { accepted } from '@/common/backend'
import { jobCaller } from '@/cloud/jobs/caller'
import { callJobs } from '@/cloud/jobs/calls'
import type { DistributeOrderDetail, JobReceiver } from '@/cloud/jobs/records'

const service = 'order.base.service'

/** An order as the order service keeps it for its distribution. */
interface DistributedOrder {
  orderdto?: { orderNo?: string }
  orderGoods?: { orderCarMatchGoodsSku?: string }[]
  tradeDistribute?: DistributeOrderDetail['tradeDistributeInfo']
  delivery?: JobReceiver & { orderDeliveryId?: string }
  settlementTemplateId?: string
}

/** Sends a whole order out again, to another shop. Without the order there is only the refusal to give back. */
export async function redistribute(orderId: string, shop: { dId: string; dShopName: string }) {
  const found = await callJobs<DistributedOrder>('queryTradeOrderByOrderIdForDistribute', { sid: service, orderId })
  const { orderdto, orderGoods = [], tradeDistribute, delivery, settlementTemplateId } = found.biz?.data ?? {}
  if (!accepted(found) || !orderdto || !delivery)
    return { biz: { returnCode: '-1', data: null, rmk: found.biz?.rmk || '没有查询到订单信息' } }
  return callJobs('doTradeDistribute', {
    sid: service,
    orderDeliveryId: delivery.orderDeliveryId,
    receiverName: delivery.receiverName,
    receiverMobile: delivery.receiverMobile,
    receiverState: delivery.receiverState,
    receiverCity: delivery.receiverCity,
    receiverDistrict: delivery.receiverDistrict,
    receiverAddress: delivery.receiverAddress,
    dealerId: shop.dId,
    orderNo: orderdto.orderNo,
    dShopName: shop.dShopName,
    userId: jobCaller().userId,
    dShipPrice: tradeDistribute?.dShipPrice,
    dShipType: tradeDistribute?.dExt1,
    dShipPriceRmk: tradeDistribute?.dExt6,
    skuPerPriceArr: orderGoods.map(({ orderCarMatchGoodsSku }) => ({ sku: orderCarMatchGoodsSku })),
    settlementTemplateId,
    orderId,
    receiverLat: delivery.receiverLat,
    receiverLng: delivery.receiverLng,
  })
}
