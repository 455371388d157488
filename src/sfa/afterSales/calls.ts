import type { Change } from '@/common/records/action'
import { changedRecord, hasFields } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { anyDataOf, dataOf, listIn, pageOf, type Maybe } from '@/common/requests/reply'
import { actingUserId } from '@/common/session/roles'
import { sameCode } from '@/common/values/codes'
import { sum } from '@/common/values/numbers'
import { ownDealerId } from '../cart/buyer'
import type { SfaOrderRecord } from '../orders/records'
import {
  applicationLine,
  claimFields,
  offersOf,
  totalOf,
  type ApplicationLine,
  type ClaimableGoods,
} from './application'
import {
  afterSaleStates,
  isIn,
  mayCancel,
  type AfterSaleGoods,
  type AfterSaleOrder,
  type AfterSaleState,
} from './records'

type ClaimableOrder = SfaOrderRecord & { isShowPrice?: number | string }

export async function readClaimableOrder(orderId: string) {
  type Reply = { order?: Maybe<ClaimableOrder>; orderGoods?: Maybe<ClaimableGoods[]> }
  const data = dataOf(await requests.sfa<Reply>('/order/afterSale', { orderId }))
  return data?.order ? { order: data.order, orderGoods: listIn(data.orderGoods) } : undefined
}

export interface SubmittedAfterSale {
  sfaAfterSaleOrderId?: string
  sfaAfterSaleOrderNo?: string
  orderId?: string
  addTime?: string
}

/** Whose after-sales orders: a dealer's own, or those that a manager follows. */
type AfterSaleOwner = { dealerId: string } | { ywjlId: string }

export async function readAfterSales(
  owner: AfterSaleOwner,
  question: { searchKey: string; status: string },
  page: number,
  limit: number,
) {
  // Without an id the backend could list everybody's.
  if (!Object.values(owner).some(Boolean)) return { rows: [] }
  const fields = { ...owner, ...question, page, limit }
  return pageOf(await requests.sfa<AfterSaleOrder[]>('order/afterSaleOrderList', fields))
}

interface OrderState {
  offers: string[]
  /** The ids of its after-sales orders, whatever has become of them. The form doesn't show them. */
  applied?: string[]
}

/**
 * Applies for after-sales of an order. `result` gives the new after-sales order: the reply's data, or after a lost answer
 * what the user's own list shows of it.
 */
export function applyForAfterSale({ orderId, orderNo = '' }: SfaOrderRecord, list: ApplicationLine[], remark: string) {
  let rows: AfterSaleOrder[] = []
  let found: SubmittedAfterSale | undefined
  const change: Change<SubmittedAfterSale> = {
    record: changedRecord({
      name: `after-sales of order ${orderId}`,
      entered: 'forms',
      listedOn: '/sfa/pages/afterSales/afterSalesList',
      async read(): Promise<OrderState> {
        const [order, listed] = await Promise.all([
          readClaimableOrder(orderId),
          readAfterSales({ dealerId: ownDealerId() }, { searchKey: orderNo, status: '' }, 1, 50),
        ])
        rows = listed.rows
        return {
          offers: offersOf((order?.orderGoods ?? []).map(goods => applicationLine(goods))),
          applied: rows.map(row => String(row.sfaAfterSaleOrderId)).sort(),
        }
      },
      shown: { offers: offersOf(list) },
      // An audit changes what is offered too: an earlier try shows as a new after-sales order alone.
      isSame: (now, { offers, applied }) => hasFields(now, applied ? { applied } : { offers }),
      isDone(_now, { applied = [] }) {
        found = rows.find(
          row =>
            !applied.includes(String(row.sfaAfterSaleOrderId)) &&
            mayCancel(row) &&
            sameCode(row.goodsCount, sum(...list.map(totalOf)).toNumber()),
        )
        return found !== undefined
      },
    }),
    send: () =>
      requests.sfa<SubmittedAfterSale>('/order/addAfterSale', {
        orderId,
        dealerId: needed(ownDealerId()),
        remark,
        ...claimFields(list),
        operationId: actingUserId(),
      }),
    maybeDone: '网络异常，申请可能已提交，请先到售后列表查看',
  }
  return { change, result: (data?: SubmittedAfterSale) => data ?? found }
}

/** The dealer id of somebody who is no party to the order. */
const onlooker = '999'

export async function readAfterSale(sfaAfterSaleOrderId: string, { readOnly = false } = {}) {
  type Reply = { orderInfo?: Maybe<AfterSaleOrder>; goodsList?: Maybe<AfterSaleGoods[]> }
  const fields = { sfaAfterSaleOrderId, dealerId: readOnly ? onlooker : ownDealerId() }
  const data = anyDataOf(await requests.sfa<Reply>('/order/afterSaleOrderGoodsDetail', fields))
  return data?.orderInfo ? { orderInfo: data.orderInfo, goodsList: listIn(data.goodsList) } : undefined
}

/** A step from the open audit into a final state; a rejection with its reason. */
const step = (path: string, id: string, state: AfterSaleState, fields: object, refuseReason?: string): Change => ({
  record: changedRecord({
    name: `after-sales order ${id}`,
    entered: { refuseReason },
    async read() {
      const order = (await readAfterSale(id))?.orderInfo
      return order && { status: order.status, refuseReason: order.refuseReason }
    },
    shown: { status: afterSaleStates.open },
    isDone: now => isIn(now, state) && (!refuseReason || now.refuseReason === refuseReason),
  }),
  send: () =>
    requests.sfa(path, {
      sfaAfterSaleOrderId: id,
      dealerId: needed(ownDealerId()),
      ...fields,
      ...(refuseReason !== undefined && { refuseReason }),
    }),
})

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
