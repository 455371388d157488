import type { Change } from '@/common/records/action'
import { addresses, requests, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { monthRange } from '@/common/values/dates'
import { askQuietly, quietly } from '@/common/requests/quietly'
import { dataOf, pageOf, rowsOf } from '@/common/requests/reply'
import { chooseUser } from '@/common/session/calls'
import { sessionUser, updateLoginReply } from '@/common/session/current'
import type { AuthorisedShopRow, InstalmentMerchant, InstalmentOrder, InstalmentRateInfo } from './records'

const ownId = () => sessionUser()?.userId

/** The user's merchant record. Whoever has none has not applied. */
export const readMerchant = async (): Promise<InstalmentMerchant> =>
  dataOf(
    await requests.doPost3<InstalmentMerchant>('appBtService/findBaseUserBtInfoByUserId', { userId: ownId() }),
  ) ?? { applyStatus: 1 }

/** Tells that the user signs up now; the sign-up itself takes place outside the app. */
export const applyOpenJdBt = () => void askQuietly(requests.doPost3('appBtService/applyOpenJdBt', { userId: ownId() }))

/** Notes that the user has seen the guide, and takes over the flag by which the log-in knows it. */
export async function saveCheckLbtk() {
  const userId = ownId()
  if (!userId) return
  await askQuietly(requests.doPost3('userService/saveCheckLbtk', { user_id: userId, type: '京东白条引导界面' }))
  const session = await quietly(chooseUser(userId))
  if (session) updateLoginReply(reply => ({ ...reply, jdbtFlag: session.jdbtFlag }))
}

export const readRates = async (sku: string | undefined) =>
  dataOf(await requests.doPost3<InstalmentRateInfo>('appBtService/findBtOrderInterestRate', { sku }))

/** The new order stands one level deeper than elsewhere. */
export const createOrder = (fields: Fields) =>
  requests.doPost3<{ data?: InstalmentOrder | '' | null }>('appBtService/createOrder', fields)

export const findPayState = async (orderId: string | number) =>
  dataOf(await requests.doPost3<InstalmentOrder>('appBtService/findPayState', { orderId }))

const findBtOrderPage = (fields: Fields) => requests.doPost3<InstalmentOrder[]>('appBtService/findBtOrderPage', fields)

export const readOrder = async (orderId: string | undefined) =>
  orderId ? rowsOf(await findBtOrderPage({ orderId })).at(0) : undefined

/** A month's orders: all that are settled with the user, or those that leave the user's authorised shop. */
export async function readOrders(
  { month, orderStatus, sqzds }: { month: string; orderStatus?: number; sqzds: boolean },
  page: number,
  limit: number,
) {
  const [first, last] = monthRange(month) ?? []
  return pageOf(
    await findBtOrderPage({
      orderTimeStart: `${first} 00:00:00`,
      orderTimeEnd: `${last} 23:59:59`,
      ...(orderStatus !== undefined && { orderStatus }),
      page,
      limit,
      [sqzds ? 'ckUserId' : 'userId']: ownId(),
    }),
  )
}

/** The payment code of an order that waits for its payment, drawn by the backend. */
export const payCodeOf = (orderNo = '') =>
  `${addresses.recycleServerUrl}appBtService/findOrderPayUrl?orderNo=${encodeURIComponent(orderNo)}`

export const closeOrder = ({ orderId, userId }: InstalmentOrder): Change => ({
  key: ['closeOrder', orderId],
  send: () => requests.doPost3('appBtService/closeOrder', { orderId, operateUser: userId }),
  isDone: async () => sameCode((await readOrder(String(orderId)))?.orderStatus, 2),
})

export const shopStates = { authorised: 2, others: 1 }

/** All shops of the provider that may sell on its account, or all that may not. */
export const readShops = async ({ status, recordInfo }: { status: number; recordInfo: string }) =>
  rowsOf(
    await requests.doPost3<AuthorisedShopRow[]>('appBtService/queryBtSqUserList', {
      userId: ownId(),
      status,
      recordInfo,
    }),
  )

const isAmong = async (status: number, shop: AuthorisedShopRow) =>
  (await readShops({ status, recordInfo: '' })).some(({ user_id }) => sameCode(user_id, shop.user_id))

export const addBtSqUser = (shop: AuthorisedShopRow): Change => ({
  key: ['addBtSqUser', shop.user_id],
  send: () => requests.doPost3('appBtService/addBtSqUser', { userId: shop.user_id, addUserId: ownId() }),
  isDone: () => isAmong(shopStates.authorised, shop),
})

export const qxBtSqUser = (shop: AuthorisedShopRow): Change => ({
  key: ['qxBtSqUser', shop.id],
  send: () => requests.doPost3('appBtService/qxBtSqUser', { id: shop.id }),
  isDone: () => isAmong(shopStates.others, shop),
})
