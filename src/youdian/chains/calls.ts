import type { Change } from '@/common/records/action'
import { patient, requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { pageOf, rowsOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'

type Code = string | number

export interface ChainTerminal {
  user_id: Code
  user_record_name?: string
  user_contact_name?: string
  user_contact_phone?: string
  user_address?: string
}

/** The user's approved terminals that are no chain store yet. */
export const readTerminals = async () =>
  rowsOf(
    await requests.recycling<ChainTerminal[]>(
      'appUserService/queryZdsListByApp',
      {
        operationUserId: sessionUser()?.userId,
        auditStatusList: 2,
        // The backend's own spelling.
        saleTyleList: 'LS,PF',
        userType: 'ZDS',
        userLabel: 'B',
        page: 1,
        limit: 999,
      },
      patient,
    ),
  )

/** Only the manager can see what was applied for. */
export const applyForChain = (userId: Code): Change => ({
  send: () => requests.recycling('ydUserService/saveLsZds', { userId }, patient),
  maybeDone: '网络异常，申请可能已提交，请先向业务经理确认',
})

/** Waits for the manager, refused, passed. */
export type ChainStoreStatus = 1 | -1 | 2

export interface ChainStoreApplication extends Omit<ChainTerminal, 'user_id'> {
  id: Code
  status_note?: string
  /** Why it was refused. */
  remark?: string | null
}

export const readApplications = async (status: ChainStoreStatus, page: number, limit: number) =>
  pageOf(
    await requests.recycling<ChainStoreApplication[]>(
      'ydUserService/queryLsZdsList',
      {
        page,
        limit,
        ywjlId: sessionUser()?.userId,
        status,
      },
      patient,
    ),
  )

/** @param remark why it is refused */
export function auditLsZds(id: Code, status: 2 | -1, remark?: string): Change {
  const decision = { id, status, ...(remark !== undefined && { remark }) }
  return {
    key: ['chain store', decision],
    send: () => requests.recycling('ydUserService/auditLsZds', decision, patient),
    isDone: async () =>
      (await readApplications(status, 1, 999)).rows.some(
        row => sameCode(row.id, id) && (status === 2 || row.remark === remark),
      ),
  }
}
