import type { Change } from '@/common/records/action'
import { addresses, requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { readMaster } from '@/common/trade/masterRecord'
import { dataOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import type { BaseUserRecord } from '@/common/session/records'
import { neededUserId } from '@/common/session/current'

/** The campaign's own pictures lie on the recycling backend. */
export const campaignPicture = (name: 'huodong' | 'anniu') => `${addresses.recycleServerUrl}view/images/${name}.png`

/** The campaign's period, in words. */
export const getActivityTime = async () =>
  dataOf(await requests.doPostRecycle<string>('/appUserService/queryWarrantyActivityTime'))

export const getActivityInfo = () => readMaster(sessionUser()?.userId)

export const hasTakenPart = (shop: BaseUserRecord | undefined) => sameCode(shop?.isAttendActivity, 1)

/** @param shop the own record before; without it, finding that the shop has taken part proves nothing */
export function enterCampaign(batteryImgId: string, carImgId: string, shop: BaseUserRecord | undefined): Change {
  const heldBefore = !shop || hasTakenPart(shop)
  return {
    key: ['saveVlmUserWarrantyActivity', batteryImgId, carImgId],
    send: () =>
      requests.doPostRecycle('/appUserService/saveVlmUserWarrantyActivity', {
        userId: neededUserId(),
        batteryImgId,
        carImgId,
      }),
    isDone: async () => hasTakenPart(await getActivityInfo()),
    heldBefore,
    maybeDone: heldBefore ? '网络异常，可能已提交成功，请返回查看' : undefined,
  }
}
