import { showToast } from '@/app/ui'
import type { Change } from '@/common/records/action'
import { callOrderServer } from '@/common/requests/backend'
import { isOneOf, sameCode } from '@/common/values/codes'
import { quietly } from '@/common/requests/quietly'
import { dataOf, listIn, rowsOf } from '@/common/requests/reply'
import { jobCaller } from '@/cloud/jobs/caller'
import { callJobs, changeJob, maybeDone, readHolder } from '@/cloud/jobs/calls'
import type { DistributeOrderDetail, JobHolder, JobReceiver } from '@/cloud/jobs/records'

export interface Person {
  userId: string
  userTrueName?: string
  userMobile?: string
  userImgId?: string | number
  userStatus?: string | number
  /** What the person is doing now. */
  statusStr?: string
  /** The person has refused this job before. */
  hasRefused?: boolean
}

export interface SubProvider {
  dId: string
  dShopName: string
  dContactName?: string
  dContactMobile?: string
  d_level?: string | number
}

/** An order as the order service keeps it for its distribution. */
interface DistributedOrder {
  orderdto?: { orderNo?: string }
  orderGoods?: { orderCarMatchGoodsSku?: string }[]
  tradeDistribute?: DistributeOrderDetail['tradeDistributeInfo']
  delivery?: JobReceiver & { orderDeliveryId?: string }
  settlementTemplateId?: string
}

const dealers = 'dealer.frame.dealer'
const orders = 'order.base.service'

export const readPerson = async (userId: string) =>
  dataOf(await callOrderServer<Person>('auto.frame.base', 'getBaseUserByUserId', { userId }))

async function readRefusers(dId: string) {
  const fields = { dId, detailHandle: '员工拒绝服务' }
  const reply = await callJobs<{ toDistributeUserId: string }[]>('dealerRefusedOrderList', fields)
  return rowsOf(reply).map(refusal => refusal.toDistributeUserId)
}

/** The staff that can be given a job. */
export async function readStaff(uPid: string, userName: string, dId: string): Promise<Person[]> {
  const [staff, refusers = []] = await Promise.all([
    callOrderServer<Person[]>(dealers, 'getNetWorkUserListByPidNoPage', { uPid, userName }),
    quietly(readRefusers(dId)),
  ])
  return rowsOf(staff)
    .filter(({ userStatus }) => parseInt(String(userStatus)) > -1)
    .map(person => ({ ...person, hasRefused: isOneOf(person.userId, ...refusers) }))
}

export const readSubProviders = async (dPid: string, searchValue: string) =>
  rowsOf(await callOrderServer<SubProvider[]>(dealers, 'queryDealerListBydPid', { dPid, searchValue, type: 1 }))

/** That the taker has the job proves a hand-over only if it is known that it didn't have it before. */
function evidence(dId: string, before: JobHolder | undefined, hasIt: (job: JobHolder) => boolean) {
  const heldBefore = !before || hasIt(before)
  return {
    isDone: async () => hasIt((await readHolder(dId)) ?? {}),
    heldBefore,
    maybeDone: heldBefore ? maybeDone : undefined,
  }
}

export const assignJob = (dId: string, before: JobHolder | undefined, { userId }: Person): Change => ({
  key: ['dealerDistributeOrder', dId, userId],
  send: () =>
    changeJob('dealerDistributeOrder', {
      dIds: dId,
      userType: 1,
      action: 'distributeUser',
      distributeUserId: userId,
      dOptSystem: 2,
    }),
  ...evidence(dId, before, job => sameCode(job.dTransferStatus, 2) && sameCode(job.dDistributeUserId, userId)),
})

/** A provider of this level gets the whole order anew instead of the job. */
const orderLevel = 13

export function transferJob(dId: string, orderId: string, before: JobHolder | undefined, shop: SubProvider): Change {
  const transfer = () => changeJob('dealerTransferOrder', { dIds: dId, userType: 1, transferDealerId: shop.dId })
  return {
    key: ['transfer', dId, shop.dId],
    ...(sameCode(shop.d_level, orderLevel) ? redistribute(orderId, shop) : { send: transfer }),
    ...evidence(dId, before, job => sameCode(job.dSubDealerId, shop.dId)),
  }
}

/** Sends a whole order out again, to another shop. */
function redistribute(orderId: string, shop: SubProvider) {
  let order: DistributedOrder = {}
  return {
    async before() {
      order =
        dataOf(await callOrderServer<DistributedOrder>(orders, 'queryTradeOrderByOrderIdForDistribute', { orderId })) ??
        {}
      const isWhole = Boolean(order.orderdto && order.delivery)
      if (!isWhole) showToast('没有查询到订单信息')
      return isWhole
    },
    send() {
      const { orderdto, orderGoods, tradeDistribute, delivery = {}, settlementTemplateId } = order
      return callOrderServer(orders, 'doTradeDistribute', {
        orderDeliveryId: delivery.orderDeliveryId,
        receiverName: delivery.receiverName,
        receiverMobile: delivery.receiverMobile,
        receiverState: delivery.receiverState,
        receiverCity: delivery.receiverCity,
        receiverDistrict: delivery.receiverDistrict,
        receiverAddress: delivery.receiverAddress,
        dealerId: shop.dId,
        orderNo: orderdto?.orderNo,
        dShopName: shop.dShopName,
        userId: jobCaller().userId,
        dShipPrice: tradeDistribute?.dShipPrice,
        dShipType: tradeDistribute?.dExt1,
        dShipPriceRmk: tradeDistribute?.dExt6,
        skuPerPriceArr: listIn(orderGoods).map(({ orderCarMatchGoodsSku }) => ({ sku: orderCarMatchGoodsSku })),
        settlementTemplateId,
        orderId,
        receiverLat: delivery.receiverLat,
        receiverLng: delivery.receiverLng,
      })
    },
  }
}
