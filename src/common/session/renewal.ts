import { addressedPage } from '@/app/address'
import { globalData } from '@/app/globalData'
import { closeAllLayers } from '@/app/layers'
import { goBack, onStackChange, openPage, renewPage, stack, topPage } from '@/app/stack'
import { lastTap } from '@/app/tapGuard'
import { clearUi, showDialog, showLoading } from '@/app/ui'
import { briefly } from '@/common/navigation/pause'
import { onRefusedTap, onTokenUse } from '@/common/requests/backend'
import { quietly } from '@/common/requests/quietly'
import { accepted, isExpiry, Refusal } from '@/common/requests/reply'
import { storage } from '@/platform/storage'
import { takeRecyclingAccount, takeRole } from './accounts'
import { logInAgain } from './calls'
import { keepSession, keptSession, loginTokens, onSessionEnd, sameSession, type KeptSession } from './current'
import { isUnapproved, loginPage, recyclingLogin } from './home'
import { isSameUser } from './logOuts'
import { logsIn } from './openPages'
import { isAdmitted } from './parties'
import { readUserStatus } from './userStatus'

// A log-in that has expired is renewed unseen, or else by its user, whose pages and entries wait beneath the log-in.

/** Counts the log-ins: what was asked with a former one tells nothing of the present one. */
let logIns = 0
/** Under way until its user has answered, too. */
let renewal: Promise<boolean | undefined | void> | undefined
/** The user has been asked: until the next log-in, only a tap that is refused asks again. */
let hasAsked = false
/** When the log-in was last renewed for each backend, by the page's clock, and whether that has accepted anything since. */
const renewedFor = new Map<string, { at: number; hasAccepted: boolean }>()
/** By then the new log-in may have expired, too. */
const anHour = 60 * 60 * 1000

onSessionEnd(() => {
  logIns++
  renewal = undefined
  hasAsked = false
  renewedFor.clear()
})

/** Sets a session up without role gate or landing, as a reload does. */
export async function takeUp(session: KeptSession) {
  if ('battery' in session) return takeRecyclingAccount(session.battery)
  const { reply, choice } = session
  keepSession(reply, choice)
  const asked = logIns
  // The sales backend opens a session of its own. The other reads need the token, which comes with the role.
  const isSetUp = takeRole(reply, choice)
  const known = readUserStatus(choice?.userId ?? reply.user.userId).catch(error => {
    // Some roles have no token. Other words can mean an expired log-in, too: a new one may help, but nobody is asked.
    if (error instanceof Refusal && asked === logIns && !hasAsked) void renewSession({ asks: isExpiry(error.reply) })
    throw error
  })
  await briefly(Promise.all([quietly(known), isSetUp]).catch(console.error))
}

/** The new log-in of the same user takes the place of the one that has expired. */
function goOn(session: KeptSession) {
  if ('reply' in session) storage.set('loginTokenPartner', session.reply.loginToken ?? '')
  const isSetUp = takeUp(session)
  // Only now: what the set-up itself is refused renews nothing.
  logIns++
  hasAsked = false
  return isSetUp
}

/** Logs in anew with a token that the phone keeps. */
async function logInUnseen() {
  const session = keptSession()
  if (!session || 'battery' in session) return false
  const isCurrent = sameSession()
  const reply = await logInAgain(session.reply.user.userId)
  if (reply && isCurrent()) await goOn({ ...session, reply })
  return Boolean(reply)
}

/** Gives false where no token serves any more, and nothing where that was not to be learnt. */
const renew = () => quietly(logInUnseen()).catch(console.error)

/** After a reload, the pages come later than the first refusal. */
const pagesStand = () =>
  new Promise<void>(resolve => {
    if (topPage()) return resolve()
    const release = onStackChange(() => {
      release()
      resolve()
    })
  })

/** The log-in opens over the pages, and "back" leads to them. */
async function offerLogIn() {
  hasAsked = true
  const isCurrent = sameSession()
  const refused = loginTokens().join()
  await pagesStand()
  if (!isCurrent() || !(await showDialog('登录已过期，是否重新登录？')) || !isCurrent()) return
  // What lies above the pages would lie above the log-in.
  clearUi()
  closeAllLayers()
  // Another tab may have logged in by now.
  const isRenewed = loginTokens().join() !== refused && (await renew())
  if (!isCurrent()) return
  if (isRenewed) stack.forEach(renewPage)
  else openPage(globalData.loginReply ? loginPage : recyclingLogin, { renews: true })
}

/**
 * A backend refuses the session: renews it, or asks its user where no token serves any more.
 *
 * @param backend the one that refuses
 */
async function renewSession({ asks = true, backend }: { asks?: boolean; backend?: string } = {}) {
  const page = topPage() ?? addressedPage()
  // A log-in that is under way on a page needs no second one beside it.
  if (renewal || !page || logsIn(page)) return
  const isCurrent = sameSession()
  renewal = renew()
  const isRenewed = await renewal
  // One that was lost on the way is tried again.
  if (isCurrent() && isRenewed !== undefined && backend)
    renewedFor.set(backend, { at: performance.now(), hasAccepted: false })
  if (isRenewed === false && asks) await offerLogIn()
  if (isCurrent()) renewal = undefined
}

/**
 * A backend that goes on refusing has another reason. One that accepts other reads could have the log-in renewed without
 * end, as a home page reads anew after each: without a tap it is renewed once.
 */
function isFutile(backend: string) {
  const last = renewedFor.get(backend)
  if (!last || performance.now() - last.at > anHour) return false
  return !last.hasAccepted || lastTap() < last.at
}

/** Waits for a renewal that is under way, but not for its user. */
export const renewed = async () => void (await renewal)

onTokenUse(backend => {
  const asked = logIns
  return reply => {
    if (renewal || asked !== logIns) return
    const last = renewedFor.get(backend)
    if (last && accepted(reply)) last.hasAccepted = true
    if (isExpiry(reply) && !hasAsked && !isFutile(backend)) void renewSession({ backend })
  }
})
onRefusedTap(() => void (hasAsked && renewSession()))

/** An account that is not approved has other pages than one that is. */
const stateOf = (session: KeptSession) =>
  'battery' in session
    ? isAdmitted(session.battery.userStatus) || String(session.battery.userStatus)
    : !isUnapproved(session.reply) || String(session.reply.userStatus)

/** How many pages lie beneath the log-in that an expired one has opened. */
const pagesBeneath = () => stack.map(({ query }) => Boolean(query.renews)).lastIndexOf(true)

/**
 * Whoever logs in again over his own pages finds them as after a reload. Gives false for anybody else, whose session
 * begins anew and leaves none of them.
 */
export async function comeBack(session: KeptSession) {
  const former = keptSession()
  if (pagesBeneath() < 1 || !former || !isSameUser(former, session) || stateOf(former) !== stateOf(session))
    return false
  await goOn(session).finally(showLoading('登录中~'))
  const pages = pagesBeneath()
  if (pages < 1) return true
  stack.slice(0, pages).forEach(renewPage)
  goBack(stack.length - pages)
  return true
}
