import type { Change } from '@/common/records/action'
import { addresses, requests, type Fields } from '@/common/requests/backend'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { actingUserId } from '@/common/session/roles'
import { ownUserId } from '../account'
import type {
  TransferGoodsLine,
  TransferGoodsTypeCount,
  TransferOrderRecord,
  TransferOrderRow,
  TransferSettlementLine,
} from './records'
import { isTransferIn, type TransferState } from './states'

/** One operation on transfer orders. */
export const callTransfers = <Data = unknown>(operation: string, fields: Fields) =>
  requests.doPostRecycle<Data>(`orderAppService/${operation}`, fields)

/** The account's orders in one state, or with an empty `toStatsu` in any. */
export const readTransfers = async (toStatsu: string) =>
  rowsOf(
    await callTransfers<TransferOrderRow[]>('getOrderList', { page: 1, limit: 999, ...(toStatsu && { toStatsu }) }),
  )

export const readTransfer = async (toId: string) =>
  dataOf(await callTransfers<TransferOrderRecord>('getOrderInfo', { toId }))

const firstPage = (limit?: number) => limit && { page: 1, limit }

export const readTransferLines = async (toId: string, limit?: number) =>
  rowsOf(await callTransfers<TransferGoodsLine[]>('getOrderInfoGoods', { toId, ...firstPage(limit) }))

export const readTypeCounts = async (toId: string, limit?: number) =>
  rowsOf(await callTransfers<TransferGoodsTypeCount[]>('getOrderInfoGoodsType', { toId, ...firstPage(limit) }))

export const readSettlement = async (toId: string) =>
  rowsOf(await callTransfers<TransferSettlementLine[]>('getOrderGoodsInfo2', { toId, type: '1' }))

/** The picture of the code by which the factory finds an order. */
export const transferCodeAddress = (toId: string) =>
  `${addresses.recycleServerUrl}qCodeServlet?codeType=goodsQrCode&codeContent=hs_transferOrder_${encodeURIComponent(toId)}`

/** Who is at work, in the fields of a change: an employee, or the user itself. */
export const ownActorId = () => actingUserId() || ownUserId()

export type TransferOrderAction = 'void' | 'start' | 'finish'

/** The states that an order reaches only by way of each action. */
const moves: Record<TransferOrderAction, { type: string; after: TransferState[] }> = {
  void: { type: '1', after: ['void'] },
  start: { type: '2', after: ['inTransit', 'toStore', 'done'] },
  finish: { type: '3', after: ['toStore', 'done'] },
}

export const moveTransfer = (toId: string, action: TransferOrderAction): Change => ({
  key: ['transfer', toId, action],
  send: () => callTransfers('updateOrderStatus', { toId, type: moves[action].type, operationId: ownActorId() }),
  isDone: async () => isTransferIn((await readTransfer(toId)) ?? {}, ...moves[action].after),
})

/** What the factory has typed: tonnes and yuan. */
export interface StorageFigures {
  toTotalCarWeight: string
  toTotalActualWeight: string
  toTotalActualPrice: string
}

/**
 * Stores and settles an order. `found` gives the order as it was read after a lost answer.
 *
 * @param goodsIds the scanned batteries; without them the whole order is stored
 */
export function storeTransfer(toId: string, figures: StorageFigures, goodsIds?: string[]) {
  const fields = { toId, ...figures, ...(goodsIds ? { type: '2', goodsArray: goodsIds.join(',') } : { type: '1' }) }
  let found: TransferOrderRecord | undefined
  const change = {
    // An order is settled once: a try with corrected figures is a repeat too.
    key: ['transfer storage', toId],
    send: () => callTransfers('affirmTransferOrder', fields),
    async isDone() {
      const order = await readTransfer(toId)
      found = order && isTransferIn(order, 'done') ? order : undefined
      return Boolean(found)
    },
  } satisfies Change
  return { change, found: () => found }
}
