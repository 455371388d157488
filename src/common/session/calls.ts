import { settings } from '@/app/settings'
import { callOrderServer, requests, withoutSession, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { codeOf, dataOf, listIn, payloadOf, Refusal, type BackendReply } from '@/common/requests/reply'
import { unlessRefused } from '@/common/requests/quietly'
import { NetworkError } from '@/platform/http'
import { loginTokens } from './current'
import type { AccountChoice, LoginReply } from './records'

/** A session that belongs to nobody is no answer. */
function sessionIn(reply: BackendReply, path: string) {
  const session = dataOf(reply as BackendReply<LoginReply>)
  if (!session?.user) throw new NetworkError(path)
  return session
}

/** Has a code sent to the phone that is to log in. For `useSmsCode`. */
export const sendLogInCode =
  (type: 'vlm_verifyCode_login' | 'battery_login' | 'battery_forget_password') => (mobile: string) =>
    requests.recycling('loginService/getVerifyCode', { type, mobile }, withoutSession)

/** Logs in: gives the session, or the accounts to choose from where several share the phone number. */
export async function logIn(fields: Fields): Promise<LoginReply | AccountChoice[]> {
  const path = 'appUserService/login'
  const reply = await requests.recycling<AccountChoice[]>(path, fields, withoutSession)
  if (!sameCode(codeOf(reply), 201)) return sessionIn(reply, path)
  const accounts = listIn(payloadOf(reply))
  if (!accounts.length) throw new Refusal(reply)
  return accounts
}

export async function chooseUser(userId: string) {
  const path = 'appUserService/chooseUser'
  return sessionIn(await requests.recycling(path, { userId }, withoutSession), path)
}

/** Logs in without a code, by the first token that still serves. */
async function byToken<Found>(logInBy: (loginToken: string) => Promise<Found | undefined>) {
  for (const loginToken of loginTokens()) {
    const found = await unlessRefused(logInBy(loginToken))
    if (found) return found
  }
}

export const logInByToken = () => byToken(loginToken => logIn({ phone: '', code: '', loginToken }))

/** The same for one user, also where several share the phone number. */
export const logInAgain = (userId: string) =>
  byToken(async loginToken => {
    const found = await logIn({ phone: '', code: '', loginToken })
    if (!Array.isArray(found)) return sameCode(found.user.userId, userId) ? found : undefined
    return found.some(account => sameCode(account.userId, userId)) ? chooseUser(userId) : undefined
  })

export const getOpenId = (code: string) =>
  callOrderServer<{ openid?: string }>('dealer.frame.dealer', 'getOpenId', {
    code,
    miniAppId: settings.miniAppId,
    miniSecret: settings.miniSecret,
  })
