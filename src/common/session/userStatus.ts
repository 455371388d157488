import { globalData } from '@/app/globalData'
import { restartAt } from '@/app/stack'
import { showToast } from '@/app/ui'
import { requests } from '@/common/backend'
import { sameCode } from '@/common/codes'
import { NetworkError } from '@/platform/http'
import { roleOf, sameSession } from './current'
import { loginPage } from './home'
import { forgetSession } from './logout'
import type { BaseUserRecord } from './records'

function signOut(message: string) {
  showToast(message)
  forgetSession({ keepUser: true })
  const current = sameSession()
  setTimeout(() => current() && restartAt(loginPage), 2000)
}

/**
 * Reads the user's master record anew, the employee's own while it acts for its employer, and signs out whoever is
 * locked or no longer registered. Without an answer the session goes on.
 */
export async function getUserStatus(userId?: string) {
  const current = sameSession()
  const employee = globalData.userYg ? globalData.loginUserSysPlatform?.YGuser : undefined
  try {
    const { status, data } = await requests.doPostRecycle<BaseUserRecord | '' | null>(
      'appUserService/queryBaseUserInfoById',
      { userId: employee?.userId ?? userId },
    )
    if (!current() || !sameCode(status, 200)) return
    globalData.baseUserInfo = data || undefined
    if (data) {
      if (sameCode(data.userStatus, -1)) signOut('当前用户已锁定')
    } else if (roleOf(globalData.loginUserSysPlatform) !== 'YWJL') signOut('当前用户已注销')
  } catch (error) {
    if (!(error instanceof NetworkError)) throw error
  }
}
