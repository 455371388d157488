import { globalData } from '@/app/globalData'
import { accountsOf, updateLoginReply } from '@/common/session/current'
import type { QordaAccount } from '@/common/session/records'

/** The provider that signs, also while an employee works for it. */
export const signer = (): Partial<QordaAccount> => accountsOf(globalData.loginUserSysPlatform).qorda || {}

/** Writes the signature into the session, so that the provider is not asked again. */
export const rememberSignature = (signed: Pick<QordaAccount, 'd_qz_img' | 'd_hh_img'>) =>
  updateLoginReply(reply => {
    const accounts = accountsOf(reply)
    return accounts.qorda ? { ...reply, sysPlatform: { ...accounts, qorda: { ...accounts.qorda, ...signed } } } : reply
  })
