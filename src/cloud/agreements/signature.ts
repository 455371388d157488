import { globalData } from '@/app/globalData'
import type { UploadReply } from '@/common/backend'
import { accountsOf, keepSession, keptSession } from '@/common/session/current'
import type { LoginReply, QordaAccount } from '@/common/session/records'
import { callJobs } from '@/cloud/jobs/calls'
import { NetworkError } from '@/platform/http'

export const failure = { status: 500, message: '确认失败~请检查网络状态' }

/** A lost answer is a failure like any other: the signature can simply be sent again. */
export async function unlessLost<Reply>(send: () => Promise<Reply>) {
  try {
    return await send()
  } catch (error) {
    if (!(error instanceof NetworkError)) console.error(error)
    return failure
  }
}

/** The provider that signs, also while an employee works for it. */
export const signer = (): Partial<QordaAccount> => accountsOf(globalData.loginUserSysPlatform).qorda || {}

/** Stores an uploaded signature with the provider's account. */
export const storeSignature = (optCode: string, field: string, { id }: UploadReply) =>
  callJobs<{ id?: string } | null>(optCode, { sid: 'dealer.frame.dealer', dId: signer().d_id ?? '', [field]: id })

/** Writes the signature into the session, so that the provider is not asked again; a reload keeps it. */
export function rememberSignature(signed: Pick<QordaAccount, 'd_qz_img' | 'd_hh_img'>) {
  const write = (reply: LoginReply): LoginReply => {
    const accounts = accountsOf(reply)
    return accounts.qorda ? { ...reply, sysPlatform: { ...accounts, qorda: { ...accounts.qorda, ...signed } } } : reply
  }
  const now = globalData.loginUserSysPlatform
  const kept = keptSession()
  if (kept) keepSession(write(kept.reply), kept.choice)
  if (now) globalData.loginUserSysPlatform = write(now)
}
