import type { Change } from '@/common/records/action'
import { changedRecord, unreadRecord } from '@/common/records/recordChange'
import { patient, requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { pageOf, rowsOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'

type Code = string | number

export interface ApprovedShop {
  user_id: Code
  user_record_name?: string
  user_contact_name?: string
  user_contact_phone?: string
  user_address?: string
}

/** The user's approved shops that are no chain store yet. */
export const readShops = async () =>
  rowsOf(
    await requests.recycling<ApprovedShop[]>(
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
  record: unreadRecord(`chain store of ${userId}`),
  send: () => requests.recycling('ydUserService/saveLsZds', { userId }, patient),
  maybeDone: '网络异常，申请可能已提交，请先向业务经理确认',
})

/** Waits for the manager, refused, passed. */
export type ChainStoreStatus = 1 | -1 | 2

export interface ChainStoreApplication extends Omit<ApprovedShop, 'user_id'> {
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

interface Verdict {
  status: ChainStoreStatus
  remark?: string | null
}

/** What has become of an application. Each list holds those of one status. */
async function readVerdict(id: Code): Promise<Verdict | undefined> {
  for (const status of [1, 2, -1] as const) {
    const { rows } = await readApplications(status, 1, 999)
    const found = rows.find(row => sameCode(row.id, id))
    if (found) return { status, remark: found.remark }
  }
}

/** @param remark why it is refused */
export const decideOnApplication = (id: Code, status: 2 | -1, remark?: string): Change => ({
  record: changedRecord({
    name: `chain store application ${id}`,
    entered: 'nothing',
    read: () => readVerdict(id),
    shown: { status: 1 },
    isDone: now => now.status === status && (status === 2 || now.remark === remark),
  }),
  send: () =>
    requests.recycling('ydUserService/auditLsZds', { id, status, ...(remark !== undefined && { remark }) }, patient),
})
