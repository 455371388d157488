import { globalData } from '@/app/globalData'
import type { Change } from '@/common/records/action'
import { addresses, requests, type Fields } from '@/common/requests/backend'
import { dataOf, listIn, pageOf, type Maybe } from '@/common/requests/reply'
import { companyId, ownCompanyId, ownUserId, recyclingUserId } from '../account'
import type { RecyclerCenterInfo, RecyclerOrder, RecyclerOrderDetail } from './records'
import { isIn, type RecyclerOrderAction, type Viewer } from './states'

const ordersService = <Data>(operation: string, fields: Fields) =>
  requests.doPostSale<Data>(`/couponService/${operation}`, fields)

export interface OrderQuestion {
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
export async function readOrder(orderId: string): Promise<RecyclerOrderDetail | undefined> {
  const reply = await ordersService<DetailReply>('querySaleDealerBatteryRecyclerOrderDetail', { type: 1, orderId })
  const { order, goodsList, payInfo } = dataOf(reply) ?? {}
  if (order && order.brStatus) return { order, goodsList: listIn(goodsList), payInfo: payInfo || {} }
}

const creditPath = 'couponService/querySaleDealerRecyclerCenterInfo'

const askCredit = async (path: string, fields: Fields) =>
  dataOf(await requests.doPostSale<RecyclerCenterInfo>(path, fields))

const asDealer = () => ({ type: 'jxs', batteryUserId: companyId() })

/** The recycler's available credit, for the order form and its pay way. */
export const readRecyclerCredit = () => askCredit(creditPath, { batteryUserId: recyclingUserId() })

/** The credit that the account centre shows. */
export const readUnitCredit = (viewer: Viewer) =>
  askCredit(creditPath, viewer === 'dealer' ? asDealer() : { type: '', batteryUserId: recyclingUserId() })

/** The credit beside an order under review. */
export const readDealerCredit = () => askCredit(`/${creditPath}`, asDealer())

/** The states that an order reaches only by way of each step. An order without a factory part may be done at once. */
const reached = { cancle: ['cancelled'], nopass: ['refused'], pass: ['toPay', 'done'] } as const

export const longestReason = 255

const step = (type: RecyclerOrderAction, orderId: string, reason: string, fields: () => Fields): Change => ({
  // A second try with another code, or with the reason in other words, is still the same step.
  key: ['recycler order', orderId, type],
  send: () =>
    ordersService('updateSaleDealerBatteryRecyclerOrderInfo', {
      type,
      orderId,
      ...fields(),
      reason: [...reason].slice(0, longestReason).join(''),
    }),
  isDone: async () => isIn((await readOrder(orderId))?.order ?? {}, ...reached[type]),
})

const reviewer = () => ({ dealerId: ownCompanyId(), userTrueName: globalData.userList?.userTrueName })

export const cancelOrder = (orderId: string, reason: string) =>
  step('cancle', orderId, reason, () => ({ batteryUserId: ownUserId() }))

export const refuseOrder = (orderId: string, reason: string) => step('nopass', orderId, reason, reviewer)

export const passOrder = (orderId: string, reason: string, verifyCode: string) =>
  step('pass', orderId, reason, () => ({ ...reviewer(), operationType: 'xcx', verifyCode }))

/** The picture of a factory's payment. */
export const voucherAddress = (path: string) => `${addresses.recycleImgServerUrl}upload/${path}`
