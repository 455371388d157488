import { dataOf, listIn, rowsOf, type Maybe } from '@/common/requests/reply'
import { callOrders } from '../orders/calls'
import type { OutOrderRow } from '../orders/records'
import type { OrderSide } from '../orders/states'

/** A page of the session's own orders; `outStatus` 0 asks for those in any state. */
export const readOrders = async (side: OrderSide, outStatus: number, page: number, limit: number) =>
  rowsOf(
    await callOrders<OutOrderRow[]>('queryOrderList', { outStatus, page, type: side === 'buyer' ? '2' : '1', limit }),
  )

interface OrderedBattery {
  /** Its recycling code. */
  ogGoodsNo?: string
  ogGoodsModel?: string
  ogGoodsBrandImgId?: string | number
}

/** The batteries of an order by type, the reply's last type first. Without `goodsType` all types come. */
export async function readOrderedBatteries(outId: string, goodsType: string) {
  const reply = await callOrders<Record<string, Maybe<OrderedBattery[]>>>('queryOutOrderGoodsInfo', {
    outId,
    goodsType,
  })
  return Object.entries(dataOf(reply) ?? {})
    .map(([typeName, batteries]) => ({ typeName, batteries: listIn(batteries) }))
    .reverse()
}
