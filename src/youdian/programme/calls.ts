import type { Change } from '@/common/records/action'
import { patient, requests, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dataOf, pageOf, Refusal, rowsOf } from '@/common/requests/reply'
import { sessionUser, updateLoginReply } from '@/common/session/current'
import { neededUserId } from '@/common/session/current'
import { creationOf } from '../creation'
import {
  holds,
  isState,
  type Generation,
  type YoudianFields,
  type YoudianLogEntry,
  type YoudianRecord,
} from './records'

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
export function asking(): Fields {
  const { userId, userType } = sessionUser() ?? {}
  return userType === 'FWS' ? { userId } : userType === 'YWJL' ? { ywjlId: userId } : {}
}

export interface YoudianQuestion {
  keyInfo?: string
  ydType?: string
  ydjz?: string
  ydStatus?: string | number
}

export const readYoudians = async (generation: Generation, question: YoudianQuestion, page: number, limit: number) =>
  pageOf(
    await requests.recycling<YoudianRecord[]>(
      endpoints[generation].list,
      { page, limit, ...question, ...asking() },
      patient,
    ),
  )

/** Nothing where the backend knows no such record. */
export const readYoudian = async (generation: Generation, id: string | number) =>
  rowsOf(await requests.recycling<YoudianRecord[]>(endpoints[generation].list, { id, ...asking() }, patient)).at(0)

/** The records that name the user's own account as their shop. */
const readOwnYoudians = async () =>
  rowsOf(await requests.recycling<YoudianRecord[]>(endpoints[2].list, { ydVlmUserId: sessionUser()?.userId }, patient))

/** The one that waits for the shop's word, or else the first one. */
export async function readOwnYoudian(waiting: 12 | 16) {
  const rows = await readOwnYoudians()
  return rows.find(row => sameCode(row.yd_status, waiting)) ?? rows.at(0)
}

export const readLog = async (generation: Generation, id: string | number) =>
  rowsOf(
    await requests.recycling<YoudianLogEntry[]>(
      endpoints[generation].log,
      generation === 1 ? { id } : { ydSecId: id },
      patient,
    ),
  )

/** A saved or submitted form. Without an `id` it becomes a new record. */
export function saveYoudian(generation: Generation, fields: YoudianFields): Change {
  const { save } = endpoints[generation]
  const { id, ydName, ydVlmUserNo = '' } = fields
  if (id)
    return {
      key: ['youdian', generation, fields],
      send: () => requests.recycling(save, { ydAddUserId: neededUserId(), ...fields }, patient),
      async isDone() {
        const found = await readYoudian(generation, id)
        return Boolean(found && holds(found, fields))
      },
    }

  return creationOf<YoudianRecord>({
    key: ['new youdian', generation, ydName, ydVlmUserNo],
    readThere: async () =>
      (await readYoudians(generation, { keyInfo: String(ydName) }, 1, 999)).rows.filter(row =>
        holds(row, { ydName, ydVlmUserNo }),
      ),
    holds: row => holds(row, fields),
    send(left) {
      if (left && !isState(left, 1)) throw new Refusal({ status: '' }, '该优店已提交，请在优店列表中查看')
      return requests.recycling(save, { ydAddUserId: neededUserId(), ...fields, ...(left && { id: left.id }) }, patient)
    },
    maybeDone: '网络异常，请先在优店列表中查看是否已保存',
  })
}

/** A decision on a record: the state that it is to take. The shop's own account is named by another field. */
export function auditYoudian(
  generation: Generation,
  { id, ydStatus, remark, byShop = false }: { id: string | number; ydStatus: number; remark: string; byShop?: boolean },
): Change {
  return {
    key: ['youdian audit', generation, id, ydStatus, remark],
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
    async isDone() {
      const found = byShop
        ? (await readOwnYoudians()).find(row => sameCode(row.id, id))
        : await readYoudian(generation, id)
      return sameCode(found?.yd_status, ydStatus)
    },
  }
}

/** Ends the notice on the shop's home, also as a reload finds it. */
export const endNotice = (ydSecStatus: number) => updateLoginReply(reply => ({ ...reply, ydSecStatus }))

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
