import type { Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { isSet } from '@/common/values/codes'
import { locate, type CurrentPlace } from '@/common/forms/place'
import { dataOf, pageOf, rowsOf } from '@/common/requests/reply'
import type { PurchaseOrder } from '@/home/shopProfile/purchases'
import { ownDealerId, ownUserId } from '../cart/buyer'
import { readCustomer } from '../customers/calls'
import { cleaned, salesText } from '../customers/texts'
import type { VisitFields } from './entries'
import { isFinished, type StoreVisitRecord } from './records'
import { timedRow, visitRow } from './rows'

export interface VisitQuestion {
  cusInfo: string
  dealerType: string
  visitDateStart: string
  visitDateEnd: string
}

/** Without a rep nothing is asked: the backend could take that for everybody's visits. */
async function askVisits(userId: string | number, fields: object) {
  if (!userId) return { rows: [], total: 0 }
  return pageOf(await requests.doPostSfa<Record<string, unknown>[]>('visit/queryVisitList', { userId, ...fields }))
}

export async function readVisitPage(question: VisitQuestion, page: number, limit: number) {
  const { rows, total } = await askVisits(ownUserId(), { ...question, type: '1', page, limit })
  return { rows: rows.map(visitRow), total }
}

export const readAllVisits = async (question: VisitQuestion) =>
  (await askVisits(ownUserId(), { ...question, type: '1' })).rows.map(timedRow)

/** The rep's visits to one customer. Here alone `userId` is the rep's record id. */
export const readCustomerVisits = async (dealerId: string) =>
  (await askVisits(ownDealerId(), { dealerId, type: '2' })).rows.map(visitRow)

/** The rep's visits that are not signed out. */
export const readOpenVisits = async () =>
  rowsOf(
    await requests.doPostSfa<{ dealerId: string | number }[]>('/visit/haveNotSingOutVistInfo', {
      managerId: ownDealerId(),
    }),
  )

export async function readVisit(visitId: string) {
  const record = dataOf(await requests.doPostSfa<StoreVisitRecord>('/visit/visitDetail', { visitId }))
  return record && cleaned(record)
}

export async function readVisitOrders(dealerId: string, visitId: string) {
  const fields = { managerId: ownDealerId(), dealerId, visitId }
  return rowsOf(await requests.doPostSfa<PurchaseOrder[]>('/order/orderListVLM', fields)).map(cleaned)
}

interface VisitIds {
  dealerId: string
  /** Empty before the sign-in. */
  visitId: string
}

interface Stored {
  visitId?: string | number
}

/** Sign-in, save and sign-out are one endpoint; the status fields tell them apart. */
const store = (ids: VisitIds, fields: object) =>
  requests.doPostSfa<Stored>('/visit/addVisitList', {
    ...ids,
    managerId: needed(ownDealerId()),
    userId: needed(ownUserId()),
    ...fields,
  })

export const noShopPosition = '未获取到该门店定位信息，请维护完整客户定位后，再进行拜访操作'

/** @param found takes the visit's id when only the customer's record has shown the sign-in */
export function signIn(dealerId: string, fields: VisitFields, found: (visitId: string) => void): Change<Stored> {
  const { dealerBrand, recoverPrice, decoratePics } = fields
  let place: CurrentPlace | undefined
  return {
    key: ['sign in', dealerId],
    before: async () => Boolean((place = await locate())),
    send: () =>
      store(
        { dealerId, visitId: '' },
        {
          visitSignInStatus: '1',
          visitSignInLat: place?.latitude,
          visitSignInLng: place?.longitude,
          visitSignInAddr: place?.address,
          dealerBrand,
          recoverPrice,
          decoratePics,
        },
      ),
    async isDone() {
      const visitId = (await readCustomer(dealerId))?.visitId
      if (isSet(visitId)) found(salesText(visitId))
      return isSet(visitId)
    },
  }
}

export const saveVisit = (ids: VisitIds, fields: VisitFields): Change => ({ send: () => store(ids, fields) })

/** Whether the backend finds the place near enough to the shop. */
export async function isInDistance(dealerId: string, { latitude, longitude }: CurrentPlace) {
  const fields = { visitSignOutLat: latitude, visitSignOutLng: longitude, dealerId }
  return String(dataOf(await requests.doPostSfa<boolean>('/visit/isInDistance', fields))) === 'true'
}

export const signOut = (ids: VisitIds, fields: VisitFields, place: CurrentPlace): Change => ({
  key: ['sign out', ids.visitId],
  send: () =>
    store(ids, {
      visitSignOutStatus: '1',
      visitSignOutLat: place.latitude,
      visitSignOutLng: place.longitude,
      visitSignoUTAddr: place.address,
      ...fields,
    }),
  isDone: async () => isFinished(await readVisit(ids.visitId)),
})
