import type { Change } from '@/common/records/action'
import { addedRow } from '@/common/records/addedRow'
import { changedRecord, digest } from '@/common/records/recordChange'
import { wholeList } from '@/common/records/wholeList'
import { patient, requests, type Fields } from '@/common/requests/backend'
import { quietly } from '@/common/requests/quietly'
import { isOneOf, sameCode } from '@/common/values/codes'
import { dataOf, pageOf, rowsOf } from '@/common/requests/reply'
import { neededUserId, sessionUser, updateLoginReply } from '@/common/session/current'
import { entriesOf } from '../forms/entries'
import {
  holds,
  isState,
  type Generation,
  type ProgrammeShopFields,
  type AuditLogEntry,
  type ProgrammeShop,
} from './records'
import { stageOf } from './states'

const endpoints = {
  1: {
    root: '/sfa/pages/youdian/yd',
    list: 'ydUserService/queryYdList',
    log: 'ydUserService/queryYdUserLog',
    save: 'ydUserService/save',
    audit: 'ydUserService/auditUser',
  },
  2: {
    root: '/partner/pages/youdian/yd',
    list: 'ydSecAppController/getList',
    log: 'ydSecAppController/getYdSecLogs',
    save: 'ydSecAppController/save',
    audit: 'ydSecAppController/audit',
  },
} as const

/** The folder of a generation's pages. */
export const rootOf = (generation: Generation) => endpoints[generation].root

export const isManager = () => sessionUser()?.userType === 'YWJL'

/** Whose records are asked for: a provider's or a manager's own. Others ask without a name. */
function whoseShops(): Fields {
  const { userId, userType } = sessionUser() ?? {}
  return userType === 'FWS' ? { userId } : userType === 'YWJL' ? { ywjlId: userId } : {}
}

interface ProgrammeShopQuestion {
  keyInfo?: string
  ydType?: string
  ydjz?: string
  ydStatus?: string | number
}

export const readProgrammeShops = async (
  generation: Generation,
  question: ProgrammeShopQuestion,
  page: number,
  limit: number,
) =>
  pageOf(
    await requests.recycling<ProgrammeShop[]>(
      endpoints[generation].list,
      { page, limit, ...question, ...whoseShops() },
      patient,
    ),
  )

/** Nothing where the backend knows no such record. */
export const readProgrammeShop = async (generation: Generation, id: string | number) =>
  rowsOf(await requests.recycling<ProgrammeShop[]>(endpoints[generation].list, { id, ...whoseShops() }, patient)).at(0)

/** The records that name the user's own account as their shop. */
const readOwnProgrammeShops = async () =>
  rowsOf(await requests.recycling<ProgrammeShop[]>(endpoints[2].list, { ydVlmUserId: sessionUser()?.userId }, patient))

/** The one that waits for the shop's word, or else the first one. */
export async function readOwnProgrammeShop(waiting: 12 | 16) {
  const rows = await readOwnProgrammeShops()
  return rows.find(row => sameCode(row.yd_status, waiting)) ?? rows.at(0)
}

export const readLog = async (generation: Generation, id: string | number) =>
  rowsOf(
    await requests.recycling<AuditLogEntry[]>(
      endpoints[generation].log,
      generation === 1 ? { id } : { ydSecId: id },
      patient,
    ),
  )

/** The state of a record, and a digest of what the forms show of it: any correction changes that. */
const versionOf = (record: ProgrammeShop) => ({ yd_status: record.yd_status, content: digest(entriesOf(record)) })

/** A submission has arrived when the record has left the state that it had before. */
const hasArrived = (row: ProgrammeShop, fields: ProgrammeShopFields, before?: ProgrammeShop['yd_status']) =>
  holds(row, fields) && (sameCode(fields.ydStatus, 1) || !isOneOf(row.yd_status, 1, before ?? 1))

const send = (generation: Generation, fields: ProgrammeShopFields) =>
  requests.recycling(endpoints[generation].save, { ydAddUserId: neededUserId(), ...fields }, patient)

/** Files a new shop, as a draft or submitted. */
export const fileProgrammeShop = (generation: Generation, fields: ProgrammeShopFields): Change => ({
  record: addedRow({
    name: `new youdian ${generation}`,
    listedOn: `${rootOf(generation)}/yd-list`,
    // A draft that has arrived is not submitted yet.
    entered: fields,
    readRows: () => wholeList((page, limit) => readProgrammeShops(generation, {}, page, limit)),
    idOf: row => row.id,
    isThisOne: row => hasArrived(row, fields),
  }),
  send: () => send(generation, fields),
  maybeDone: '网络异常，请先在优店列表中查看是否已保存',
})

/**
 * Saves or submits a stored record.
 *
 * @param fieldsOver lays what was entered over the record as it stands by then
 */
export function saveProgrammeShop(
  generation: Generation,
  shown: ProgrammeShop,
  fieldsOver: (record: ProgrammeShop) => ProgrammeShopFields,
): Change {
  const { id, yd_status } = shown
  let record = shown
  return {
    record: changedRecord({
      name: `youdian ${generation} ${id}`,
      entered: 'nothing',
      async read() {
        const found = await readProgrammeShop(generation, id)
        return found && versionOf((record = found))
      },
      shown: { yd_status },
      isDone: () => hasArrived(record, fieldsOver(record), yd_status),
    }),
    send: () => send(generation, fieldsOver(record)),
  }
}

interface Decision {
  /** The state that the record is to take. */
  ydStatus: number
  passes: boolean
  remark: string
  /** The shop's own account decides: it is named by another field. */
  byShop?: boolean
}

/** A decision on a record as it was shown: on what has been corrected since nobody has decided. */
export function auditProgrammeShop(generation: Generation, shown: ProgrammeShop, decision: Decision): Change {
  const { id } = shown
  const { ydStatus, passes, remark, byShop } = decision
  return {
    record: changedRecord({
      name: `youdian ${generation} ${id}`,
      entered: { ydStatus, remark },
      async read() {
        const found = byShop
          ? (await readOwnProgrammeShops()).find(row => sameCode(row.id, id))
          : await readProgrammeShop(generation, id)
        return found && versionOf(found)
      },
      shown: versionOf(shown),
      // Others may have decided since.
      isDone: now => (passes ? stageOf(now.yd_status) > stageOf(shown.yd_status) : isState(now, ydStatus)),
    }),
    send: () =>
      requests.recycling(
        endpoints[generation].audit,
        {
          id,
          remark,
          ydStatus,
          [byShop ? 'operationUserId' : 'userId']: neededUserId(),
        },
        patient,
      ),
  }
}

const showNotice = (ydSecStatus: number) => updateLoginReply(reply => ({ ...reply, ydSecStatus }))

/**
 * Ends the notice on the shop's home, also as a reload finds it, unless another record waits for the shop's word.
 *
 * @param state of the record that the notice was about
 */
export async function endNotice(state: number) {
  showNotice(state)
  const waiting = (await quietly(readOwnProgrammeShops()))?.find(row => isState(row, 12, 16))
  if (waiting) showNotice(Number(waiting.yd_status))
}

/** The brands of competitors that a filing can name. */
export async function readBrands() {
  const rows = rowsOf(
    await requests.recycling<{ brandName?: string }[]>('ydSecAppController/getYdSecFriendBusinessBrands', {}, patient),
  )
  return [...new Set(rows.flatMap(({ brandName }) => brandName || []))]
}

/** The account behind a shop's code, with the place and the photos that a filing takes over. */
interface ShopAccount {
  user_type?: string
  yd_area_name?: string
  yd_area_id?: string | number
  yd_address?: string
  yd_mt_img?: string | number
  yd_yyzz_img?: string | number
}
export const readAccount = async (userRecordNo: string) =>
  dataOf(await requests.recycling<ShopAccount>('ydSecAppController/getInfoByUserRecordNo', { userRecordNo }, patient))
