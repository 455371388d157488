import { globalData } from '@/app/globalData'
import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { isOneOf } from '@/common/values/codes'
import { readMaster } from '@/common/trade/masterRecord'
import { sessionUser, neededUserId } from '@/common/session/current'

/**
 * Signs the yearly agreement. The master record tells only how far it is, not with which entries it was signed: -1 not
 * yet, 0 under review, 2 refused by it.
 */
export function signYearlyAgreement(licenceName: string, area: string): Change {
  const userId = sessionUser()?.userId
  return {
    record: changedRecord({
      name: `agreement of ${userId}`,
      entered: { licenceName, area },
      async read() {
        const isSign = String((await readMaster(userId))?.isSign ?? '')
        return isSign ? { isSign } : undefined
      },
      // The home asks for one until it has heard of the last; if it has, another is really wanted.
      shown: { isSign: globalData.masterRecord?.isSign },
      isDone: now => !isOneOf(now.isSign, -1, 2),
    }),
    send: () =>
      requests.recycling('appUserService/saveSgin', {
        user_id: neededUserId(),
        area_id: 0,
        area_name: area,
        record_name: licenceName,
        audit_status: 0,
      }),
  }
}
