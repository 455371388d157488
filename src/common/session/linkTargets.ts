import { settings } from '@/app/settings'
import { globalData } from '@/app/globalData'
import { writeQuery, type PageAddress, type PageQuery } from '@/app/registry'
import type { QueryValues } from '@/app/stack'
import { callSales, requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { openedUserId, readMaster } from '@/common/trade/masterRecord'
import { buyerPage, sellerPage } from '@/common/navigation/outOrderPages'
import { codeOf, dataOf, Refusal } from '@/common/requests/reply'
import { webAddress } from '@/common/requests/webPage'
import type { BaseUserRecord } from './records'

/** A page with its query; some links have none. */
export type Goal = [page: PageAddress, query?: QueryValues] | undefined

/** Who follows a link. */
interface Reader {
  userType?: string
  /** Its master record; only some links wait for it. */
  record(): Promise<Pick<BaseUserRecord, 'userRecordNo'> | undefined>
}

/** The job that a link names is gone, or is not the reader's. */
export class JobRefusal extends Refusal {}

/** The old-battery order of a link, by the type of its reader. */
function oldBatteryOrder(link: PageQuery, { userType }: Reader): Goal {
  if (userType === 'FWS') return buyerPage(link, sameCode(globalData.loginReply?.userIsJzzyd, 1))
  if (userType === 'ZDS') return sellerPage(link)
}

/** Whether a job of the order cloud is a delivery or a rescue; the backend asks for the user's record number. */
async function cloudJob({ dId, zdPhone }: PageQuery, reader: Reader): Promise<Goal> {
  const checked = await reader.record()
  if (!checked) return
  const { userRecordNo } = checked
  const reply = await requests.recycling<{ urlType?: number | string }>(
    'userIntegralService/checkOrder',
    { userRecordNo, dId },
    { verb: 'GET' },
  )
  if (sameCode(codeOf(reply), 500)) throw new JobRefusal(reply)
  const urlType = dataOf(reply)?.urlType
  if (sameCode(urlType, 7)) return ['/cloud/pages/DistributionList/Distrlidet', { dId, zdPhone }]
  if (sameCode(urlType, 8)) return ['/cloud/pages/rescueList/rescueDet', { dId }]
}

const own = () => globalData.loginReply?.user.userId

function ownRecord({ userType }: PageQuery): Goal {
  if (userType !== 'FWS') return ['/pages/login/regtext', { nopass: true, baseUserInfo: own(), zdsbj: true }]
  openedUserId.set(own())
  return ['/jsIndex/pages/zdsList/zdsSH', { onlysee: true, fwsbj: true }]
}

async function audit({ userId, userAuditStatus: status }: PageQuery): Promise<Goal> {
  openedUserId.set(userId)
  const passes = sameCode((await readMaster(userId))?.userAuditStatus, 1)
  return passes ? ['/jsIndex/pages/zdsList/zdsSH', { userId }] : ['/cloud/pages/zdsList/zdsDet', { status, userId }]
}

function deliveryWebPage({ userid, dId, dealerStatus, dealerid }: PageQuery): Goal {
  const query = writeQuery({ userid, userType: 1, dId, dealerStatus, dealerid })
  webAddress.set(`${settings.orderBase}app/delivery/delivery.c.sh.jxs.detail.jsp?${query}`)
  return ['/sfa/pages/note/noteH5']
}

async function jointWarranty({ jointNo }: PageQuery): Promise<Goal> {
  const reply = await callSales<{ jointStatus?: number | string }>('jointPolicy/getJointPolicyOrderInfo', { jointNo })
  // Status 200 without a code says nothing of the order.
  if (!sameCode(codeOf(reply), 0)) throw new Refusal(reply)
  const detects = sameCode(dataOf(reply)?.jointStatus, 1)
  return [`/cloud/pages/joint-guarantee/${detects ? 'detection' : 'orderDetail'}`, { jointNo }]
}

/** By `urlType`. Links of type 4 and 8 lead nowhere. */
export const linkGoals = new Map<string, (link: PageQuery, reader: Reader) => Goal | Promise<Goal>>([
  ['1', ({ orderId }) => ['/sfa/pages/orderTrack/orderDetail', { orderId, type: 'ps' }]],
  ['2', ({ sfaAfterSaleOrderId }) => ['/sfa/pages/afterSales/afterSalesDet', { sfaAfterSaleOrderId }]],
  ['3', oldBatteryOrder],
  ['5', ownRecord],
  ['6', audit],
  ['7', cloudJob],
  ['9', ({ orderNo }) => ['/qualityBattery/pages/orderDetail', { type: 'orderTest', orderNo }]],
  ['10', deliveryWebPage],
  ['12', jointWarranty],
])

/** Where a link from outside or of a message leads. Throws when a look-up was refused or lost. */
export const goalOf = async (link: PageQuery, reader: Reader): Promise<Goal> =>
  linkGoals.get(link.urlType)?.(link, reader)
