import type { Change } from '@/common/records/action'
import { orderIn } from '@/common/records/lostOrder'
import { needed } from '@/common/requests/failure'
import { rowsOf } from '@/common/requests/reply'
import { callOrders } from '../orders/calls'
import type { CampaignWarrantyCard, CreatedOrder } from '../orders/records'
import type { BatchOrderRecord, CollectionOrderRecord } from './handOvers'

/** The seller, and the buyer where that is its provider. */
export type CardHolder = { recordId: string; pRecordId?: string }

export const readCampaignCards = async (holder: CardHolder) =>
  rowsOf(await callOrders<CampaignWarrantyCard[]>('queryActWarrantyList', holder))

export type SaleOrderRecord = BatchOrderRecord & { buyRecordType: '1' | '2'; buyRecordId: string }

/** The seller enters the order. */
export const addSaleOrder = (order: SaleOrderRecord): Change<CreatedOrder> => ({
  ...orderIn('sold'),
  send: () => callOrders('addOutOrderBatch', { ...order, userId: needed(order.userId) }),
})

/** The buyer enters the order. */
export const addCollectionOrder = (order: CollectionOrderRecord): Change<CreatedOrder> => ({
  ...orderIn('bought'),
  send: () => callOrders('recycleAddOutOrderBatch', order),
})

/** What the result page is opened with. */
export const resultQuery = ({ orderId, orderNo, addTime }: CreatedOrder = {}) => ({ orderId, orderNo, addTime })
