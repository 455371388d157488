import { settings } from '@/app/settings'
import { globalData } from '@/app/globalData'
import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { requests, type Fields } from '@/common/requests/backend'
import { anyDataOf, listIn, pageOf, type Maybe } from '@/common/requests/reply'
import { exact } from '@/common/values/numbers'
import { companyId, ownCompanyId, ownUserId, recyclingUserId } from '@/common/session/recyclingAccount'
import type { RecyclerCenterInfo, RecyclerOrder, RecyclerOrderDetail } from './records'
import { isIn, type RecyclerOrderAction, type Viewer } from './states'

const ordersService = <Data>(operation: string, fields: Fields) =>
  requests.sale<Data>(`/couponService/${operation}`, fields)

interface OrderQuestion {
  /** A `RecyclerOrderFilter`. */
  brStatus: number
  /** The other party's name or an order number. */
  orderKeyWord: string
}

export async function readOrders(viewer: Viewer, question: OrderQuestion, page: number, limit: number) {
  const { brStatus, orderKeyWord } = question
  const whose =
    viewer === 'dealer'
      ? { dealerId: companyId(), contactInfo: orderKeyWord }
      : { batteryUserId: recyclingUserId(), supplierInfo: orderKeyWord }
  const fields = { ...whose, brStatus, page, limit }
  return pageOf(await ordersService<RecyclerOrder[]>('querySaleDealerBatteryRecyclerOrderList', fields))
}

type DetailReply = { [Name in keyof RecyclerOrderDetail]?: Maybe<RecyclerOrderDetail[Name]> }

/** Nothing without an order that has a state. */
export async function readOrder(orderId: string | number): Promise<RecyclerOrderDetail | undefined> {
  const reply = await ordersService<DetailReply>('querySaleDealerBatteryRecyclerOrderDetail', { type: 1, orderId })
  const { order, goodsList, payInfo } = anyDataOf(reply) ?? {}
  if (order && order.brStatus) return { order, goodsList: listIn(goodsList), payInfo: payInfo || {} }
}

/** What factories may yet pay on the viewer's behalf, in yuan. It can be below 0. */
export async function readCredit(viewer: Viewer) {
  const whose =
    viewer === 'dealer' ? { type: 'jxs', batteryUserId: companyId() } : { type: '', batteryUserId: recyclingUserId() }
  const centre = anyDataOf(await ordersService<RecyclerCenterInfo>('querySaleDealerRecyclerCenterInfo', whose))
  return centre && exact(centre.creditCanUse).toNumber()
}

/** The states that an order reaches only by way of each step. An order without a factory part may be done at once. */
const reached = { cancle: ['cancelled'], nopass: ['refused'], pass: ['toPay', 'done'] } as const

export const longestReason = 255

/** An order as its user saw it. */
export type ShownOrder = Pick<RecyclerOrder, 'brOrderId' | 'brStatus'>

const step = (type: RecyclerOrderAction, shown: ShownOrder, reason: string, fields: () => Fields): Change => ({
  record: changedRecord({
    name: `recycler order ${shown.brOrderId}`,
    // The code by text message is another one each time.
    entered: { reason },
    async read() {
      const found = await readOrder(shown.brOrderId)
      return found && { brStatus: found.order.brStatus }
    },
    shown: { brStatus: shown.brStatus },
    isDone: now => isIn(now, ...reached[type]),
  }),
  send: () =>
    ordersService('updateSaleDealerBatteryRecyclerOrderInfo', {
      type,
      orderId: shown.brOrderId,
      ...fields(),
      reason: [...reason].slice(0, longestReason).join(''),
    }),
})

const reviewer = () => ({ dealerId: ownCompanyId(), userTrueName: globalData.recyclingAccount?.userTrueName })

export const cancelOrder = (order: ShownOrder, reason: string) =>
  step('cancle', order, reason, () => ({ batteryUserId: ownUserId() }))

export const refuseOrder = (order: ShownOrder, reason: string) => step('nopass', order, reason, reviewer)

export const passOrder = (order: ShownOrder, reason: string, verifyCode: string) =>
  step('pass', order, reason, () => ({ ...reviewer(), operationType: 'xcx', verifyCode }))

/** The picture of a factory's payment. */
export const voucherAddress = (path: string) => `${settings.recycleBase}upload/${path}`
