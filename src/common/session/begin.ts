import { storage } from '@/platform/storage'
import { emptySession, keepSession, sameSession } from './current'
import type { AccountChoice, LoginReply } from './records'
import { readUserStatus } from './userStatus'

/**
 * Begins the session of a log-in reply, with nothing left of a former one; `takeRole` sets up what its role needs.
 *
 * @param choice the account that was picked, where several share a phone number
 */
export function beginSession(reply: LoginReply, choice?: AccountChoice) {
  emptySession()
  storage.set('loginTokenPartner', reply.loginToken ?? '')
  keepSession(reply, choice)
  return {
    isCurrent: sameSession(),
    /** The user's master record; signs out whoever is locked. */
    record: readUserStatus(choice?.userId ?? reply.user.userId),
  }
}
