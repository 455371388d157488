import { settings } from '@/app/settings'
import { callOrderServer, requests, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { codeOf, dataOf, listIn, payloadOf, Refusal, type BackendReply } from '@/common/requests/reply'
import { NetworkError } from '@/platform/http'
import type { AccountChoice, LoginReply } from './records'

/** A session that belongs to nobody is no answer. */
function sessionIn(reply: BackendReply, path: string) {
  const session = dataOf(reply as BackendReply<LoginReply>)
  if (!session?.user) throw new NetworkError(path)
  return session
}

/** Logs in: gives the session, or the accounts to choose from where several share the phone number. */
export async function logIn(fields: Fields): Promise<LoginReply | AccountChoice[]> {
  const path = 'appUserService/login'
  const reply = await requests.recycling<AccountChoice[]>(path, fields)
  if (!sameCode(codeOf(reply), 201)) return sessionIn(reply, path)
  const accounts = listIn(payloadOf(reply))
  if (!accounts.length) throw new Refusal(reply)
  return accounts
}

export async function chooseUser(userId: string) {
  const path = 'appUserService/chooseUser'
  return sessionIn(await requests.recycling(path, { userId }), path)
}

/** Logs a user in anew by a token that the phone keeps; gives nothing when the token is somebody else's. */
export async function logInAgain(userId: string, loginToken: string) {
  const found = await logIn({ phone: '', code: '', loginToken })
  if (!Array.isArray(found)) return sameCode(found.user.userId, userId) ? found : undefined
  return found.some(account => sameCode(account.userId, userId)) ? chooseUser(userId) : undefined
}

export const getOpenId = (code: string) =>
  callOrderServer<{ openid?: string }>('dealer.frame.dealer', 'getOpenId', {
    code,
    miniAppId: settings.miniAppId,
    miniSecret: settings.miniSecret,
  })
