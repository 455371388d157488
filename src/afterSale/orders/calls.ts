import type { Change } from '@/common/records/action'
import { changedRecord, type ChangedRecord } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { dataOf, listIn, pageOf, type Maybe } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { isEmployee } from '@/common/session/roles'
import { readNeededDealer, readOwnDealer } from '../dealer'
import type { EntryBasis, MatchingOrder, NewPart, OldPart, OrderReply, OrderVersion } from './records'
import { contentOf, versionOf, without, type submissionOf } from './rules'

const rowsIn = <Row>(list: string) => (list ? (JSON.parse(list) as Row[]) : [])

interface OrderQuestion {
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
    await requests.afterSale<MatchingOrder[]>('myCompanyConnect/queryQualityOrderMapByDealerId', {
      ...fields,
      ...dealer,
    }),
  )
}

/** An order with its batteries; nothing when there is none of that id. */
export async function readMatchingOrder(orderId: string): Promise<OrderReply | undefined> {
  const reply = await requests.afterSale<{ [Part in keyof OrderReply]?: Maybe<OrderReply[Part]> }>(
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

/**
 * Saves or submits an order for its dealer. It carries whole lists, so it goes out only on the order as the user has seen
 * it, or as this very page has saved it before.
 *
 * @param chosenTime when the job was done; empty where the time of sending stands for it
 */
export function submitMatchingOrder(
  fields: ReturnType<typeof submissionOf>,
  basis: EntryBasis,
  chosenTime: string,
): Change {
  const { orderId, submitStatus, deliveryGoodsList, oldGoodsList } = fields
  const delivered = rowsIn<NewPart>(deliveryGoodsList)
  const content = contentOf(fields, delivered, rowsIn<OldPart>(oldGoodsList))
  const record: ChangedRecord<OrderVersion & { content: string }> = changedRecord({
    name: `matching order ${orderId}`,
    // What the content leaves out.
    entered: { chosenTime, kinds: delivered.map(row => [row.goodsType ?? '', row.goodsBrand ?? '']) },
    async read() {
      const reply = await readMatchingOrder(String(orderId))
      if (!reply) return undefined
      const { qualityOrderMap: order, deliveryGoodsList: listed, orderOldGoodsMapList: old } = reply
      const now = { ...versionOf(order), content: contentOf(order, listed, old) }
      if (now.isEditable && now.content === basis.sent) basis.seen = versionOf(order)
      return now
    },
    get shown() {
      return basis.seen
    },
    isDone: now => now.content === content && (submitStatus === 2 || !now.isEditable),
  })
  let dealerId: string
  return {
    record,
    async before() {
      dealerId = await readNeededDealer()
    },
    send(now) {
      basis.sent = content
      const { updateTime } = now as OrderVersion
      return requests.afterSale('myCompanyConnect/submitQualityOrderMap', { dealerId, ...fields, updateTime })
    },
  }
}
