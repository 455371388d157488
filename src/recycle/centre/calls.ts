import { showRefusal, type Change } from '@/common/records/action'
import { setsOnly } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { askQuietly } from '@/common/requests/quietly'
import { pageOf, type Maybe } from '@/common/requests/reply'
import { companyId, recyclingPlatform, recyclingUserId } from '@/common/session/recyclingAccount'
import { readNearbyUnits } from '../units/units'

export async function countTerminals() {
  const path = 'couponService/queryDealerBatterySupplierList'
  const reply = await askQuietly(requests.sale<unknown[]>(path, { batteryUserId: recyclingUserId() }), showRefusal)
  return reply && (pageOf(reply).total || 0)
}

export const changePhoto = (userImgId: string | number): Change => ({
  record: setsOnly('own photo', { userImgId }),
  send: () => requests.recycling('baseWeb/updateUseruserImgId', { userImgId }),
})

export interface RecyclingMessage {
  umMessageTitle?: string
  /** Plain text, but for the line break "<br/>". */
  umMessageContent?: Maybe<string>
  /** 1 read, 2 unread. */
  umReadStatus?: number | string
  umAddTime?: string
}

export async function readMessages(page: number, limit: number) {
  const fields = { userId: recyclingUserId(), platform: recyclingPlatform(), page, limit }
  return pageOf(await requests.recycling<RecyclingMessage[]>('log/messageList', fields))
}

export const readNearby = (sysPlatformStrList: 'HSGC' | 'SCZX') =>
  readNearbyUnits({ recordId: companyId(), operationType: '1', sysPlatformStrList, nearRecordInfo: '' })
