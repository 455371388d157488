import type { Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { isSet, sameCode } from '@/common/values/codes'
import { dataOf, listIn, pageOf, rowsOf, type Maybe } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { neededUserId } from '@/common/session/current'
import { readNeededDealer, readOwnDealer } from '../dealer'
import { photoIds } from '../parts/records'
import type { Claim, ClaimProvider, ClaimReply, CustomerModel } from './records'
import type { partsOut } from './rules'

export interface ClaimQuestion {
  orderNo: string
  tabStatus: string
}

export async function readDealerClaims(question: ClaimQuestion, page: number, limit: number) {
  const fields = { ...question, dealerId: await readOwnDealer(), page, limit }
  return pageOf(await requests.doPostOem<Claim[]>('myCompanyConnect/queryQualityOldPayForMapByDealerId', fields))
}

export async function readManagerClaims(question: ClaimQuestion, page: number, limit: number) {
  const fields = { ...question, managerId: sessionUser()?.userId ?? '', page, limit }
  return pageOf(await requests.doPostOem<Claim[]>('myCompanyConnect/queryQualityOldPayForMapByManagerId', fields))
}

/** A claim with its parts; nothing when there is none of that id. */
export async function readClaim(orderId: string, asManager = false): Promise<ClaimReply | undefined> {
  const path = asManager ? 'queryQualityOldPayForGoodsByOrderId' : 'queryQualityOldPayForGoods'
  const data = dataOf(
    await requests.doPostOem<{ [Part in keyof ClaimReply]?: Maybe<ClaimReply[Part]> }>(`myCompanyConnect/${path}`, {
      orderId,
    }),
  )
  if (!data?.qualityOrderMap) return undefined
  return {
    qualityOrderMap: data.qualityOrderMap,
    oldGoodsList: listIn(data.oldGoodsList),
    canEdit: String(data.canEdit ?? ''),
  }
}

/**
 * Those of a station; a row without an id or a name can't be chosen.
 *
 * @param limit the most that come; the wheel of a batch shows fewer
 */
export async function readProviders(stationId: unknown, servicerKey = '', limit = 1000) {
  const fields = { stationId, servicerKey, page: 1, limit }
  const path = 'myCompanyConnect/queryQualityServicerMapByStationId'
  return rowsOf(await requests.doPostOem<ClaimProvider[]>(path, fields)).filter(
    ({ servicerId, servicerName }) => isSet(servicerId) && servicerName,
  )
}

/** The station's provider of that name, the last one of several. */
export const findProvider = async ({ stationId, servicerName }: Claim) =>
  (await readProviders(stationId)).filter(provider => provider.servicerName === servicerName).pop()

/** The battery models of a customer. */
export const readModels = async (custId: unknown, goodsKey: string) =>
  rowsOf(await requests.doPostOem<CustomerModel[]>('myCompanyConnect/queryCustGoodsListByMap', { custId, goodsKey }))

const managerFields = () => {
  const { realName = '', nickName = '' } = sessionUser() ?? {}
  return { userName: realName, userCode: nickName, userId: neededUserId() }
}

/** Names the provider that collects the parts of these claims. */
export function assignProvider(orderIds: string[], provider: ClaimProvider): Change {
  const { servicerId, servicerNo, servicerName, servicerContactPerson, servicerContactPhone } = provider
  const isAssigned = async (orderId: string) => {
    const claim = (await readClaim(orderId))?.qualityOrderMap
    return sameCode(claim?.orderStatus, 921) && sameCode(claim?.servicerName, servicerName)
  }
  return {
    key: ['assign claims', orderIds, servicerId],
    send: () =>
      requests.doPostOem('myCompanyConnect/submitQualityServicerMap', {
        orderIds: orderIds.join(','),
        servicerId,
        servicerNo: servicerNo ?? '',
        servicerName: servicerName ?? '',
        servicerContactPerson: servicerContactPerson ?? '',
        servicerContactPhone: servicerContactPhone ?? '',
        ...managerFields(),
      }),
    isDone: async () => (await Promise.all(orderIds.map(isAssigned))).every(Boolean),
  }
}

export interface Collection {
  orderId: string
  parts: ReturnType<typeof partsOut>
  /** Of the receipt. */
  photos: string[]
  canEdit: string
}

/** Reports the parts as collected: by the dealer itself, or by a manager in the name of a provider. */
export function reportCollection({ orderId, parts, photos, canEdit }: Collection, provider?: ClaimProvider): Change {
  const fields = { orderId, oldGoodsList: JSON.stringify(parts), fileId: photos.join(','), canEdit }
  let dealerId: unknown = provider?.servicerId
  return {
    key: ['collect claim', fields, dealerId],
    async before() {
      if (!provider) dealerId = await readNeededDealer()
    },
    send: () =>
      provider
        ? requests.doPostOem('/myCompanyConnect/submitQualityOldPayForMapByManager', {
            ...managerFields(),
            dealerId,
            ...fields,
          })
        : requests.doPostOem('/myCompanyConnect/submitQualityOldPayForMap', { dealerId, ...fields }),
    async isDone() {
      const claim = (await readClaim(orderId, Boolean(provider)))?.qualityOrderMap
      return sameCode(claim?.orderStatus, 930) && sameCode(photoIds(claim?.fileId).join(), photos.join())
    },
  }
}
