import { globalData } from '@/app/globalData'
import { accountsOf, cloudAccount } from '@/common/session/current'
import type { QordaAccount } from '@/common/session/records'

/** The dealer's own account, also while an employee works for it; the active one where there is no other. */
export const ownAccount = (): Partial<QordaAccount> =>
  accountsOf(globalData.loginUserSysPlatform).qorda || cloudAccount()
