import { globalData } from '@/app/globalData'
import { readQuery, resolveTarget, type Target } from '@/app/registry'
import { openPage, restartAt, topPage } from '@/app/stack'
import { keptHandOver } from '@/common/handOver'
import { takeRole } from './accounts'
import { emptySession, keepSession, keptSession } from './current'
import { entryPage, goOnAfterLogin, installHome } from './home'
import { getUserStatus } from './userStatus'

/** Pages that need no session: their addresses open directly. */
const openPages = ['pages/login/login', 'pages/login/subvue', 'sfa/pages/login/kong']

const needsNoSession = ({ path, query }: Target) =>
  openPages.includes(path) || (path === 'pages/login/regtext' && !query.nopass && !query.fwsadd)

/** Sets the session of this tab up again, whichever way it began: no log-in, no role gate, no landing. */
async function resume() {
  const kept = keptSession()
  if (!kept) return false
  const handOver = keptHandOver()
  emptySession()
  Object.assign(globalData, handOver)
  keepSession(kept.reply, kept.choice)
  void getUserStatus(kept.choice?.userId ?? kept.reply.user.userId)
  // The menus wait for an answer; on a slow network the page comes first and they follow.
  await Promise.race([takeRole(kept.reply, kept.choice), new Promise(resolve => setTimeout(resolve, 4000))])
  return true
}

function logInFirst(target: Target) {
  goOnAfterLogin(target)
  restartAt(entryPage)
}

const open = ({ path, query }: Target) => restartAt('/' + path, query)

/** An address that the user typed or followed while the app runs. */
export function openAddress(target: Target) {
  if (globalData.loginUserSysPlatform || needsNoSession(target)) openPage('/' + target.path, target.query)
  else logInFirst(target)
}

/** Opens the first page: the one that the address names, or the entry page, which logs in with the stored token. */
export async function start() {
  installHome()
  const link = location.search
  if (link) {
    // A link from outside speaks to the entry page, once.
    history.replaceState(history.state, '', location.pathname + location.hash)
    restartAt(entryPage, readQuery(link.slice(1)))
    return
  }
  const target = resolveTarget(location.hash.slice(1))
  if (!target || '/' + target.path === entryPage) restartAt(entryPage, target?.query)
  else if (needsNoSession(target)) open(target)
  else if (!(await resume())) logInFirst(target)
  else if (!topPage()) open(target)
}
