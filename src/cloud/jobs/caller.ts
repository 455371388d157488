import { needed } from '@/common/requests/failure'
import { sameCode } from '@/common/values/codes'
import { cloudAccount } from '@/common/session/current'

/** Who works the jobs: a provider or a member of its staff. */
export interface JobCaller {
  userId: string
  dealerId: string
  /** "1": a top-level provider; its jobs in state "5" are already handed on. */
  dealerStatus: string
  /** The provider has one above it, and hands nothing on to shops. */
  isSubProvider: boolean
  /** 1 the provider, 2 its staff. */
  userType: 1 | 2
  /** The account's own code, which some calls want as it is. */
  accountType: string
}

/** Reads the account when it is asked, since it can arrive after the page. Missing ids are empty and match nothing. */
export function jobCaller(): JobCaller {
  const { user_id = '', d_id = '', d_pid, dl_top_dealer_status = '', user_type = '' } = cloudAccount()
  return {
    userId: String(user_id),
    dealerId: String(d_id),
    dealerStatus: String(dl_top_dealer_status),
    isSubProvider: Number(d_pid) > 0,
    userType: sameCode(user_type, 3) ? 2 : 1,
    accountType: String(user_type),
  }
}

const missing = '没有服务商账号'

/** The caller's ids in the fields of a change, which does not go out without them. */
export const ownUserId = () => needed(jobCaller().userId, missing)
export const ownDealerId = () => needed(jobCaller().dealerId, missing)
