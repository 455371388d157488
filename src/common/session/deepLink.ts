import { globalData } from '@/app/globalData'
import { writeQuery, type PageQuery } from '@/app/registry'
import { settings } from '@/app/settings'
import { restartAt } from '@/app/stack'
import { showToast } from '@/app/ui'
import { accepted, addresses, messageOf, requests } from '@/common/backend'
import { isOneOf, sameCode } from '@/common/codes'
import { storage } from '@/platform/storage'
import { takeAccounts, takeFactory, takeManager } from './accounts'
import { accountsOf, emptySession, keepSession, roleOf, sameSession } from './current'
import { entryPage, landingPage } from './home'
import { getFwgcsList, getMenuList } from './lazy'
import type { AccountChoice, BaseUserRecord, LoginReply } from './records'
import { getUserStatus } from './userStatus'

const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time))

/** Logs in with the link's number and leads to the record that the link names. Gives the message of a refusal. */
export async function openLink(link: PageQuery): Promise<string | undefined> {
  const phone = link.mobile ?? ''
  const fields = { phone, code: settings.deepLinkCode, loginToken: '' }
  const reply = await requests.doPostRecycle('appUserService/login', fields)
  if (isOneOf(reply.status, 200)) return setUp(reply.data, link)
  if (!isOneOf(reply.status, 201)) return messageOf(reply)

  // Of several accounts of this type the first is meant: two set-ups would overwrite each other.
  const choice = (reply.data as AccountChoice[] | undefined)?.find(({ userType }) => userType === link.userType)
  if (!choice) return messageOf(reply)
  const chosen = await requests.doPostRecycle<LoginReply>('appUserService/chooseUser', { userId: choice.userId })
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
  storage.set('mobile', link.mobile ?? '')
  const record = getUserStatus(choice?.userId ?? reply.user.userId)
  storage.set('loginTokenPartner', reply.loginToken ?? '')
  keepSession(reply, choice)
  if (isOneOf(reply.userStatus, -1, -2, 1)) return goTo(link, record)
  if (isOneOf(reply.userStatus, -3)) return locked

  const current = sameSession()
  const role = roleOf(reply)
  if (role === 'HSGC-YG') takeFactory(reply, choice)
  if (role === 'YWJL') takeManager(reply)
  const salesRecord = takeAccounts(reply)
  switch (String(accountsOf(reply).battery?.userStatus)) {
    case '-4':
      restartAt('/pages/login/regtext')
      break
    case '-3':
      showToast(choice ? '很抱歉! ' + locked : locked)
      break
    case '1':
      restartAt('/pages/login/subvue')
      if (!choice) return
  }
  const menus = async () => {
    if (choice && role !== 'YWJL') await salesRecord
    if (!current()) return
    await getMenuList(reply.menu ?? (role === 'YWJL' ? [] : undefined))
    if (role === 'FWGCS' && !choice) await getFwgcsList()
  }
  void menus()
  await pause(100)
  if (current()) return goTo(link, record)
}

/** The old-battery order of a link, by the type of its reader. */
function oldBatteryOrder(link: PageQuery) {
  const { outId, outRecycleId: creditUserId, outRecycleNetworkId: recycleFactoryId } = link
  const fromCentre = link.sysPlatform === 'SCZX'
  const [transferPoint, sale] = ['/recycle/pages/JZZYDSale/orderDet', '/recycle/pages/batterySale/saleOrderDetail']
  if (link.userType === 'FWS') {
    if (fromCentre && sameCode(globalData.loginUserSysPlatform?.userIsJzzyd, 1))
      return restartAt(transferPoint, { outId, creditUserId, recycleFactoryId })
    return restartAt(sale, { orderType: 'rk', scan: 1, outId, creditUserId, recycleFactoryId })
  }
  if (link.userType !== 'ZDS') return
  if (fromCentre && link.outRecycleNetworkType === 'JZZYD') return restartAt(transferPoint, { outId })
  return restartAt(sale, link.outStatus === '15' ? { outId, nochange: 1 } : { outId })
}

/** Opens the page of a link's type; a type without a page opens nothing. Gives a message when the record refuses. */
async function goTo(link: PageQuery, record: Promise<unknown>): Promise<string | undefined> {
  const { orderId, userId, dId } = link
  const ownId = globalData.loginUserSysPlatform?.user.userId
  switch (link.urlType) {
    case '1':
      restartAt('/sfa/pages/orderTrack/orderDetail', { orderId, type: 'ps' })
      return
    case '2':
      restartAt('/sfa/pages/afterSales/afterSalesDet', { sfaAfterSaleOrderId: link.sfaAfterSaleOrderId })
      return
    case '3':
      oldBatteryOrder(link)
      return
    case '5':
      if (link.userType === 'FWS') {
        globalData.detuserId = ownId
        restartAt('/jsIndex/pages/zdsList/zdsSH', { onlysee: true, fwsbj: true })
      } else restartAt('/pages/login/regtext', { nopass: true, baseUserInfo: ownId, zdsbj: true })
      return
    case '6': {
      globalData.detuserId = userId
      const reply = await requests.doPostRecycle<BaseUserRecord>('appUserService/queryBaseUserInfoById', { userId })
      if (!accepted(reply)) return messageOf(reply)
      if (sameCode(reply.data?.userAuditStatus, 1)) restartAt('/jsIndex/pages/zdsList/zdsSH', { userId })
      else restartAt('/cloud/pages/zdsList/zdsDet', { status: link.userAuditStatus, userId })
      return
    }
    case '7': {
      await record
      const userRecordNo = globalData.baseUserInfo?.userRecordNo
      const reply = await requests.doGiftRequest('userIntegralService/checkOrder', { userRecordNo, dId }, 'GET')
      if (isOneOf(reply.status, 500)) {
        showToast(messageOf(reply))
        setTimeout(() => restartAt(entryPage), 1000)
      } else if (!accepted(reply)) return messageOf(reply)
      else if (sameCode(reply.data?.urlType, 7))
        restartAt('/cloud/pages/DistributionList/Distrlidet', { dId, zdPhone: link.zdPhone })
      else if (sameCode(reply.data?.urlType, 8)) restartAt('/cloud/pages/rescueList/rescueDet', { dId })
      return
    }
    case '9':
      restartAt('/qualityBattery/pages/orderDetail', { type: 'orderTest', orderNo: link.orderNo })
      return
    case '10': {
      const { userid, dealerStatus, dealerid } = link
      const query = writeQuery({ userid, userType: 1, dId, dealerStatus, dealerid })
      globalData.noteDetailUrl = `${addresses.serverUrl}app/delivery/delivery.c.sh.jxs.detail.jsp?${query}`
      restartAt('/sfa/pages/note/noteH5')
      return
    }
    case '12': {
      const { jointNo } = link
      const reply = await requests.doPostSfa('jointPolicy/getJointPolicyOrderInfo', { jointNo })
      if (!sameCode(reply.data?.code, 0)) return messageOf(reply) || reply.data?.msg
      const detects = sameCode(reply.data.body?.jointStatus, 1)
      restartAt(`/cloud/pages/joint-guarantee/${detects ? 'detection' : 'orderDetail'}`, { jointNo, home: 'no' })
      return
    }
    case '13':
      restartAt(landingPage)
  }
}
