import { storage } from '@/platform/storage'
import { digest } from '../records/recordChange'
import type { KeptSession } from './current'

/**
 * When each log-in was last ended on this phone. Its tabs share a log-in, and so the log-out. A token that is gone tells
 * nothing: a log-in that was refused takes it away too.
 */
const storedKey = 'logOuts'
const times = () => storage.getRecord<Record<string, number>>(storedKey) ?? {}

/** All accounts of a phone number share its log-in. The recycling chain has its own. */
function nameOf(session: KeptSession) {
  const isParty = 'battery' in session
  const person = isParty ? session.battery : (session.reply.YGuser ?? session.reply.user)
  return digest([isParty, person.userMobile || person.userPhone || person.userId])
}

export const lastLogOut = (session: KeptSession) => times()[nameOf(session)]

/** Whether the log-in was ended after this session had begun. The phone's clock may be set back in between. */
export function isLoggedOut(session: KeptSession) {
  const last = lastLogOut(session)
  return last !== undefined && last !== session.logOutBefore
}

export const noteLogOut = (session: KeptSession) =>
  storage.set(storedKey, { ...times(), [nameOf(session)]: Date.now() })
