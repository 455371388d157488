import { globalData } from '@/app/globalData'
import { requests, type BackendReply } from '@/common/backend'
import { sameCode } from '@/common/codes'
import { NetworkError } from '@/platform/http'
import { roleOf, sameSession } from './current'
import { signOut } from './logout'
import type { BaseUserRecord } from './records'

/**
 * Reads the user's master record anew, the employee's own while it acts for its employer, and signs out whoever is
 * locked or no longer registered. Without an answer the session goes on. Gives the answer.
 */
export async function getUserStatus(userId?: string): Promise<BackendReply | undefined> {
  const current = sameSession()
  const employee = globalData.userYg ? globalData.loginUserSysPlatform?.YGuser : undefined
  try {
    const reply = await requests.doPostRecycle<BaseUserRecord | '' | null>('appUserService/queryBaseUserInfoById', {
      userId: employee?.userId ?? userId,
    })
    const { status, data } = reply
    if (!current() || !sameCode(status, 200)) return reply
    globalData.baseUserInfo = data || undefined
    if (data) {
      if (sameCode(data.userStatus, -1)) signOut('当前用户已锁定')
    } else if (roleOf(globalData.loginUserSysPlatform) !== 'YWJL') signOut('当前用户已注销')
    return reply
  } catch (error) {
    if (!(error instanceof NetworkError)) throw error
  }
}
