import { settings } from '@/app/settings'
import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { removedRow } from '@/common/records/removedRow'
import { patient, requests, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { monthRange } from '@/common/values/dates'
import { askQuietly, quietly } from '@/common/requests/quietly'
import { dataOf, pageOf, rowsOf } from '@/common/requests/reply'
import { chooseUser } from '@/common/session/calls'
import { neededUserId, sessionUser, updateLoginReply } from '@/common/session/current'
import type { ProviderShopRow, InstalmentMerchant, InstalmentOrder, InstalmentRates } from './records'

/** The user's merchant record. Whoever has none has not applied. */
export const readMerchant = async (): Promise<InstalmentMerchant> =>
  dataOf(
    await requests.recycling<InstalmentMerchant>(
      'appBtService/findBaseUserBtInfoByUserId',
      { userId: neededUserId() },
      patient,
    ),
  ) ?? { applyStatus: 1 }

/** Tells that the user signs up now; the sign-up itself takes place outside the app. */
export const reportSignUp = () =>
  void askQuietly(requests.recycling('appBtService/applyOpenJdBt', { userId: neededUserId() }, patient))

/** Notes that the user has seen the guide, and takes over the flag by which the log-in knows it. */
export async function markGuideSeen() {
  const userId = sessionUser()?.userId
  if (!userId) return
  await askQuietly(
    requests.recycling('userService/saveCheckLbtk', { user_id: userId, type: '京东白条引导界面' }, patient),
  )
  const session = await quietly(chooseUser(userId))
  if (session) updateLoginReply(reply => ({ ...reply, jdbtFlag: session.jdbtFlag }))
}

export const readRates = async (sku: string | undefined) =>
  dataOf(await requests.recycling<InstalmentRates>('appBtService/findBtOrderInterestRate', { sku }, patient))

/** The new order stands one level deeper than elsewhere. */
export const createOrder = (fields: Fields) =>
  requests.recycling<{ data?: InstalmentOrder | '' | null }>('appBtService/createOrder', fields, patient)

export const readPayment = async (orderId: string | number) =>
  dataOf(await requests.recycling<InstalmentOrder>('appBtService/findPayState', { orderId }, patient))

const askOrders = (fields: Fields) =>
  requests.recycling<InstalmentOrder[]>('appBtService/findBtOrderPage', fields, patient)

export const readOrder = async (orderId: InstalmentOrder['orderId']) =>
  orderId ? rowsOf(await askOrders({ orderId })).at(0) : undefined

/** A month's orders: all that are settled with the user, or those that leave the user's authorised shop. */
export async function readOrders(
  { month, orderStatus, authorised }: { month: string; orderStatus?: number; authorised: boolean },
  page: number,
  limit: number,
) {
  const [first, last] = monthRange(month) ?? []
  return pageOf(
    await askOrders({
      orderTimeStart: `${first} 00:00:00`,
      orderTimeEnd: `${last} 23:59:59`,
      ...(orderStatus !== undefined && { orderStatus }),
      page,
      limit,
      [authorised ? 'ckUserId' : 'userId']: neededUserId(),
    }),
  )
}

/** The payment code of an order that waits for its payment, drawn by the backend. */
export const payCodeOf = (orderNo = '') =>
  `${settings.recycleBase}appBtService/findOrderPayUrl?orderNo=${encodeURIComponent(orderNo)}`

export const closeOrder = ({ orderId, userId, orderStatus }: InstalmentOrder): Change => ({
  record: changedRecord({
    name: `instalment order ${orderId}`,
    entered: 'nothing',
    async read() {
      const order = await readOrder(orderId)
      return order && { orderStatus: order.orderStatus }
    },
    shown: { orderStatus },
    isDone: now => sameCode(now.orderStatus, 2),
  }),
  send: () => requests.recycling('appBtService/closeOrder', { orderId, operateUser: userId }, patient),
})

export const shopStates = { authorised: 2, others: 1 }

/** All shops of the provider that may sell on its account, or all that may not. */
export const readShops = async ({ status, recordInfo }: { status: number; recordInfo: string }) =>
  rowsOf(
    await requests.recycling<ProviderShopRow[]>(
      'appBtService/queryBtSqUserList',
      {
        userId: neededUserId(),
        status,
        recordInfo,
      },
      patient,
    ),
  )

const readAuthorised = () => readShops({ status: shopStates.authorised, recordInfo: '' })

/** The shop may then sell on the provider's account. */
export const authoriseShop = ({ user_id: userId }: ProviderShopRow): Change => ({
  record: changedRecord({
    name: `instalment authorisation of ${userId}`,
    entered: 'nothing',
    read: async () => ({ isAuthorised: (await readAuthorised()).some(({ user_id }) => sameCode(user_id, userId)) }),
    shown: { isAuthorised: false },
    isDone: now => now.isAuthorised,
  }),
  send: () => requests.recycling('appBtService/addBtSqUser', { userId, addUserId: neededUserId() }, patient),
})

export const withdrawAuthorisation = ({ id }: ProviderShopRow): Change => ({
  record: removedRow(`instalment authorisation ${id}`, readAuthorised, shop => sameCode(shop.id, id)),
  send: () => requests.recycling('appBtService/qxBtSqUser', { id }, patient),
})
