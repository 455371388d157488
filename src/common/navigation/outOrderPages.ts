import type { PagePath } from '@/app/registry'
import type { QueryValues } from '@/app/stack'
import { sameCode } from '../values/codes'

// Where an old-battery order opens, for lists, links and messages alike. What a centre has sold to a transfer point has
// pages of its own.

/** What a list's row and a link both know of an order. */
interface OutOrderAddress {
  outId?: string
  outNo?: string
  outStatus?: number | string | null
  /** The seller and its platform. */
  outRecycleId?: string
  sysPlatform?: string
  /** The buyer and its platform. */
  outRecycleNetworkId?: string
  outRecycleNetworkType?: string
}

type Target = [page: PagePath, query: QueryValues]

const saleDetail = '/recycle/pages/batterySale/saleOrderDetail'
const transferPointDetail = '/recycle/pages/JZZYDSale/orderDet'

const isFromCentre = (order: OutOrderAddress) => order.sysPlatform === 'SCZX'

const partiesOf = (order: OutOrderAddress) => ({
  outId: order.outId,
  creditUserId: order.outRecycleId,
  recycleFactoryId: order.outRecycleNetworkId,
})

/** @param JZZYD the buyer is a transfer point */
export const buyerPage = (order: OutOrderAddress, JZZYD: boolean): Target =>
  JZZYD && isFromCentre(order)
    ? [transferPointDetail, partiesOf(order)]
    : [saleDetail, { orderType: 'rk', scan: 1, ...partiesOf(order) }]

/** Where the buyer enters what it has received. */
export function receiptPage(order: OutOrderAddress, JZZYD: boolean): Target {
  if (!JZZYD || !isFromCentre(order)) return buyerPage(order, JZZYD)
  const { outNo, outStatus } = order
  return ['/recycle/pages/batterRecycle/queryOutOrderGoods', { ...partiesOf(order), outNo, outStatus }]
}

export function sellerPage(order: OutOrderAddress): Target {
  const { outId } = order
  if (isFromCentre(order) && order.outRecycleNetworkType === 'JZZYD') return [transferPointDetail, { outId }]
  // What the buyer has weighed is not the seller's to change.
  return [saleDetail, sameCode(order.outStatus, 15) ? { outId, nochange: 1 } : { outId }]
}
