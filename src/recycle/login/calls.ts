import type { Change } from '@/common/records/action'
import { setsOnly, unreadRecord } from '@/common/records/recordChange'
import { requests, withoutSession } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import {
  codeOf,
  dataOf,
  listIn,
  messageOf,
  payloadOf,
  Refusal,
  rowsOf,
  type BackendReply,
} from '@/common/requests/reply'
import type { BatteryAccount } from '@/common/session/records'
import { NetworkError } from '@/platform/http'
import { digestOf } from './accountForm'
import type { RecycleIdentity, RecycleLoginForm } from './records'

/** An account that belongs to nobody is no answer. */
function accountIn(reply: BackendReply, path: string) {
  const account = dataOf(reply as BackendReply<BatteryAccount>)
  if (!account?.userId) throw new NetworkError(path)
  return account
}

/** Gives the account, or the identities to choose from where several share the phone number. */
export async function logIn(form: RecycleLoginForm): Promise<BatteryAccount | RecycleIdentity[]> {
  const path = 'loginService/login'
  const reply = await requests.recycling<RecycleIdentity[]>(path, form, withoutSession)
  if (!sameCode(codeOf(reply), 101)) return accountIn(reply, path)
  const identities = listIn(payloadOf(reply))
  if (!identities.length) throw new Refusal(reply)
  return identities
}

export const readIdentities = (username?: string) =>
  requests
    .recycling<RecycleIdentity[]>('loginService/queryUserOtherPlatform', { username, landingType: '2' })
    .then(rowsOf)

/** Gives the account of another identity: with the session's own token, or before there is one with that of the list. */
export async function changeUser(userId: string, token?: string) {
  const path = 'loginService/changeUser'
  const fields = { userId, landingType: '2' }
  return accountIn(await requests.recycling(path, fields, { as: token }), path)
}

export const mobileExists = async (mobile: string) =>
  sameCode(dataOf(await requests.recycling('loginService/checkMobileExists', { mobile }, withoutSession)), true)

export const resetPassword = (mobile: string, mobileVerifyCode: string, password: string): Change => ({
  // Of a password the phone keeps no trace, so that every repeat counts as another one.
  record: setsOnly('forgotten password', { at: Date.now() }),
  send: () =>
    requests.recycling(
      'loginService/getNewPassword',
      { newPassword: digestOf(password), mobile, mobileVerifyCode, platform: 'battery_forget_password' },
      withoutSession,
    ),
  maybeDone: '网络异常，密码可能已重置，请用新密码尝试登录',
})

/** Whether a number may register for a platform: gives what the user has to confirm first, if anything. */
export async function checkMobile(mobile: string, sysPlatform: string) {
  const reply = await requests.recycling('loginService/checkMobile', { mobile, sysPlatform })
  if (sameCode(codeOf(reply), 102)) return { question: messageOf(reply) }
  dataOf(reply, messageOf(reply) === '此手机号已存在' ? 103 : undefined)
  return {}
}

interface Registration {
  mobile: string
  mobileVerifyCode: string
  password: string
  platform: string
}

export const registerUser = (form: Registration): Change<BatteryAccount> => ({
  record: unreadRecord('new recycling account'),
  send: () => requests.recycling('loginService/registerUser', { ...form, password: digestOf(form.password) }),
  maybeDone: '网络异常，账号可能已注册，请先尝试登录',
})
