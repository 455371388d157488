import { globalData } from '@/app/globalData'
import { accountsOf, keepSession, keptSession } from '@/common/session/current'
import type { LoginReply, QordaAccount } from '@/common/session/records'

/** The provider that signs, also while an employee works for it. */
export const signer = (): Partial<QordaAccount> => accountsOf(globalData.loginUserSysPlatform).qorda || {}

/** Writes the signature into the session, so that the provider is not asked again; a reload keeps it. */
export function rememberSignature(signed: Pick<QordaAccount, 'd_qz_img' | 'd_hh_img'>) {
  const write = (reply: LoginReply): LoginReply => {
    const accounts = accountsOf(reply)
    return accounts.qorda ? { ...reply, sysPlatform: { ...accounts, qorda: { ...accounts.qorda, ...signed } } } : reply
  }
  const now = globalData.loginUserSysPlatform
  const kept = keptSession()
  if (kept && 'reply' in kept) keepSession(write(kept.reply), kept.choice)
  if (now) globalData.loginUserSysPlatform = write(now)
}
