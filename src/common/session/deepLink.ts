import { globalData } from '@/app/globalData'
import { writeQuery, type PageQuery } from '@/app/registry'
import { settings } from '@/app/settings'
import { restartAt, topPage, type Page } from '@/app/stack'
import { showToast } from '@/app/ui'
import { accepted, addresses, messageOf, requests, type BackendReply } from '@/common/backend'
import { isOneOf, sameCode } from '@/common/codes'
import { pause } from '@/common/pause'
import { NetworkError } from '@/platform/http'
import { storage } from '@/platform/storage'
import { takeRole } from './accounts'
import { accountsOf, askSession, emptySession, keepSession, sameSession } from './current'
import { entryPage, landingPage } from './home'
import type { AccountChoice, BaseUserRecord, LoginReply } from './records'
import { getUserStatus } from './userStatus'

/**
 * Logs in with the link's number and leads to the record that the link names, unless the user has left the door by
 * then. Gives the message of a refusal.
 */
export async function openLink(door: Page): Promise<string | undefined> {
  const link = door.query
  const { mobile = '' } = link
  const isHere = () => door === topPage()
  const fields = { phone: mobile, code: settings.deepLinkCode, loginToken: '' }
  const reply = await askSession('appUserService/login', fields)
  if (!isHere()) return
  if (isOneOf(reply.status, 200, 201)) storage.set('mobile', mobile)
  if (isOneOf(reply.status, 200)) return setUp(reply.data, link)
  if (!isOneOf(reply.status, 201)) return messageOf(reply)

  // Of several accounts of this type the first is meant: two set-ups would overwrite each other.
  const choice = (reply.data as AccountChoice[] | undefined)?.find(({ userType }) => userType === link.userType)
  if (!choice) return messageOf(reply)
  const chosen = await askSession('appUserService/chooseUser', { userId: choice.userId })
  if (!isHere()) return
  if (isOneOf(chosen.status, 200)) return setUp(chosen.data, link, choice)
  void getUserStatus(choice.userId)
  return messageOf(chosen)
}

/** Sets the session up without refusing any role, and opens the link's page a moment later. */
async function setUp(reply: LoginReply, link: PageQuery, choice?: AccountChoice): Promise<string | undefined> {
  const locked = choice
    ? '您的档案信息被锁定, 请联系资料审核员'
    : '您的账号因使用异常被锁定，具体原因请咨询当地业务经理'
  emptySession()
  const current = sameSession()
  const record = getUserStatus(choice?.userId ?? reply.user.userId)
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
  if (!goal || typeof goal === 'string') return goal
  if (current() && page === topPage()) restartAt(...goal)
}

/** A page with its query, or the message of a record that refused. A link without a page has neither. */
type Goal = [page: string, query?: Record<string, unknown>] | string | undefined

/** The old-battery order of a link, by the type of its reader. */
function oldBatteryOrder(link: PageQuery): Goal {
  const { outId, outRecycleId: creditUserId, outRecycleNetworkId: recycleFactoryId } = link
  const fromCentre = link.sysPlatform === 'SCZX'
  const [transferPoint, sale] = ['/recycle/pages/JZZYDSale/orderDet', '/recycle/pages/batterySale/saleOrderDetail']
  if (link.userType === 'FWS') {
    if (fromCentre && sameCode(globalData.loginUserSysPlatform?.userIsJzzyd, 1))
      return [transferPoint, { outId, creditUserId, recycleFactoryId }]
    return [sale, { orderType: 'rk', scan: 1, outId, creditUserId, recycleFactoryId }]
  }
  if (link.userType !== 'ZDS') return
  if (fromCentre && link.outRecycleNetworkType === 'JZZYD') return [transferPoint, { outId }]
  return [sale, link.outStatus === '15' ? { outId, nochange: 1 } : { outId }]
}

/** Whether a job of the order cloud is a delivery or a rescue; the backend asks for the user's record number. */
async function cloudJob({ dId, zdPhone }: PageQuery, record: Promise<BackendReply | undefined>): Promise<Goal> {
  const checked = await record
  if (!checked) throw new NetworkError('appUserService/queryBaseUserInfoById')
  if (!globalData.baseUserInfo) return messageOf(checked)
  const { userRecordNo } = globalData.baseUserInfo
  const reply = await requests.doGiftRequest('userIntegralService/checkOrder', { userRecordNo, dId }, 'GET')
  if (isOneOf(reply.status, 500)) {
    showToast(messageOf(reply))
    await pause(1000)
    return [entryPage]
  }
  if (!accepted(reply)) return messageOf(reply)
  if (sameCode(reply.data?.urlType, 7)) return ['/cloud/pages/DistributionList/Distrlidet', { dId, zdPhone }]
  if (sameCode(reply.data?.urlType, 8)) return ['/cloud/pages/rescueList/rescueDet', { dId }]
}

/** Where a link leads. */
async function goalOf(link: PageQuery, record: Promise<BackendReply | undefined>): Promise<Goal> {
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
      globalData.detuserId = ownId
      return ['/jsIndex/pages/zdsList/zdsSH', { onlysee: true, fwsbj: true }]
    case '6': {
      const { userId, userAuditStatus: status } = link
      globalData.detuserId = userId
      const reply = await requests.doPostRecycle<BaseUserRecord>('appUserService/queryBaseUserInfoById', { userId })
      if (!accepted(reply)) return messageOf(reply)
      const passes = sameCode(reply.data?.userAuditStatus, 1)
      return passes ? ['/jsIndex/pages/zdsList/zdsSH', { userId }] : ['/cloud/pages/zdsList/zdsDet', { status, userId }]
    }
    case '7':
      return cloudJob(link, record)
    case '9':
      return ['/qualityBattery/pages/orderDetail', { type: 'orderTest', orderNo: link.orderNo }]
    case '10': {
      const { userid, dId, dealerStatus, dealerid } = link
      const query = writeQuery({ userid, userType: 1, dId, dealerStatus, dealerid })
      globalData.noteDetailUrl = `${addresses.serverUrl}app/delivery/delivery.c.sh.jxs.detail.jsp?${query}`
      return ['/sfa/pages/note/noteH5']
    }
    case '12': {
      const { jointNo } = link
      const reply = await requests.doPostSfa('jointPolicy/getJointPolicyOrderInfo', { jointNo })
      if (!sameCode(reply.data?.code, 0)) return messageOf(reply) || reply.data?.msg
      const detects = sameCode(reply.data.body?.jointStatus, 1)
      return [`/cloud/pages/joint-guarantee/${detects ? 'detection' : 'orderDetail'}`, { jointNo, home: 'no' }]
    }
    case '13':
      return [landingPage]
  }
}
