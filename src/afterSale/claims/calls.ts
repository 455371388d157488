import type { Change } from '@/common/records/action'
import { batchRecord } from '@/common/records/batchRecord'
import { changedRecord, type ChangedRecord } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { isSet, sameCode } from '@/common/values/codes'
import { anyDataOf, listIn, pageOf, rowsOf, type Maybe } from '@/common/requests/reply'
import { neededUserId, sessionUser } from '@/common/session/current'
import { readNeededDealer } from '../dealer'
import { photoIds } from '../parts/records'
import { canAssign, type Claim, type ClaimProvider, type ClaimReply, type CustomerModel } from './records'
import { listedParts, type partsOut } from './rules'

export interface ClaimQuestion {
  orderNo: string
  tabStatus: string
}

export async function readDealerClaims(question: ClaimQuestion, page: number, limit: number) {
  const fields = { ...question, dealerId: await readNeededDealer(), page, limit }
  return pageOf(await requests.afterSale<Claim[]>('myCompanyConnect/queryQualityOldPayForMapByDealerId', fields))
}

export async function readManagerClaims(question: ClaimQuestion, page: number, limit: number) {
  const fields = { ...question, managerId: neededUserId(), page, limit }
  return pageOf(await requests.afterSale<Claim[]>('myCompanyConnect/queryQualityOldPayForMapByManagerId', fields))
}

/** A claim with its parts, which count under any status; nothing when there is none of that id. */
export async function readClaim(orderId: string, asManager = false): Promise<ClaimReply | undefined> {
  const path = asManager ? 'queryQualityOldPayForGoodsByOrderId' : 'queryQualityOldPayForGoods'
  const data = anyDataOf(
    await requests.afterSale<{ [Part in keyof ClaimReply]?: Maybe<ClaimReply[Part]> }>(`myCompanyConnect/${path}`, {
      orderId,
    }),
  )
  if (!data?.qualityOrderMap) return undefined
  return {
    qualityOrderMap: { ...data.qualityOrderMap, orderId },
    oldGoodsList: listIn(data.oldGoodsList),
    canEdit: String(data.canEdit ?? ''),
  }
}

/**
 * Those of a station; a row without an id or a name can't be chosen.
 *
 * @param limit the most that come; the wheel of a batch shows fewer
 */
export async function readProviders(stationId: unknown, keyword = '', limit = 1000) {
  const fields = { stationId, servicerKey: keyword, page: 1, limit }
  const path = 'myCompanyConnect/queryQualityServicerMapByStationId'
  return rowsOf(await requests.afterSale<ClaimProvider[]>(path, fields)).filter(
    ({ servicerId, servicerName }) => isSet(servicerId) && servicerName,
  )
}

/** The station's provider of that name, the last one of several. */
export const findProvider = async ({ stationId, servicerName }: Claim) =>
  (await readProviders(stationId)).filter(provider => provider.servicerName === servicerName).pop()

/** The battery models of a customer. */
export const readModels = async (customerId: unknown, keyword: string) =>
  rowsOf(
    await requests.afterSale<CustomerModel[]>('myCompanyConnect/queryCustGoodsListByMap', {
      custId: customerId,
      goodsKey: keyword,
    }),
  )

const managerFields = () => {
  const { realName = '', nickName = '' } = sessionUser() ?? {}
  return { userName: realName, userCode: nickName, userId: neededUserId() }
}

/** To whom a claim was given. */
const assignmentOf = (reply?: ClaimReply) =>
  !reply || canAssign(reply.qualityOrderMap) ? 'open' : `given to ${reply.qualityOrderMap.servicerName}`

/** Names the provider that collects the parts of these claims. */
export function assignProvider(orderIds: string[], provider: ClaimProvider): Change {
  const { servicerId, servicerNo, servicerName, servicerContactPerson, servicerContactPhone } = provider
  return {
    record: batchRecord({
      members: orderIds,
      nameOf: orderId => `assignment of claim ${orderId}`,
      async read() {
        const claims = await Promise.all(orderIds.map(orderId => readClaim(orderId)))
        return orderId => assignmentOf(claims[orderIds.indexOf(orderId)])
      },
      shown: () => 'open',
      isDone: state => state === `given to ${servicerName}`,
    }),
    send: () =>
      requests.afterSale('myCompanyConnect/submitQualityServicerMap', {
        orderIds: orderIds.join(','),
        servicerId,
        servicerNo: servicerNo ?? '',
        servicerName: servicerName ?? '',
        servicerContactPerson: servicerContactPerson ?? '',
        servicerContactPhone: servicerContactPhone ?? '',
        ...managerFields(),
      }),
  }
}

interface Collection extends Pick<Claim, 'orderId' | 'orderStatus'> {
  /** The parts that the claim listed to be answered. */
  listed: string
  parts: ReturnType<typeof partsOut>
  /** Of the receipt. */
  photos: string[]
  canEdit: string
}

/** Reports the parts as collected: by the dealer itself, or by a manager in the name of a provider. */
export function reportCollection(
  { orderId, orderStatus, listed, parts, photos, canEdit }: Collection,
  provider?: ClaimProvider,
): Change {
  const fields = { orderId, oldGoodsList: JSON.stringify(parts), fileId: photos.join(','), canEdit }
  const record: ChangedRecord<Pick<Claim, 'orderStatus' | 'fileId'> & { listed: string }> = changedRecord({
    name: `collection of claim ${orderId}`,
    // The photos stand in the claim.
    entered: { provider: provider?.servicerId, parts },
    async read() {
      const reply = await readClaim(String(orderId), Boolean(provider))
      if (!reply) return undefined
      const { orderStatus, fileId } = reply.qualityOrderMap
      return { orderStatus, fileId: photoIds(fileId).join(), listed: listedParts(reply) }
    },
    shown: { orderStatus, listed },
    isDone: now => sameCode(now.orderStatus, 930) && sameCode(now.fileId, photos.join()),
  })
  let dealerId: unknown = provider?.servicerId
  return {
    record,
    async before() {
      if (!provider) dealerId = await readNeededDealer()
    },
    send: () =>
      provider
        ? requests.afterSale('/myCompanyConnect/submitQualityOldPayForMapByManager', {
            ...managerFields(),
            dealerId,
            ...fields,
          })
        : requests.afterSale('/myCompanyConnect/submitQualityOldPayForMap', { dealerId, ...fields }),
  }
}
