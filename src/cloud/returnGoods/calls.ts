import type { Change } from '@/common/records/action'
import { batchRecord } from '@/common/records/batchRecord'
import { callOrderServer, type OrderServerCall } from '@/common/requests/backend'
import { rowsOf } from '@/common/requests/reply'
import { neededAccount, ownAccount } from '@/cloud/wallet/dealer'
import type { MonthQuestion } from './monthRows'
import { noteId, type ReturnNote, type ReturnSettlementRow } from './records'

const callOrders = <Data = unknown>(optCode: string, fields: OrderServerCall) =>
  callOrderServer<Data>('order.base.service', optCode, { dealerId: ownAccount().d_id, ...fields })

/** All rows that a dealer has in a month. Without an account there are none, and nothing is asked. */
export async function readMonth<Row>(optCode: string, month: string, fields: OrderServerCall) {
  return ownAccount().d_id ? rowsOf(await callOrders<Row[]>(optCode, { addTime: month, ...fields })) : []
}

export const readSettlements = ({ month, status, search }: MonthQuestion) =>
  readMonth<ReturnSettlementRow>('queryXCXTradeOrderHhd', month, { status, tradeOrderNo: search })

export const readNotes = ({ month, status, search }: MonthQuestion) =>
  readMonth<ReturnNote>('queryXCXTradeOrderHhdPSD', month, { status, searchKey: search })

/** The goods of these notes have been given back. */
export const confirmReturn = (month: string, ids: string[]): Change => ({
  record: batchRecord({
    members: ids,
    nameOf: id => `return note ${id}`,
    async read() {
      const returned = (await readNotes({ month, status: '3', search: '' })).map(noteId)
      return id => returned.includes(id)
    },
    shown: () => false,
    isDone: isReturned => isReturned,
  }),
  send: () => callOrders('xcxAffirmHh', { ...neededAccount(), dIds: ids.join(','), addTime: month }),
})
