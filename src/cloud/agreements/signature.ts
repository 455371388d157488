import { globalData } from '@/app/globalData'
import { accountsOf, updateLoginReply } from '@/common/session/current'
import type { CloudAccount } from '@/common/session/records'

/** The provider that signs, also while an employee works for it. */
export const signer = (): Partial<CloudAccount> => accountsOf(globalData.loginReply).qorda || {}

/** Writes the signature into the session, so that the provider is not asked again. */
export const rememberSignature = (signed: Pick<CloudAccount, 'd_qz_img' | 'd_hh_img'>) =>
  updateLoginReply(reply => {
    const accounts = accountsOf(reply)
    return accounts.qorda ? { ...reply, sysPlatform: { ...accounts, qorda: { ...accounts.qorda, ...signed } } } : reply
  })
