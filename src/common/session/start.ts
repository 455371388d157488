import { globalData } from '@/app/globalData'
import { readQuery, resolveTarget, type Target } from '@/app/registry'
import { addressOf, openPage, restartAt, topPage } from '@/app/stack'
import { keptHandOver } from '@/common/handOver'
import { pause } from '@/common/pause'
import { takeRole } from './accounts'
import { emptySession, keepSession, keptSession, wantPage, type KeptSession } from './current'
import { entryPage, installHome } from './home'
import { getUserStatus } from './userStatus'

/** Pages that need no session: their addresses open directly. */
const openPages = ['pages/login/login', 'pages/login/pickUser', 'pages/login/subvue', 'sfa/pages/login/kong']

const needsNoSession = ({ path, query }: Target) =>
  openPages.includes(path) || (path === 'pages/login/regtext' && !query.nopass && !query.fwsadd)

const open = ({ path, query }: Target) => restartAt('/' + path, query)

/** The log-in leads to the page. Where the user is typing a phone number already, nothing is taken away. */
function logInFirst(target: Target) {
  wantPage(addressOf(target).slice(1))
  if (!['pages/login/login', 'pages/login/pickUser'].includes(topPage()?.path ?? '')) restartAt(entryPage)
}

/** An address that the user typed or followed while the app runs. */
export function openAddress(target: Target) {
  if (globalData.loginUserSysPlatform || needsNoSession(target)) openPage('/' + target.path, target.query)
  else logInFirst(target)
}

/** A tapped message leads to its page wherever the user is. */
export const openFromMessage = (target: Target) => (globalData.loginUserSysPlatform ? open(target) : logInFirst(target))

/** Sets the session of this tab up again, whichever way it began: no log-in, no role gate, no landing. */
async function resume({ reply, choice }: KeptSession) {
  const handOver = keptHandOver()
  emptySession()
  Object.assign(globalData, handOver)
  keepSession(reply, choice)
  void getUserStatus(choice?.userId ?? reply.user.userId)
  // The sales backend opens a session of its own; on a slow network the page comes first and that follows.
  await Promise.race([takeRole(reply, choice).catch(console.error), pause(1000)])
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
  if (!target || '/' + target.path === entryPage) return restartAt(entryPage, target?.query)
  if (needsNoSession(target)) return open(target)
  const kept = keptSession()
  if (!kept) return logInFirst(target)
  await resume(kept)
  // A session that ended at once is on its way to the log-in.
  if (globalData.loginUserSysPlatform && !topPage()) open(target)
}
