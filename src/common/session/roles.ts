import { globalData } from '@/app/globalData'
import { roleOf, sessionUser } from './current'
import type { LoginReply } from './records'

/** What the role of a session allows. Each asks about the running session unless it is given another. */

/** rep: sales reps. engineer: service engineers. shop: providers and terminal shops. manager: everybody else. */
type HomeLayout = 'rep' | 'engineer' | 'shop' | 'manager'

const running = () => globalData.loginReply

/** Which home a session gets; an employee sees that of its employer. */
export function layoutOf(session: LoginReply | undefined = running()): HomeLayout {
  const userType = session?.user?.userType
  if (roleOf(session) === 'BFYWY') return 'rep'
  if (userType === 'FWGCS') return 'engineer'
  return userType === 'FWS' || userType === 'ZDS' ? 'shop' : 'manager'
}

export const isManager = (session: LoginReply | undefined = running()) => roleOf(session) === 'YWJL'

/** Whether the user is a member: has an account of the points platform, from the log-in or found since. */
export const hasPartner = () => Boolean(wholesaleId())

/** The user's id on the points platform; empty for whoever is no member. */
export const wholesaleId = () => globalData.memberAccount?.wholesaleId || globalData.memberAccount?.wholesale_id || ''

/** An employee is at work for its employer, whose record stands as the session's user. */
export const isEmployee = () => Boolean(globalData.actsForEmployer)

/** Who is really at work: the employee, or the user itself. */
export const actingUserId = () =>
  (isEmployee() && running()?.YGuser?.userId) || sessionUser()?.userId || globalData.recyclingAccount?.userId || ''

/** "PF" wholesale or "LS" retail, by the sales backend's record where the log-in did not say. */
export const saleChannel = () => globalData.saleChannel || globalData.salesUser?.dealer_type || ''
