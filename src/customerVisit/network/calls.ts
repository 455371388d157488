import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { patient, requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { readMaster } from '@/common/trade/masterRecord'
import type { ListPage } from '@/common/records/pagedList'
import { wholeList } from '@/common/records/wholeList'
import { pageOf } from '@/common/requests/reply'
import { neededUserId, sessionUser } from '@/common/session/current'
import type { OwnShopRow } from '@/home/shops/records'
import { askNetwork } from '../lists/calls'
import type { Decision, ProviderRow } from './records'

/** Only these look after providers and shops. */
const roles = ['YWJL', 'BFYWY', 'BFYWY-JY', 'BFYWY-DQJL']

async function readNetwork<Row>(
  userType: string,
  keyName: string,
  page: number,
  limit: number,
): Promise<ListPage<Row>> {
  const role = sessionUser()?.userType ?? ''
  return roles.includes(role) ? askNetwork<Row>(role, { keyName, userType, page, limit }) : { rows: [] }
}

export const readShops = (keyName: string, page: number, limit: number) =>
  readNetwork<OwnShopRow>('ZDS', keyName, page, limit)

export const readProviders = (keyName: string, page: number, limit: number) =>
  readNetwork<ProviderRow>('FWS', keyName, page, limit)

export const readStatusRequests = async (reviewStatus: 1 | 3, userKey: string, page: number, limit: number) =>
  pageOf(
    await requests.recycling<ProviderRow[]>('appUserService/queryUpdateUser', {
      ywjlId: neededUserId(),
      userKey,
      reviewStatus,
      page,
      limit,
    }),
  )

export const isActive = ({ user_status }: Pick<ProviderRow, 'user_status'>) => sameCode(user_status, 1)

/** Locks an active provider, unlocks any other. */
export function switchLock(provider: ProviderRow): Change {
  const userId = String(provider.user_id)
  const wasActive = isActive(provider)
  return {
    record: changedRecord({
      name: `lock of ${userId}`,
      entered: 'nothing',
      async read() {
        const user_status = (await readMaster(userId))?.userStatus
        return user_status == null ? undefined : { isActive: isActive({ user_status }) }
      },
      shown: { isActive: wasActive },
      isDone: now => now.isActive !== wasActive,
    }),
    send: async () =>
      requests.recycling(
        'appUserService/review',
        {
          type: wasActive ? 3 : 4,
          userId,
          operationUserId: neededUserId(),
        },
        patient,
      ),
  }
}

export function decide({ id, user_record_name = '' }: ProviderRow, type: Decision, reviewNote = ''): Change {
  const isThisOne = (row: ProviderRow) => sameCode(row.id, id)
  const readAll = (reviewStatus: 1 | 3, userKey: string) =>
    wholeList((page, limit) => readStatusRequests(reviewStatus, userKey, page, limit))
  return {
    record: changedRecord({
      name: `status request ${id}`,
      entered: { type, reviewNote },
      async read() {
        // Among all: one that the search does not find by its name would seem to be gone.
        const waiting = await readAll(1, '')
        if (!waiting) return undefined
        const waits = waiting.some(isThisOne)
        const refused = waits ? [] : await readAll(3, user_record_name)
        return { waits, refusedFor: refused?.find(isThisOne)?.review_note }
      },
      shown: { waits: true },
      // One that is gone was approved or taken back: nothing tells which.
      isDone: now => type === 3 && now.refusedFor === reviewNote,
    }),
    maybeDone: '网络异常，申请可能已处理，请刷新列表查看',
    send: async () =>
      requests.recycling('appUserService/updateUserData', { type, id, ywjlId: neededUserId(), reviewNote }, patient),
  }
}
