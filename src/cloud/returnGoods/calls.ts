import type { Change } from '@/common/records/action'
import { callOrderServer, type OrderServerCall } from '@/common/requests/backend'
import { rowsOf } from '@/common/requests/reply'
import { neededAccount, ownAccount } from '@/cloud/wallet/dealer'
import type { MonthQuestion } from './monthRows'
import { noteId, type ReturnDeliveryRow, type ReturnSettlementRow } from './records'

const callOrders = <Data = unknown>(optCode: string, fields: OrderServerCall) =>
  callOrderServer<Data>('order.base.service', optCode, { dealerId: ownAccount().d_id, ...fields })

/** All rows that a dealer has in a month. Without an account there are none, and nothing is asked. */
export async function readMonth<Row>(optCode: string, addTime: string, fields: OrderServerCall) {
  return ownAccount().d_id ? rowsOf(await callOrders<Row[]>(optCode, { addTime, ...fields })) : []
}

export const readSettlements = ({ month, status, search }: MonthQuestion) =>
  readMonth<ReturnSettlementRow>('queryXCXTradeOrderHhd', month, { status, tradeOrderNo: search })

export const readNotes = ({ month, status, search }: MonthQuestion) =>
  readMonth<ReturnDeliveryRow>('queryXCXTradeOrderHhdPSD', month, { status, searchKey: search })

/** The goods of these notes have been given back. */
export function confirmReturn(month: string, ids: string[]): Change {
  const nameOf = (id: string) => `return note ${id}`
  const statesOf = (isReturned: (id: string) => boolean) =>
    Object.fromEntries(ids.map(id => [nameOf(id), isReturned(id)]))
  return {
    record: {
      name: ids.map(nameOf),
      async read() {
        const returned = (await readNotes({ month, status: '3', search: '' })).map(noteId)
        return statesOf(id => returned.includes(id))
      },
      shown: statesOf(() => false),
      isDone: (now: Record<string, boolean>) => Object.values(now).every(Boolean),
    },
    send: () => callOrders('xcxAffirmHh', { ...neededAccount(), dIds: ids.join(','), addTime: month }),
  }
}
