import { restartAt } from '@/app/stack'
import { clearUi } from '@/app/ui'
import { storage } from '@/platform/storage'
import { emptySession } from './current'
import { entryPage } from './home'

const sessionKeys = ['openid', 'userList', 'mobile', 'loginTokenPartner']
const userKeys = ['goodsKeyWord', 'wxname', 'wxphone']

/** Ends the session and leaves the user where it is; the search history and the like go too unless `keepUser`. */
export function forgetSession({ keepUser = false } = {}) {
  storage.remove(...sessionKeys, ...(keepUser ? [] : userKeys))
  emptySession()
}

/** Signs out and starts again at the entry page, as a fresh start does. */
export function logout(options?: { keepUser?: boolean }) {
  forgetSession(options)
  clearUi()
  restartAt(entryPage)
}
