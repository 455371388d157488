import { globalData } from '@/app/globalData'
import { sameCode } from '@/common/values/codes'
import { readMaster } from '@/common/trade/masterRecord'
import { quietly } from '@/common/requests/quietly'
import { hasSession, roleOf, sameSession } from './current'
import { signOut } from './logout'

/**
 * Reads the user's master record anew, the employee's own while it acts for its employer, and signs out whoever is
 * locked or no longer registered. Throws when the read was refused or lost.
 */
export async function readUserStatus(userId?: string) {
  // A party of the recycling log-in has no master record.
  if (!userId && !globalData.loginReply) return
  const current = sameSession()
  const employee = globalData.actsForEmployer ? globalData.loginReply?.YGuser : undefined
  const record = await readMaster(employee?.userId ?? userId)
  if (!current()) return
  globalData.masterRecord = record
  if (record) {
    if (sameCode(record.userStatus, -1)) signOut('当前用户已锁定')
  } else if (roleOf(globalData.loginReply) !== 'YWJL') signOut('当前用户已注销')
  return record
}

/** The same as a side read: without an answer the session goes on. */
export const getUserStatus = (userId?: string) => quietly(readUserStatus(userId))

/** Tells why an account could not be chosen. One that runs in this tab is another, and goes on. */
export const checkRefused = (userId: string) => void (hasSession() || getUserStatus(userId))
