import { globalData } from '@/app/globalData'
import { writeQuery, type PageAddress, type PageQuery } from '@/app/registry'
import { settings } from '@/app/settings'
import { restartAt, topPage, type Page, type QueryValues } from '@/app/stack'
import { showToast } from '@/app/ui'
import { addresses, callSales, requests } from '@/common/backend'
import { isOneOf, sameCode } from '@/common/codes'
import { detuserId, readMaster } from '@/common/masterRecord'
import { buyerPage, sellerPage } from '@/common/outOrderPages'
import { pause } from '@/common/pause'
import { quietly } from '@/common/quietly'
import { codeOf, dataOf, messageOf, Refusal } from '@/common/reply'
import { noteDetailUrl } from '@/common/webPage'
import { storage } from '@/platform/storage'
import { takeRole } from './accounts'
import { chooseUser, logIn } from './calls'
import { accountsOf, emptySession, keepSession, sameSession } from './current'
import { entryPage, landingPage } from './home'
import type { AccountChoice, BaseUserRecord, LoginReply } from './records'
import { getUserStatus, readUserStatus } from './userStatus'

/**
 * Logs in with the link's number and leads to the record that the link names, unless the user has left the door by
 * then. Gives the message for an account that is locked; throws when a request was refused or lost.
 */
export async function openLink(door: Page): Promise<string | undefined> {
  const link = door.query
  const { mobile = '' } = link
  const isHere = () => door === topPage()
  const found = await logIn({ phone: mobile, code: settings.deepLinkCode, loginToken: '' })
  if (!isHere()) return
  storage.set('mobile', mobile)
  if (!Array.isArray(found)) return setUp(found, link)

  // Of several accounts of this type the first is meant: two set-ups would overwrite each other.
  const choice = found.find(({ userType }) => userType === link.userType)
  if (!choice) return
  const chosen = await chooseUser(choice.userId).catch(error => {
    if (error instanceof Refusal && isHere()) void getUserStatus(choice.userId)
    throw error
  })
  if (isHere()) return setUp(chosen, link, choice)
}

/** Sets the session up without refusing any role, and opens the link's page a moment later. */
async function setUp(reply: LoginReply, link: PageQuery, choice?: AccountChoice): Promise<string | undefined> {
  const locked = choice
    ? '您的档案信息被锁定, 请联系资料审核员'
    : '您的账号因使用异常被锁定，具体原因请咨询当地业务经理'
  emptySession()
  const current = sameSession()
  const record = readUserStatus(choice?.userId ?? reply.user.userId)
  // Only some links wait for it.
  void quietly(record)
  storage.set('loginTokenPartner', reply.loginToken ?? '')
  keepSession(reply, choice)
  if (isOneOf(reply.userStatus, -3)) return locked

  if (!isOneOf(reply.userStatus, -1, -2, 1)) {
    const state = accountsOf(reply).battery?.userStatus
    if (isOneOf(state, -4)) restartAt('/pages/login/regtext')
    if (isOneOf(state, -3)) showToast(choice ? '很抱歉! ' + locked : locked)
    if (isOneOf(state, 1)) {
      restartAt('/pages/login/subvue')
      if (!choice) return
    }
    void takeRole(reply, choice)
    await pause(100)
    if (!current()) return
  }

  const page = topPage()
  const goal = await goalOf(link, record)
  if (goal && current() && page === topPage()) restartAt(...goal)
}

/** A page with its query; some links have none. */
type Goal = [page: PageAddress, query?: QueryValues] | undefined

/** The old-battery order of a link, by the type of its reader. */
function oldBatteryOrder(link: PageQuery): Goal {
  if (link.userType === 'FWS') return buyerPage(link, sameCode(globalData.loginUserSysPlatform?.userIsJzzyd, 1))
  if (link.userType === 'ZDS') return sellerPage(link)
}

/** Whether a job of the order cloud is a delivery or a rescue; the backend asks for the user's record number. */
async function cloudJob({ dId, zdPhone }: PageQuery, record: Promise<BaseUserRecord | undefined>): Promise<Goal> {
  const checked = await record
  if (!checked) return
  const { userRecordNo } = checked
  const reply = await requests.doGiftRequest<{ urlType?: number | string }>(
    'userIntegralService/checkOrder',
    { userRecordNo, dId },
    'GET',
  )
  if (sameCode(codeOf(reply), 500)) {
    showToast(messageOf(reply))
    await pause(1000)
    return [entryPage]
  }
  const urlType = dataOf(reply)?.urlType
  if (sameCode(urlType, 7)) return ['/cloud/pages/DistributionList/Distrlidet', { dId, zdPhone }]
  if (sameCode(urlType, 8)) return ['/cloud/pages/rescueList/rescueDet', { dId }]
}

/** Where a link leads. */
async function goalOf(link: PageQuery, record: Promise<BaseUserRecord | undefined>): Promise<Goal> {
  const ownId = globalData.loginUserSysPlatform?.user.userId
  switch (link.urlType) {
    case '1':
      return ['/sfa/pages/orderTrack/orderDetail', { orderId: link.orderId, type: 'ps' }]
    case '2':
      return ['/sfa/pages/afterSales/afterSalesDet', { sfaAfterSaleOrderId: link.sfaAfterSaleOrderId }]
    case '3':
      return oldBatteryOrder(link)
    case '5':
      if (link.userType !== 'FWS') return ['/pages/login/regtext', { nopass: true, baseUserInfo: ownId, zdsbj: true }]
      detuserId.set(ownId)
      return ['/jsIndex/pages/zdsList/zdsSH', { onlysee: true, fwsbj: true }]
    case '6': {
      const { userId, userAuditStatus: status } = link
      detuserId.set(userId)
      const passes = sameCode((await readMaster(userId))?.userAuditStatus, 1)
      return passes ? ['/jsIndex/pages/zdsList/zdsSH', { userId }] : ['/cloud/pages/zdsList/zdsDet', { status, userId }]
    }
    case '7':
      return cloudJob(link, record)
    case '9':
      return ['/qualityBattery/pages/orderDetail', { type: 'orderTest', orderNo: link.orderNo }]
    case '10': {
      const { userid, dId, dealerStatus, dealerid } = link
      const query = writeQuery({ userid, userType: 1, dId, dealerStatus, dealerid })
      noteDetailUrl.set(`${addresses.serverUrl}app/delivery/delivery.c.sh.jxs.detail.jsp?${query}`)
      return ['/sfa/pages/note/noteH5']
    }
    case '12': {
      const { jointNo } = link
      const reply = await callSales<{ jointStatus?: number | string }>('jointPolicy/getJointPolicyOrderInfo', {
        jointNo,
      })
      const detects = sameCode(dataOf(reply)?.jointStatus, 1)
      return [`/cloud/pages/joint-guarantee/${detects ? 'detection' : 'orderDetail'}`, { jointNo, home: 'no' }]
    }
    case '13':
      return [landingPage]
  }
}
