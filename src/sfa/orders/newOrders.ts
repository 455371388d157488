import { exact, sum } from '@/common/values/numbers'
import type { ChangedRecord } from '@/common/records/recordChange'
import type { PlacedOrder } from './records'

type Figure = number | string

/** The lists give the number of batteries under one of two names. */
export interface ListedOrder extends PlacedOrder {
  orderCount?: Figure
  goodsCount?: Figure
}

/** Finds the orders whose answer was lost in a list of the user's own. */
export function newOrders(readList: () => Promise<ListedOrder[]>) {
  let rows: ListedOrder[] = []
  const idOf = ({ orderId }: ListedOrder) => String(orderId)
  return {
    /** The ids of those that stand there now. */
    async read() {
      rows = await readList()
      return rows.map(idOf).sort()
    },
    /** The ones that have come since these ids were read, if they hold as many batteries as were ordered. */
    since(ids: string[], pieces: number): PlacedOrder[] {
      const made = rows.filter(row => !ids.includes(idOf(row)))
      return sum(...made.map(row => exact(row.orderCount ?? row.goodsCount))).eq(pieces) ? made : []
    },
  }
}

/**
 * The record of a change that makes one order, and what a look-up has found of it.
 *
 * @param unseen what the list doesn't show of it
 */
export function newOrder(name: string, readList: () => Promise<ListedOrder[]>, pieces: number, unseen: unknown) {
  const list = newOrders(readList)
  let made: PlacedOrder | undefined
  const record: ChangedRecord<{ orders: string[] }> = {
    name,
    read: async () => ({ orders: await list.read() }),
    unseen,
    isDone(_now, { orders }) {
      made = list.since(orders, pieces).at(0)
      return made !== undefined
    },
  }
  return { record, found: () => made }
}
