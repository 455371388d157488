import type { Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { isOneOf } from '@/common/values/codes'
import { signatureRecord, type Agreement } from '@/common/trade/agreement'
import { readMaster } from '@/common/trade/masterRecord'
import { sessionUser, neededUserId } from '@/common/session/current'

/** How far the user's yearly agreement is: -1 not signed yet, 0 under review, 2 refused by it. */
export async function readYearlyAgreement(): Promise<Agreement | undefined> {
  const state = String((await readMaster(sessionUser()?.userId))?.isSign ?? '')
  return state ? { state, isDue: isOneOf(state, -1, 2) } : undefined
}

/** @param isDue whether the user has seen that it waits for a signature */
export const signYearlyAgreement = (licenceName: string, area: string, isDue: boolean): Change => ({
  record: signatureRecord({
    name: `agreement of ${sessionUser()?.userId}`,
    entered: { licenceName, area },
    isDue,
    read: readYearlyAgreement,
  }),
  send: () =>
    requests.recycling('appUserService/saveSgin', {
      user_id: neededUserId(),
      area_id: 0,
      area_name: area,
      record_name: licenceName,
      audit_status: 0,
    }),
})
