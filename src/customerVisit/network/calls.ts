import type { Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { readMaster } from '@/common/trade/masterRecord'
import type { ListPage } from '@/common/records/pagedList'
import { pageOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import type { ShopListRow } from '@/home/shops/records'
import { askNetwork } from '../lists/calls'
import type { Decision, ProviderRow } from './records'

const ownId = () => sessionUser()?.userId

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
  readNetwork<ShopListRow>('ZDS', keyName, page, limit)

export const readProviders = (keyName: string, page: number, limit: number) =>
  readNetwork<ProviderRow>('FWS', keyName, page, limit)

export const readStatusRequests = async (reviewStatus: 1 | 3, userKey: string, page: number, limit: number) =>
  pageOf(
    await requests.doPostRecycle<ProviderRow[]>('appUserService/queryUpdateUser', {
      ywjlId: ownId(),
      userKey,
      reviewStatus,
      page,
      limit,
    }),
  )

export const isActive = ({ user_status }: ProviderRow) => sameCode(user_status, 1)

/** Locks an active provider, unlocks any other. */
export function switchLock(provider: ProviderRow): Change {
  const userId = String(provider.user_id)
  const locks = isActive(provider)
  return {
    key: ['switchLock', userId, locks],
    send: () => requests.doPost3('appUserService/review', { type: locks ? 3 : 4, userId, operationUserId: ownId() }),
    isDone: async () => sameCode((await readMaster(userId))?.userStatus, locks ? -1 : 1),
  }
}

export function decide({ id, user_record_name = '' }: ProviderRow, type: Decision, reviewNote = ''): Change {
  const send = () => requests.doPost3('appUserService/updateUserData', { type, id, ywjlId: ownId(), reviewNote })
  // That a request no longer waits does not tell whether it was approved or taken back.
  if (type !== 3) return { send, maybeDone: '网络异常，申请可能已处理，请刷新列表查看' }
  return {
    key: ['refuse', id, reviewNote],
    send,
    async isDone() {
      const { rows } = await readStatusRequests(3, user_record_name, 1, 9999)
      return rows.some(row => sameCode(row.id, id) && row.review_note === reviewNote)
    },
  }
}
