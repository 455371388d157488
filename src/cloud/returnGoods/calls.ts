import type { Change } from '@/common/records/action'
import { batchRecord } from '@/common/records/batchRecord'
import { callOrderServer, type OrderServerCall } from '@/common/requests/backend'
import { rowsOf } from '@/common/requests/reply'
import { neededAccount, ownAccount } from '@/cloud/wallet/dealer'
import type { MonthQuestion } from './monthRows'
import { noteId, piecesOf, type ReturnNote, type ReturnSettlementRow } from './records'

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

/** The codes of the notes' tabs. */
export const noteStates = { open: '12', returned: '3' }

/**
 * The goods of these notes have been given back. A note takes up further goods until then, and may be open once more
 * afterwards.
 *
 * @param question what the notes were listed for
 */
export function confirmReturn(question: MonthQuestion, notes: ReturnNote[]): Change {
  const ids = [...new Set(notes.map(noteId))]
  const openIn = (rows: ReturnNote[], id: string) => {
    const found = rows.filter(row => noteId(row) === id)
    return found.length ? `open: ${piecesOf(...found)}` : undefined
  }
  return {
    record: batchRecord({
      members: ids,
      nameOf: id => `return note ${id} of ${question.month}`,
      async read() {
        const { open, returned } = noteStates
        const [left, gone] = await Promise.all([open, returned].map(status => readNotes({ ...question, status })))
        return id => openIn(left, id) ?? (gone.some(row => noteId(row) === id) ? 'returned' : 'missing')
      },
      shown: id => openIn(notes, id)!,
      isDone: state => state === 'returned',
    }),
    send: () => callOrders('xcxAffirmHh', { ...neededAccount(), dIds: ids.join(','), addTime: question.month }),
  }
}
