import type { Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { dataOf, listIn, pageOf, type Maybe } from '@/common/requests/reply'
import { actingUserId } from '@/common/session/roles'
import { ownDealerId } from '../cart/buyer'
import type { SfaOrderRecord } from '../orders/records'
import { claimFields, type ApplicationLine, type ClaimableGoods } from './application'
import { afterSaleStates, isIn, type AfterSaleGoods, type AfterSaleOrder, type AfterSaleState } from './records'

type ClaimableOrder = SfaOrderRecord & { isShowPrice?: number | string }

export async function readClaimable(orderId: string) {
  type Reply = { order?: Maybe<ClaimableOrder>; orderGoods?: Maybe<ClaimableGoods[]> }
  const data = dataOf(await requests.doPostSfa<Reply>('/order/afterSale', { orderId }))
  return data?.order ? { order: data.order, orderGoods: listIn(data.orderGoods) } : undefined
}

export interface SubmittedAfterSale {
  sfaAfterSaleOrderId?: string
  sfaAfterSaleOrderNo?: string
  orderId?: string
  addTime?: string
}

export const addAfterSale = (orderId: string, list: ApplicationLine[], remark: string): Change<SubmittedAfterSale> => ({
  send: () =>
    requests.doPostSfa('/order/addAfterSale', {
      orderId,
      dealerId: needed(ownDealerId()),
      remark,
      ...claimFields(list),
      operationId: actingUserId(),
    }),
  maybeDone: '网络异常，申请可能已提交，请先到售后列表查看',
})

/** Whose after-sales orders: a dealer's own, or those that a manager follows. */
export type Asker = { dealerId: string } | { ywjlId: string }

export async function readAfterSales(
  asker: Asker,
  question: { searchKey: string; status: string },
  page: number,
  limit: number,
) {
  // Without an id the backend could list everybody's.
  if (!Object.values(asker).some(Boolean)) return []
  const fields = { ...asker, ...question, page, limit }
  return pageOf(await requests.doPostSfa<AfterSaleOrder[]>('order/afterSaleOrderList', fields))
}

/** The dealer id of somebody who is no party to the order. */
const onlooker = '999'

export async function readAfterSale(sfaAfterSaleOrderId: string, { look = false } = {}) {
  type Reply = { orderInfo?: Maybe<AfterSaleOrder>; goodsList?: Maybe<AfterSaleGoods[]> }
  const fields = { sfaAfterSaleOrderId, dealerId: look ? onlooker : ownDealerId() }
  const data = dataOf(await requests.doPostSfa<Reply>('/order/afterSaleOrderGoodsDetail', fields))
  return data?.orderInfo ? { orderInfo: data.orderInfo, goodsList: listIn(data.goodsList) } : undefined
}

/** A step into a final state, which the order shows afterwards; a rejection with its reason. */
function step(path: string, id: string, state: AfterSaleState, fields: object, refuseReason?: string): Change {
  const reason = refuseReason === undefined ? {} : { refuseReason }
  return {
    key: ['afterSale', id, state, reason],
    send: () =>
      requests.doPostSfa(path, { sfaAfterSaleOrderId: id, dealerId: needed(ownDealerId()), ...fields, ...reason }),
    async isDone() {
      const order = (await readAfterSale(id))?.orderInfo
      return Boolean(order && isIn(order, state) && (!refuseReason || order.refuseReason === refuseReason))
    },
  }
}

/** Only an audit from the detail names the person at work. */
export type AuditPlace = 'list' | 'detail'

const audit = (id: string, place: AuditPlace, state: AfterSaleState, refuseReason?: string) => {
  const fields = { status: afterSaleStates[state], ...(place === 'detail' && { operationId: actingUserId() }) }
  return step('order/afterSaleOrderAudit', id, state, fields, refuseReason)
}

export const passAfterSale = (id: string, place: AuditPlace) => audit(id, place, 'passed')
export const rejectAfterSale = (id: string, place: AuditPlace, reason: string) => audit(id, place, 'rejected', reason)
export const cancelAfterSale = (id: string) =>
  step('order/afterSaleCancel', id, 'cancelled', { operationId: actingUserId() })
