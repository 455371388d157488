import type { Change } from '@/common/records/action'
import { patient, requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dataOf, pageOf, Refusal } from '@/common/requests/reply'
import { sessionUser, updateLoginReply } from '@/common/session/current'
import { neededUserId } from '@/common/session/current'
import { creationOf } from '../creation'
import {
  entriesOf,
  holds,
  isAnswered,
  isOpen,
  isWaiting,
  states,
  type EntryForm,
  type ProgrammeStatement,
  type StatementEntry,
} from './records'

type Id = string | number
const at = 'ydSecBillsAppController'

export const readStatements = async (page: number, limit: number) =>
  pageOf(
    await requests.recycling<ProgrammeStatement[]>(
      `${at}/getList`,
      { page, limit, userId: sessionUser()?.userId },
      patient,
    ),
  )

export async function readStatement(ydSecId: Id): Promise<ProgrammeStatement | undefined> {
  const statement = dataOf(await requests.recycling<ProgrammeStatement>(`${at}/getOne`, { ydSecId }, patient))
  return statement && { ...statement, id: ydSecId }
}

/** For the shop itself: once it has answered everything, the notice on its home ends, also as a reload finds it. */
export async function readOwnStatement(ydSecId: Id) {
  const statement = await readStatement(ydSecId)
  if (statement && isAnswered(statement)) updateLoginReply(reply => ({ ...reply, ydSecBillsConfirm: '' }))
  return statement
}

export async function readEntry(id: Id): Promise<StatementEntry | undefined> {
  const entry = dataOf(await requests.recycling<StatementEntry>(`${at}/getDetail`, { id }, patient))
  return entry && { ...entry, id }
}

const isStored = async (id: Id, form: EntryForm) => {
  const entry = await readEntry(id)
  return Boolean(entry && isWaiting(entry) && holds(entry, form))
}

/** Submits a month of a shop's statement; with `entry` in place of that one. */
export function submitEntry(statement: ProgrammeStatement, form: EntryForm, entry?: StatementEntry): Change {
  const { id: ydSecId, ydVlmUserNo, ydVlmUserId } = statement
  const { year, month, amount, photos, video } = form
  const [paymentImg1, paymentImg2 = '', paymentImg3 = ''] = photos
  const send = (id?: Id) =>
    requests.recycling(
      `${at}/submit`,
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

  if (entry)
    return {
      key: ['statement entry', entry.id, form],
      send: () => send(entry.id),
      isDone: () => isStored(entry.id, form),
      heldBefore: isWaiting(entry) && holds(entry, form),
    }
  return creationOf<StatementEntry>({
    key: ['statement entry', ydSecId, year, month],
    readThere: async () =>
      entriesOf(await readStatement(ydSecId)).filter(row => Number(row.year) === year && Number(row.month) === month),
    holds: ({ id }) => isStored(id, form),
    send(left) {
      if (left && !isOpen(left)) throw new Refusal({ status: '' }, '该月对账单已处理，请返回查看')
      return send(left?.id)
    },
    maybeDone: '网络异常，请先返回对账单查看是否已提交',
  })
}

export const deleteEntry = (ydSecId: Id, id: Id): Change => ({
  key: ['delete statement entry', id],
  send: () => requests.recycling(`${at}/deleteDetail`, { id }, patient),
  async isDone() {
    const statement = await readStatement(ydSecId)
    return Array.isArray(statement?.list) && !statement.list.some(entry => sameCode(entry.id, id))
  },
})

/** The shop's own word on an entry; with a reason it goes back to the provider. */
export function answerEntry(id: Id, unpassReason?: string): Change {
  const returns = unpassReason !== undefined
  return {
    key: ['answer statement entry', id, unpassReason],
    send: () =>
      requests.recycling(
        `${at}/${returns ? 'back' : 'confirm'}`,
        {
          id,
          operationUserId: neededUserId(),
          ...(returns && { unpassReason }),
        },
        patient,
      ),
    async isDone() {
      const entry = await readEntry(id)
      return returns
        ? sameCode(entry?.status, states.returned) && entry?.unpassReason === unpassReason
        : sameCode(entry?.status, states.confirmed)
    },
  }
}
