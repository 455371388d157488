import { settings } from '@/app/settings'
import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { readMaster } from '@/common/trade/masterRecord'
import { dataOf } from '@/common/requests/reply'
import { neededUserId } from '@/common/session/current'
import type { BaseUserRecord } from '@/common/session/records'

/** The campaign's own pictures lie on the recycling backend. */
export const campaignPicture = (name: 'huodong' | 'anniu') => `${settings.recycleBase}view/images/${name}.png`

/** The campaign's period, in words. */
export const readPeriod = async () =>
  dataOf(await requests.recycling<string>('/appUserService/queryWarrantyActivityTime'))

export const readOwnShop = () => readMaster(neededUserId())

export const hasTakenPart = (shop: BaseUserRecord | undefined) => sameCode(shop?.isAttendActivity, 1)

export const enterCampaign = (batteryImgId: string, carImgId: string): Change => ({
  record: changedRecord({
    name: 'photo campaign',
    entered: { batteryImgId, carImgId },
    async read() {
      const shop = await readOwnShop()
      return shop && { hasTakenPart: hasTakenPart(shop) }
    },
    shown: { hasTakenPart: false },
    isDone: now => now.hasTakenPart,
  }),
  send: () =>
    requests.recycling('/appUserService/saveVlmUserWarrantyActivity', {
      userId: neededUserId(),
      batteryImgId,
      carImgId,
    }),
})
