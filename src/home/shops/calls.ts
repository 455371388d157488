import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { patient, requests } from '@/common/requests/backend'
import { isSet, sameCode, splitCodes } from '@/common/values/codes'
import { readDictionary } from '@/common/requests/dictionary'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { sessionUser, neededUserId } from '@/common/session/current'
import { fieldsOf, type ShopQuestion } from './filters'
import type { CrossAreaShop, SecondTierProvider, OwnShopRow, ShopRow } from './records'

const ownId = () => sessionUser()?.userId

/** A search that finds nobody may still answer with a record. */
const named = <Shop extends ShopRow>(shop?: Shop) => (shop?.user_id ? shop : undefined)

// The provider's own shops.

/** @param onBehalf only those for whom batteries can be ordered */
export const readOwnShops = async ({ userClass, ...question }: ShopQuestion, onBehalf: boolean) =>
  rowsOf(
    await requests.recycling<OwnShopRow[]>('appUserService/queryZdsListByApp', {
      operationUserId: ownId(),
      userType: 'ZDS',
      ...fieldsOf(question),
      ...(Boolean(userClass) && { userClass }),
      ...(onBehalf && { userStatus: 1, userBusiness: 'XDXS' }),
    }),
  )

/** Shops without a superior provider. */
export const readLostShops = async () =>
  rowsOf(await requests.recycling<CrossAreaShop[]>('appUserService/queryDjhZdsListByApp', { operationUserId: ownId() }))

/** The user's accepted filings in the shop programme. */
export const readFilings = async () =>
  rowsOf(
    await requests.recycling<unknown[]>('/ydUserService/queryYdList', { ydVlmUserId: ownId(), ydStatus: 11 }, patient),
  )

/** The provinces that take no more shops. */
export async function readClosedProvinces() {
  const [first] = await readDictionary('FWS_ADD_ZDSLIST')
  return splitCodes(first?.dName).filter(Boolean)
}

// A dealer's second tier.

export const readSecondTier = async (key = '') =>
  rowsOf(
    await requests.recycling<SecondTierProvider[]>('appOrderService/queryEPfwsList', { userId: ownId(), key }, patient),
  )

/** The provider with this code or phone number. */
export const readProviderByKey = async (key: string) =>
  named(
    dataOf(
      await requests.recycling<SecondTierProvider>('appOrderService/queryEPfws', { userId: ownId(), key }, patient),
    ),
  )

export const addSecondTier = (providerId: string): Change => ({
  record: changedRecord({
    name: `second tier ${providerId}`,
    entered: 'nothing',
    read: async () => ({ isAdded: (await readSecondTier()).some(({ user_id }) => sameCode(user_id, providerId)) }),
    isDone: now => now.isAdded,
  }),
  send: () => requests.recycling('appOrderService/addEPfws', { userId: neededUserId(), userId1: providerId }, patient),
})

// The provider's links to shops outside its own area.

export const readLinks = async (which: { searchKey: string } | { userId: string }) =>
  rowsOf(
    await requests.recycling<CrossAreaShop[]>('/multiAreaService/queryMultiAreaZds', {
      pUserId: ownId(),
      ...which,
    }),
  )

/** Asked without a shop, the service would give the links to all of them. */
export const readLink = async (userId: string): Promise<CrossAreaShop | undefined> =>
  userId ? (await readLinks({ userId }))[0] : undefined

export async function readShopByPhone(phone: string) {
  const fields = { pUserId: ownId(), phone }
  return named(dataOf(await requests.recycling<CrossAreaShop>('multiAreaService/queryBaseUserInfoByPhone', fields)))
}

const inOrder = (brands?: string) => splitCodes(brands).sort().join()

/** What adding and deleting a link depend on. */
const linkRecord = (userId: string) => ({
  name: `area link ${userId}`,
  async read() {
    const { id, multiAreaBrand, auth_audit_status }: Partial<CrossAreaShop> = (await readLink(userId)) ?? {}
    return { id: isSet(id) ? id : '', brands: inOrder(multiAreaBrand), isLithium: sameCode(auth_audit_status, 1) }
  },
})

/** For a shop that has no link yet. */
export const addLink = (userId: string, multiAreaBrand: string): Change => ({
  record: changedRecord({
    ...linkRecord(userId),
    entered: { multiAreaBrand },
    shown: { id: '' },
    isDone: ({ brands }) => brands === inOrder(multiAreaBrand),
  }),
  send: () =>
    requests.recycling('/multiAreaService/saveMultiArea', { userId, pUserId: neededUserId(), multiAreaBrand }),
})

/** All brands go out: those that a colleague has added since would be gone. */
export const changeLink = (
  userId: string,
  { id, multiAreaBrand: linked }: CrossAreaShop,
  multiAreaBrand: string,
): Change => ({
  record: changedRecord({
    ...linkRecord(userId),
    entered: { multiAreaBrand },
    shown: { id, brands: inOrder(linked) },
    isDone: ({ brands }) => brands === inOrder(multiAreaBrand),
  }),
  send: () =>
    requests.recycling('multiAreaService/saveMultiArea', { userId, pUserId: neededUserId(), multiAreaBrand, id }),
})

/** A shop that has become one for lithium batteries stays linked. */
export const deleteLink = (userId: string, { id }: CrossAreaShop): Change => ({
  record: changedRecord({
    ...linkRecord(userId),
    entered: 'nothing',
    shown: { id, isLithium: false },
    isDone: now => !isSet(now.id),
  }),
  send: () => requests.recycling('multiAreaService/delectMultiArea', { id }),
})
