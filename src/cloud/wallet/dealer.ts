import { globalData } from '@/app/globalData'
import { needed } from '@/common/requests/failure'
import { accountsOf, cloudAccount } from '@/common/session/current'
import type { CloudAccount } from '@/common/session/records'

/** The dealer's own account, also while an employee works for it; the active one where there is no other. */
export const ownAccount = (): Partial<CloudAccount> => accountsOf(globalData.loginReply).qorda || cloudAccount()

/** Its ids in the fields of a change, which does not go out without them. */
export function neededAccount() {
  const { d_id, user_id } = ownAccount()
  const missing = '没有服务商账号'
  return { dealerId: needed(d_id, missing), userId: needed(user_id, missing) }
}
