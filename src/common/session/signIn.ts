import { globalData } from '@/app/globalData'
import { openPage, restartAt } from '@/app/stack'
import { showLoading, showToast } from '@/app/ui'
import { requests } from '@/common/backend'
import { isOneOf } from '@/common/codes'
import { NetworkError } from '@/platform/http'
import { storage } from '@/platform/storage'
import { takeAccounts, takeFactory, takeManager } from './accounts'
import { accountsOf, emptySession, keepSession, roleOf, sameSession } from './current'
import { factoryPage, landingPage, myCentre, openLanding, roleHome } from './home'
import { getMenuList } from './lazy'
import type { SharedLink } from './link'
import { forgetSession, logout } from './logout'
import type { AccountChoice, LoginReply } from './records'
import { getUserStatus } from './userStatus'

/** The page through which a user logs in; the three differ in order and wording. */
export interface Door {
  kind: 'phone' | 'token' | 'choice'
  link: SharedLink
  choice?: AccountChoice
  /** Takes the log-in's own overlay down. */
  close?(): void
  /** Whether the user is still on that page. */
  isHere(): boolean
}

const noRole = '该角色暂时无法登录'
const noCloud = '该角色无电商网单，无法登录'
const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time))

/** Signs a role out again that the app does not serve; on the phone log-in the user stays to try another number. */
export function refuse(message: string, kind: Door['kind']) {
  if (kind === 'phone') forgetSession()
  else logout()
  showToast(message, { mask: true })
}

/** Lets the sales backend send its messages to this phone. */
function registerPush(reply: LoginReply) {
  const devicePushId = storage.getText('devicePushId')
  const userId = accountsOf(reply).sfa?.userId
  if (!devicePushId || !userId) return
  storage.set('pushUserId', userId)
  requests
    .doPostRecycle('appUserService/updateUserCfg', { userId, userType: 'sfa', devicePushId })
    .catch(error => error instanceof NetworkError || console.error(error))
}

/** The campaign page that a link asks for, as target and query. */
function campaign({ user, userClass }: LoginReply, link: SharedLink): [string, Record<string, string>] | undefined {
  const { path, ticketId, ticketUserId, ticketUserName, yjhxType, yjhxId, yjhxUserId } = link
  if (path === 'ticket')
    return ['/activity/karstoTicket/share', { path, id: ticketId, userId: ticketUserId, userName: ticketUserName }]
  if (!yjhxType) return
  const shares = user.userType === 'FWS' && userClass?.includes('经销商') && yjhxUserId === String(user.userId)
  return shares
    ? ['/activity/oldForNew/fws', { yjhxType, id: yjhxId }]
    : ['/activity/oldForNew/zds', { act: '5', yjhxType, id: yjhxId, yjhxUserId }]
}

/** Opens the campaign page at once; a provider or shop can go on from there, so its session is set up behind it. */
function openCampaign(reply: LoginReply, link: SharedLink) {
  const target = campaign(reply, link)
  if (!target) return false
  const goesOn = isOneOf(reply.user.userType, 'FWS', 'ZDS') && !isOneOf(reply.userStatus, -1, -2, -3, 1)
  if (goesOn || (link.path !== 'ticket' && accountsOf(reply).sfa)) void takeAccounts(reply)
  if (goesOn) void getMenuList(reply.menu)
  return restartAt(...target)
}

function openAttendance({ user }: LoginReply) {
  if (!isOneOf(user.userType, 'KQDK_XSZL', 'KQDK_RS')) return false
  globalData.userYg = false
  return restartAt(myCentre)
}

/** Where an account that is not approved goes on. */
function openState({ userStatus }: LoginReply, kind: Door['kind']) {
  if (isOneOf(userStatus, -1, -2)) return openPage('/pages/login/regtext', { nopass: 'true' })
  if (isOneOf(userStatus, 1)) return openPage('/pages/login/subvue')
  if (!isOneOf(userStatus, -3)) return false
  showToast(
    kind === 'phone'
      ? '您的账号因使用异常被锁定，具体原因请咨询当地业务经理'
      : '您的档案信息被锁定, 请联系资料审核员',
  )
  return true
}

/** A manager or factory employee whom the account choice lets in goes to a place of its own. */
async function openChosenRole(reply: LoginReply, choice: AccountChoice) {
  if (roleOf(reply) === 'HSGC-YG') {
    takeFactory(reply, choice)
    restartAt(factoryPage(choice.userType, choice.wxOpenId, choice.userId))
    return
  }
  const current = sameSession()
  takeManager(reply)
  void getMenuList(reply.menu ?? [])
  await pause(2000)
  if (current()) restartAt(roleHome)
}

function land(reply: LoginReply, { kind }: Door) {
  const { userType } = reply.user
  if (!accountsOf(reply).qorda) refuse(noCloud, kind)
  else if (kind === 'choice') {
    globalData.loginUserType = globalData.getUser?.dealer_type
    openPage(landingPage)
  } else if (isOneOf(userType, 'FWS', 'ZDS')) openLanding()
  else refuse(noRole, kind)
}

/**
 * Sets the session up from a log-in reply and leads the user to where it goes on: a campaign page, the registration,
 * the delivery landing, or back out again.
 */
export async function setUpSession(reply: LoginReply, door: Door) {
  const { kind, link, choice, close = () => {} } = door
  const role = roleOf(reply)
  emptySession()
  if (kind === 'token' && role === 'HSGC-YG') return refuse(noRole, kind)
  const current = sameSession()
  if (kind === 'phone') registerPush(reply)
  void getUserStatus(choice?.userId ?? reply.user.userId)

  storage.set('loginTokenPartner', reply.loginToken ?? '')
  keepSession(reply, choice)
  const ends = kind === 'phone' ? [openAttendance, openCampaign] : [openCampaign, openAttendance]
  if (ends.some(end => end(reply, link)) || openState(reply, kind)) return close()

  if (role === 'HSGC-YG' || role === 'YWJL') {
    close()
    return kind === 'choice' ? openChosenRole(reply, choice!) : refuse(noRole, kind)
  }
  const salesRecord = takeAccounts(reply)
  if (role === 'FWGCS' && kind !== 'choice') {
    close()
    return refuse(noRole, kind)
  }
  if (kind === 'choice') await salesRecord
  await getMenuList(reply.menu)
  close()
  if (!current()) return
  const ready = showLoading('加载中', { mask: kind !== 'choice' })
  await pause(2000)
  ready()
  if (current() && door.isHere()) land(reply, door)
}
