import type { Change } from '@/common/records/action'
import { patient, requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { readMaster } from '@/common/trade/masterRecord'
import type { ListPage } from '@/common/records/pagedList'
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
    record: {
      name: `lock of ${userId}`,
      async read() {
        const user_status = (await readMaster(userId))?.userStatus
        return user_status == null ? undefined : { isActive: isActive({ user_status }) }
      },
      shown: { isActive: wasActive },
      isDone: (now: { isActive: boolean }) => now.isActive !== wasActive,
    },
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
  async function find(reviewStatus: 1 | 3, userKey: string) {
    const { rows } = await readStatusRequests(reviewStatus, userKey, 1, 9999)
    return rows.find(row => sameCode(row.id, id))
  }
  return {
    record: {
      name: `status request ${id}`,
      async read() {
        // Among all: one that the search does not find by its name would seem to be gone.
        const waits = Boolean(await find(1, ''))
        return { waits, refusedFor: waits ? undefined : (await find(3, user_record_name))?.review_note }
      },
      shown: { waits: true },
      // One that is gone was approved or taken back: nothing tells which.
      isDone: (now: { refusedFor?: string }) => type === 3 && now.refusedFor === reviewNote,
    },
    maybeDone: '网络异常，申请可能已处理，请刷新列表查看',
    send: async () =>
      requests.recycling('appUserService/updateUserData', { type, id, ywjlId: neededUserId(), reviewNote }, patient),
  }
}
