import { globalData } from '@/app/globalData'
import type { Change } from '@/common/records/action'
import { Changed } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { isOneOf, sameCode } from '@/common/values/codes'
import { readMaster } from '@/common/trade/masterRecord'
import { sessionUser, neededUserId } from '@/common/session/current'

interface Agreement {
  /** -1 not signed yet, 0 under review, 2 refused by it. */
  isSign: string
}

/** Signs the yearly agreement. The master record tells only how far it is, not with which entries it was signed. */
export function signYearlyAgreement(licenceName: string, area: string): Change {
  const userId = sessionUser()?.userId
  return {
    record: {
      name: `agreement of ${userId}`,
      async read() {
        const isSign = String((await readMaster(userId))?.isSign ?? '')
        return isSign ? { isSign } : undefined
      },
      isDone: (now: Agreement) => !isOneOf(now.isSign, -1, 2),
    },
    // The home asks for one until it has heard of the last; if it has, another is really wanted.
    async before(now?: Partial<Agreement>) {
      if (sameCode(now?.isSign, 0) && isOneOf(globalData.masterRecord?.isSign, -1, 2)) throw new Changed()
    },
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
