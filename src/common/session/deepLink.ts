import type { PageQuery } from '@/app/registry'
import { settings } from '@/app/settings'
import { goBack, restartAt, topPage, type Page } from '@/app/stack'
import { showDialog, showToast } from '@/app/ui'
import { isOneOf, sameCode } from '@/common/values/codes'
import { briefly, pause } from '@/common/navigation/pause'
import { quietly } from '@/common/requests/quietly'
import { messageOf, Refusal } from '@/common/requests/reply'
import { storage } from '@/platform/storage'
import { takeRole } from './accounts'
import { beginSession } from './begin'
import { chooseUser, logIn } from './calls'
import { accountsOf, hasSession, ownMobile } from './current'
import { entryPage, isUnapproved, landingPage, lockedTexts } from './home'
import { goalOf, JobRefusal, type Goal } from './linkTargets'
import { keepMobile } from './member'
import type { AccountChoice, BaseUserRecord, LoginReply } from './records'
import { checkRefused } from './userStatus'

/** Whether a log-in with this number takes the tab or the phone from somebody else. */
const isOthers = (mobile: string) =>
  (hasSession() || Boolean(storage.getText('loginTokenPartner'))) && !sameCode(ownMobile(), mobile)

/**
 * Logs in with the link's number and leads to the record that the link names, unless the user has left the door by
 * then. Gives the message for an account that is locked, or when links open none; throws when a request was refused or
 * lost.
 */
export async function openLink(door: Page): Promise<string | undefined> {
  // Whoever knows a phone number could enter by such a link: without a code the door is shut.
  if (!settings.deepLinkCode) return '暂不支持通过链接登录，请从首页登录'
  const link = door.query
  const { mobile = '' } = link
  const isHere = () => door === topPage()
  if (isOthers(mobile) && !door.entries.agreed) {
    door.entries.agreed = await showDialog(`切换到账号 ${mobile}？`)
    if (!isHere()) return
    if (!door.entries.agreed) return void goBack()
  }
  const found = await logIn({ phone: mobile, code: settings.deepLinkCode, loginToken: '' })
  if (!isHere()) return
  keepMobile(mobile)
  if (!Array.isArray(found)) return setUp(found, link)

  // Of several accounts of this type the first is meant: two set-ups would overwrite each other.
  const choice = found.find(({ userType }) => userType === link.userType)
  if (!choice) return
  const chosen = await chooseUser(choice.userId).catch(error => {
    if (error instanceof Refusal && isHere()) checkRefused(choice.userId)
    throw error
  })
  if (isHere()) return setUp(chosen, link, choice)
}

/** Sets the session up without refusing any role, and opens the link's page a moment later. */
async function setUp(reply: LoginReply, link: PageQuery, choice?: AccountChoice): Promise<string | undefined> {
  const locked = choice ? lockedTexts.record : lockedTexts.account
  const { isCurrent, record } = beginSession(reply, choice)
  // Only some links wait for it.
  void quietly(record)
  if (isOneOf(reply.userStatus, -3)) return locked

  const isApproved = !isUnapproved(reply)
  if (isApproved) {
    const state = accountsOf(reply).battery?.userStatus
    if (isOneOf(state, -4)) restartAt('/pages/login/regtext')
    if (isOneOf(state, -3)) showToast(choice ? '很抱歉! ' + locked : locked)
    if (isOneOf(state, 1)) {
      restartAt('/pages/login/subvue')
      if (!choice) return
    }
  }
  const page = topPage()
  // The link's page may ask the sales backend at once.
  if (isApproved) await briefly(takeRole(reply, choice))
  if (!isCurrent()) return

  const goal = await landingOf(link, record)
  if (goal && isCurrent() && page === topPage()) restartAt(...goal)
}

/** Where a link leads that the user has followed from outside the app. */
async function landingOf(link: PageQuery, record: Promise<BaseUserRecord | undefined>): Promise<Goal> {
  if (link.urlType === '13') return [landingPage]
  try {
    const goal = await goalOf(link, { userType: link.userType, record: () => record })
    return goal && link.urlType === '12' ? [goal[0], { ...goal[1], home: 'no' }] : goal
  } catch (error) {
    if (!(error instanceof JobRefusal)) throw error
    showToast(messageOf(error.reply))
    await pause(1000)
    return [entryPage]
  }
}
