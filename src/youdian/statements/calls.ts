import { withQuery } from '@/app/registry'
import type { Change } from '@/common/records/action'
import { addedRow } from '@/common/records/addedRow'
import { changedRecord } from '@/common/records/recordChange'
import { patient, requests } from '@/common/requests/backend'
import { fileIds, sameCode } from '@/common/values/codes'
import { dataOf, pageOf } from '@/common/requests/reply'
import { neededUserId, sameSession, sessionUser, updateLoginReply } from '@/common/session/current'
import {
  formOf,
  isAnswered,
  isConfirmed,
  isSubmitted,
  stateOf,
  states,
  type EntryForm,
  type EntryState,
  type ProgrammeStatement,
  type StatementEntry,
} from './records'

type Id = string | number
const service = 'ydSecBillsAppController'

export const readStatements = async (page: number, limit: number) =>
  pageOf(
    await requests.recycling<ProgrammeStatement[]>(
      `${service}/getList`,
      { page, limit, userId: sessionUser()?.userId },
      patient,
    ),
  )

export async function readStatement(ydSecId: Id): Promise<ProgrammeStatement | undefined> {
  const statement = dataOf(await requests.recycling<ProgrammeStatement>(`${service}/getOne`, { ydSecId }, patient))
  return statement && { ...statement, id: ydSecId }
}

/** For the shop itself: once it has answered everything, the notice on its home ends, also as a reload finds it. */
export async function readOwnStatement(ydSecId: Id) {
  const isSameSession = sameSession()
  const statement = await readStatement(ydSecId)
  if (statement && isAnswered(statement) && isSameSession())
    updateLoginReply(reply => ({ ...reply, ydSecBillsConfirm: '' }))
  return statement
}

export async function readEntry(id: Id): Promise<StatementEntry | undefined> {
  const entry = dataOf(await requests.recycling<StatementEntry>(`${service}/getDetail`, { id }, patient))
  return entry && { ...entry, id }
}

const entryRecord = (id: Id) => ({
  name: `statement entry ${id}`,
  async read() {
    const entry = await readEntry(id)
    return entry && stateOf(entry)
  },
})

function submit({ id: ydSecId, ydVlmUserNo, ydVlmUserId }: ProgrammeStatement, rows: EntryForm, id?: Id) {
  const { year, month, amount, photos, video } = rows
  const [paymentImg1 = '', paymentImg2 = '', paymentImg3 = ''] = fileIds(photos)
  return requests.recycling(
    `${service}/submit`,
    {
      ydSecId,
      ydAddUserId: neededUserId(),
      ydVlmUserNo,
      ydVlmUserId,
      year,
      month,
      billPaymentedAmount: amount,
      paymentImg1,
      paymentImg2,
      paymentImg3,
      paymentVideo: video,
      operationUserId: neededUserId(),
      ...(id !== undefined && { id }),
    },
    patient,
  )
}

/** All entries of a statement; nothing where the reply doesn't tell. */
async function readEntries(ydSecId: Id) {
  const list = (await readStatement(ydSecId))?.list
  return Array.isArray(list) ? list : undefined
}

/** Submits a month that a shop's statement doesn't have yet. */
export const addEntry = (statement: ProgrammeStatement, rows: EntryForm): Change => ({
  record: addedRow({
    name: `new entry in statement ${statement.id}`,
    listedOn: withQuery('/partner/pages/youdian/yd/billingDetails', { id: statement.id }),
    entered: rows,
    readRows: () => readEntries(statement.id),
    idOf: entry => entry.id,
    // Photos and film come with the single entry alone.
    isThisOne: entry => isSubmitted(stateOf(entry), { month: rows.month, amount: rows.amount }),
  }),
  send: () => submit(statement, rows),
})

/** Submits an entry that waits for the shop or came back, with what was changed of it. */
export function changeEntry(statement: ProgrammeStatement, entry: StatementEntry, edits: Partial<EntryForm>): Change {
  const { id, status, unpassReason } = entry
  return {
    record: changedRecord({
      ...entryRecord(id),
      entered: 'nothing',
      // Whoever corrects an entry that came back has read why.
      shown: { status, unpassReason },
      isDone: now => isSubmitted(now, edits),
    }),
    send: (now?: Partial<EntryState>) => submit(statement, { ...formOf(entry), ...now, ...edits }, id),
  }
}

/** What somebody decides on. The year is left out: a statement and its single entry need not both tell it. */
function seenIn(entry: StatementEntry) {
  const { status, month, amount } = stateOf(entry)
  return { status, month, amount }
}

export const deleteEntry = (ydSecId: Id, entry: StatementEntry): Change => ({
  record: changedRecord({
    name: `place of entry ${entry.id} in its statement`,
    entered: 'nothing',
    async read() {
      const entries = await readEntries(ydSecId)
      const found = entries?.find(({ id }) => sameCode(id, entry.id))
      return entries && { isListed: Boolean(found), ...(found && seenIn(found)) }
    },
    shown: { isListed: true, ...seenIn(entry) },
    isDone: now => !now.isListed,
  }),
  send: () => requests.recycling(`${service}/deleteDetail`, { id: entry.id }, patient),
})

/** The shop's own word on an entry as it has seen it; with a reason it goes back to the provider. */
export function answerEntry(entry: StatementEntry, unpassReason?: string): Change {
  const { id } = entry
  const returns = unpassReason !== undefined
  return {
    record: changedRecord({
      ...entryRecord(id),
      entered: 'nothing',
      shown: seenIn(entry),
      isDone: now =>
        returns ? sameCode(now.status, states.returned) && now.unpassReason === unpassReason : isConfirmed(now),
    }),
    send: () =>
      requests.recycling(
        `${service}/${returns ? 'back' : 'confirm'}`,
        {
          id,
          operationUserId: neededUserId(),
          ...(returns && { unpassReason }),
        },
        patient,
      ),
  }
}
