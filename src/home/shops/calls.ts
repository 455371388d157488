import type { Change } from '@/common/records/action'
import { requests, type Fields } from '@/common/requests/backend'
import { sameCode, splitCodes } from '@/common/values/codes'
import { readDictionary } from '@/common/requests/dictionary'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import type { MultiAreaShop, SecondTierProvider, ShopListRow, ShopRow } from './records'

const ownId = () => sessionUser()?.userId

/** A search that finds nobody may still answer with a record. */
const named = <Shop extends ShopRow>(shop?: Shop) => (shop?.user_id ? shop : undefined)

// The provider's own shops.

/** @param onBehalf only those for whom batteries can be ordered */
export const readOwnShops = async ({ userClass, ...filters }: Fields, onBehalf: boolean) =>
  rowsOf(
    await requests.doPostRecycle<ShopListRow[]>('appUserService/queryZdsListByApp', {
      operationUserId: ownId(),
      userType: 'ZDS',
      ...filters,
      ...(Boolean(userClass) && { userClass }),
      ...(onBehalf && { userStatus: 1, userBusiness: 'XDXS' }),
    }),
  )

/** Shops without a superior provider. */
export const readLostShops = async () =>
  rowsOf(
    await requests.doPostRecycle<MultiAreaShop[]>('appUserService/queryDjhZdsListByApp', { operationUserId: ownId() }),
  )

/** The user's accepted filings in the shop programme. */
export const readFilings = async () =>
  rowsOf(await requests.doPost3<unknown[]>('/ydUserService/queryYdList', { ydVlmUserId: ownId(), ydStatus: 11 }))

/** The provinces that take no more shops. */
export async function readClosedProvinces() {
  const [first] = await readDictionary('FWS_ADD_ZDSLIST')
  return splitCodes(first?.dName).filter(Boolean)
}

// A dealer's second tier.

export const readSecondTier = async (key = '') =>
  rowsOf(await requests.doPost3<SecondTierProvider[]>('appOrderService/queryEPfwsList', { userId: ownId(), key }))

/** The provider with this code or phone number. */
export const readProviderByKey = async (key: string) =>
  named(dataOf(await requests.doPost3<SecondTierProvider>('appOrderService/queryEPfws', { userId: ownId(), key })))

/** @param seen the whole second tier before the change; without it, finding the provider there proves nothing */
export function addSecondTier(userId1: string, seen?: SecondTierProvider[]): Change {
  const isAmong = (providers: SecondTierProvider[]) => providers.some(({ user_id }) => sameCode(user_id, userId1))
  const heldBefore = !seen || isAmong(seen)
  return {
    key: ['addEPfws', userId1],
    send: () => requests.doPost3('appOrderService/addEPfws', { userId: ownId(), userId1 }),
    isDone: async () => isAmong(await readSecondTier()),
    heldBefore,
    maybeDone: heldBefore ? '网络异常，该服务商可能已添加，请刷新列表查看' : undefined,
  }
}

// The provider's links to shops outside its own area.

export const readLinks = async (which: { searchKey: string } | { userId: string }) =>
  rowsOf(
    await requests.doPostRecycle<MultiAreaShop[]>('/multiAreaService/queryMultiAreaZds', {
      pUserId: ownId(),
      ...which,
    }),
  )

/** Asked without a shop, the service would give the links to all of them. */
export const readLink = async (userId: string): Promise<MultiAreaShop | undefined> =>
  userId ? (await readLinks({ userId }))[0] : undefined

export async function readShopByPhone(phone: string) {
  const fields = { pUserId: ownId(), phone }
  return named(dataOf(await requests.doPostRecycle<MultiAreaShop>('multiAreaService/queryBaseUserInfoByPhone', fields)))
}

const inOrder = (brands?: string) => splitCodes(brands).sort().join()
const hasBrands = (link: MultiAreaShop | undefined, brands: string) =>
  link !== undefined && inOrder(link.multiAreaBrand) === inOrder(brands)

/** For a shop that has no link yet. */
export const addLink = (userId: string, multiAreaBrand: string): Change => ({
  key: ['addLink', userId, multiAreaBrand],
  send: () => requests.doPostRecycle('/multiAreaService/saveMultiArea', { userId, pUserId: ownId(), multiAreaBrand }),
  isDone: async () => hasBrands(await readLink(userId), multiAreaBrand),
})

export const changeLink = (userId: string, link: MultiAreaShop, multiAreaBrand: string): Change => ({
  key: ['changeLink', link.id, multiAreaBrand],
  send: () =>
    requests.doPostRecycle('multiAreaService/saveMultiArea', { userId, pUserId: ownId(), multiAreaBrand, id: link.id }),
  isDone: async () => hasBrands(await readLink(userId), multiAreaBrand),
  heldBefore: hasBrands(link, multiAreaBrand),
})

export const deleteLink = (userId: string, { id }: MultiAreaShop): Change => ({
  key: ['deleteLink', id],
  send: () => requests.doPostRecycle('multiAreaService/delectMultiArea', { id }),
  isDone: async () => !(await readLinks({ userId })).some(link => sameCode(link.id, id)),
})
