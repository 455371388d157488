import type { PageAddress } from '@/app/registry'
import { restartAt } from '@/app/stack'
import { clearUi, showToast } from '@/app/ui'
import { forgetUserStorage } from '@/common/navigation/userStorage'
import { storage } from '@/platform/storage'
import { emptySession, sameSession } from './current'
import { entryPage, loginPage } from './home'

/** What the log-in and the member programme keep; the last three name who invited the user. */
const sessionKeys = [
  ...['openid', 'userList', 'mobile', 'loginTokenPartner', 'openId', 'dealerType'],
  ...['wholesaleId', 'wId', 'tId'],
]
const userKeys = ['goodsKeyWord', 'wxname', 'wxphone']

/** Ends the session and leaves the user where it is; the search history and the like go too unless `keepUser`. */
export function forgetSession({ keepUser = false } = {}) {
  storage.remove(...sessionKeys, ...(keepUser ? [] : userKeys))
  emptySession()
  // Not before: the pages that end with the session write down their entries.
  forgetUserStorage()
}

/** Closes whatever the former session had opened, and starts again. */
function startAgain(page: PageAddress) {
  clearUi()
  restartAt(page)
}

/** Signs out and starts again at the entry page, as a fresh start does. */
export function logout(options?: { keepUser?: boolean }) {
  forgetSession(options)
  startAgain(entryPage)
}

/** Signs out whoever may not go on, wherever the user is: first the reason, then the log-in. */
export function signOut(reason: string) {
  forgetSession({ keepUser: true })
  clearUi()
  showToast(reason)
  const current = sameSession()
  setTimeout(() => current() && startAgain(loginPage), 2000)
}
