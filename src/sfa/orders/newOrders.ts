import { exact, sum } from '@/common/values/numbers'
import type { PageAddress } from '@/app/registry'
import { unansweredValue } from '@/common/navigation/userStorage'
import { changedRecord } from '@/common/records/recordChange'
import type { PlacedOrder } from './records'

type Figure = number | string

/** The lists give the number of batteries under one of two names. */
export interface ListedOrder extends PlacedOrder {
  orderCount?: Figure
  goodsCount?: Figure
}

const idOf = ({ orderId }: PlacedOrder) => String(orderId)

/** Orders whose outcome is known: one that was lost is none of these, however many batteries they hold. */
const knownOrders = () => unansweredValue<string[]>('known orders')

export function noteOrders(orders: PlacedOrder[]) {
  const known = knownOrders()
  known.set([...(known.get() ?? []), ...orders.map(idOf)])
}

/** Finds the orders whose answer was lost in a list of the user's own. */
export function newOrders(readList: () => Promise<ListedOrder[]>) {
  let rows: ListedOrder[] = []
  return {
    /** The ids of those that stand there now, without the known ones. */
    async read() {
      const known = knownOrders().get() ?? []
      rows = (await readList()).filter(row => !known.includes(idOf(row)))
      return rows.map(idOf).sort()
    },
    /**
     * The ones that have come since these ids were read, if they hold as many batteries as were ordered. None where the
     * ids are not known.
     */
    since(ids: string[] | undefined, pieces: number): PlacedOrder[] {
      if (!ids) return []
      const made = rows.filter(row => !ids.includes(idOf(row)))
      return sum(...made.map(row => exact(row.orderCount ?? row.goodsCount))).eq(pieces) ? made : []
    },
  }
}

/**
 * The record of a change that makes one order, and what a look-up has found of it.
 *
 * @param listedOn the page that shows the list
 */
export function newOrder(name: string, listedOn: PageAddress, readList: () => Promise<ListedOrder[]>, pieces: number) {
  const list = newOrders(readList)
  let made: PlacedOrder | undefined
  const record = changedRecord({
    name,
    listedOn,
    entered: 'forms',
    read: async () => ({ orders: await list.read() }),
    isDone(_now, { orders }) {
      made = list.since(orders, pieces).at(0)
      return made !== undefined
    },
  })
  return { record, found: () => made }
}
