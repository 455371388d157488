import { changedRecord } from '@/common/records/recordChange'
import { settings } from '@/app/settings'
import type { Change } from '@/common/records/action'
import { requests, type Fields } from '@/common/requests/backend'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { exact } from '@/common/values/numbers'
import { actingUserId } from '@/common/session/roles'
import { ownUserId } from '@/common/session/recyclingAccount'
import type {
  TransferGoodsLine,
  TransferGoodsTypeCount,
  TransferOrderRecord,
  TransferOrderRow,
  TransferSettlementLine,
} from './records'
import { isTransferIn, transferStatus, type TransferState } from './states'

/** One operation on transfer orders. */
export const callTransfers = <Data = unknown>(operation: string, fields: Fields) =>
  requests.recycling<Data>(`orderAppService/${operation}`, fields)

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
  `${settings.recycleBase}qCodeServlet?codeType=goodsQrCode&codeContent=hs_transferOrder_${encodeURIComponent(toId)}`

/** Who is at work, in the fields of a change: an employee, or the user itself. */
export const ownActorId = () => actingUserId() || ownUserId()

type TransferOrderAction = 'void' | 'start' | 'finish'

/** The state in which each action is offered, and those that an order reaches only by way of it. */
const moves: Record<TransferOrderAction, { type: string; from: TransferState; reached: TransferState[] }> = {
  void: { type: '1', from: 'toStore', reached: ['void'] },
  start: { type: '2', from: 'toShip', reached: ['inTransit', 'toStore', 'done'] },
  finish: { type: '3', from: 'inTransit', reached: ['toStore', 'done'] },
}

type Progress = Pick<TransferOrderRecord, 'toStatsu' | 'toTotalActualWeight' | 'toTotalActualPrice'>

/** What a change of an order looks at. */
const progressOf = (toId: string, from: TransferState) => ({
  name: `transfer ${toId}`,
  async read(): Promise<Progress | undefined> {
    const order = await readTransfer(toId)
    if (!order) return undefined
    const { toStatsu, toTotalActualWeight, toTotalActualPrice } = order
    return { toStatsu, toTotalActualWeight, toTotalActualPrice }
  },
  shown: { toStatsu: transferStatus[from] },
})

export function moveTransfer(toId: string, action: TransferOrderAction): Change {
  const { type, from, reached } = moves[action]
  return {
    record: changedRecord({
      ...progressOf(toId, from),
      entered: 'nothing',
      isDone: now => isTransferIn(now, ...reached),
    }),
    send: () => callTransfers('updateOrderStatus', { toId, type, operationId: ownActorId() }),
  }
}

/** What the factory has typed: tonnes and yuan. */
export interface StorageFigures {
  toTotalCarWeight: string
  toTotalActualWeight: string
  toTotalActualPrice: string
}

/**
 * Stores and settles an order.
 *
 * @param goodsIds the scanned batteries; without them the whole order is stored
 */
export function storeTransfer(toId: string, figures: StorageFigures, goodsIds?: string[]): Change {
  const { toTotalActualWeight, toTotalActualPrice } = figures
  const goods = goodsIds ? { type: '2', goodsArray: goodsIds.join(',') } : { type: '1' }
  return {
    record: changedRecord({
      ...progressOf(toId, 'toStore'),
      entered: { ...figures, ...goods },
      // A colleague may have settled it with other figures.
      isDone: now =>
        isTransferIn(now, 'done') &&
        exact(now.toTotalActualWeight).eq(exact(toTotalActualWeight)) &&
        exact(now.toTotalActualPrice).eq(exact(toTotalActualPrice)),
    }),
    send: () => callTransfers('affirmTransferOrder', { toId, ...figures, ...goods }),
  }
}
