import type { Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { dataOf, listIn, pageOf, type Maybe } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { isEmployee } from '@/common/session/roles'
import { readNeededDealer, readOwnDealer } from '../dealer'
import { photoIds } from '../parts/records'
import type { MatchingOrder, OrderReply } from './records'
import { isEditable, without, type submissionOf } from './rules'

export interface OrderQuestion {
  orderNo: string
  /** 910 to deliver, 920 delivered. */
  tabStatus: number
}

/** Orders of the session's user. An employee asks for its employer's by their dealer: without one there are none. */
export async function readMatchingOrders(question: OrderQuestion, page: number, limit: number) {
  const fields = { page, limit, userPhone: sessionUser()?.userPhone ?? '', ...question }
  const dealer = isEmployee() ? { dealerId: await readOwnDealer() } : undefined
  if (dealer && !dealer.dealerId) return []
  return pageOf(
    await requests.doPostOem<MatchingOrder[]>('myCompanyConnect/queryQualityOrderMapByDealerId', {
      ...fields,
      ...dealer,
    }),
  )
}

/** An order with its batteries; nothing when there is none of that id. */
export async function readMatchingOrder(orderId: string): Promise<OrderReply | undefined> {
  const reply = await requests.doPostOem<{ [Part in keyof OrderReply]?: Maybe<OrderReply[Part]> }>(
    'myCompanyConnect/queryQualityOrderInfoAndDetail',
    { orderId },
  )
  const data = dataOf(reply)
  if (!data?.qualityOrderMap) return undefined
  return {
    qualityOrderMap: data.qualityOrderMap,
    newDetailList: listIn(data.newDetailList),
    // The stored code counts: what came back of the field may be empty, and would wipe the battery.
    deliveryGoodsList: listIn(data.deliveryGoodsList).map(row => without(row, 'barCode')),
    orderOldGoodsMapList: listIn(data.orderOldGoodsMapList),
  }
}

/** Saves or submits an order for its dealer. A second try is refused once the first has changed `updateTime`. */
export function submitMatchingOrder(fields: ReturnType<typeof submissionOf>): Change {
  const { orderId, updateTime, submitStatus, fileId } = fields
  // The time of a submission without one is that of its try.
  const key = ['matching order', { ...fields, realTime: '' }]
  let dealerId: string
  return {
    key,
    async before() {
      dealerId = await readNeededDealer()
    },
    send: () => requests.doPostOem('myCompanyConnect/submitQualityOrderMap', { dealerId, ...fields }),
    async isDone() {
      const order = (await readMatchingOrder(String(orderId)))?.qualityOrderMap
      if (!order || photoIds(order.fileId).join() !== fileId) return false
      // An order that nobody has changed yet may have no time.
      return submitStatus === 1 ? !isEditable(order) : (order.updateTime ?? '') !== (updateTime ?? '')
    },
  }
}
