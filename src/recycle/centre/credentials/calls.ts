import type { Change } from '@/common/records/action'
import { changedRecord, setsOnly } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { dataOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import type { BatteryAccount } from '@/common/session/records'
import { actingUserId } from '@/common/session/roles'
import { readMaster } from '@/common/trade/masterRecord'
import { sameCode } from '@/common/values/codes'
import { NetworkError } from '@/platform/http'
import { digestOf } from '@/recycle/login/accountForm'
import type { RecycleLoginForm } from '@/recycle/login/records'
import { ownActorId } from '@/recycle/transfers/calls'

/** Despite its path this only checks the password: it throws where that is wrong. */
export const proveIdentity = async (password: string) =>
  dataOf(await requests.recycling('loginService/updateMobile', { type: 1, oldPassword: digestOf(password) }))

export function changeMobile(newMobile: string, mobileVerifyCode: string): Change {
  const userId = actingUserId()
  const change = {
    record: setsOnly('own mobile number', { newMobile }),
    send: () =>
      requests.recycling('appUserService/updateMobile', {
        userId: ownActorId(),
        type: 1,
        newMobile,
        mobileVerifyCode,
      }),
    maybeDone: '网络异常，手机号可能已修改，请用新号码尝试登录',
  }
  // A recycling account alone has no master record to look into.
  if (!sessionUser()) return change
  return {
    ...change,
    record: changedRecord({
      name: `mobile of ${userId}`,
      entered: 'nothing',
      async read() {
        const master = await readMaster(userId)
        return master && { mobile: master.userContactPhone }
      },
      isDone: ({ mobile }) => sameCode(mobile, newMobile),
    }),
  }
}

export const changePassword = (oldPassword: string, newPassword: string): Change => ({
  // Of a password the phone keeps no trace, so that every repeat counts as another one.
  record: setsOnly('own password', { at: Date.now() }),
  send: () =>
    requests.recycling('loginService/updatePassword', {
      oldPassword: digestOf(oldPassword),
      newPassword: digestOf(newPassword),
    }),
  maybeDone: '网络异常，密码可能已修改，请用新密码尝试登录',
})

/** For the test page: later requests carry this account's token, but no session begins. */
export async function borrowToken(username: string, password: string) {
  const path = 'loginService/login'
  const form: RecycleLoginForm = { username, password: digestOf(password), landingType: '2' }
  const token = dataOf(await requests.recycling<BatteryAccount>(path, form))?.token
  if (!token) throw new NetworkError(path)
  requests.setToken(token)
}
