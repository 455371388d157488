import { exact, sum } from '@/common/values/numbers'
import { unansweredValue } from '@/common/navigation/userStorage'
import { addedRows } from '@/common/records/addedRow'
import type { ChangedRecord, ListPage } from '@/common/records/recordChange'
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

interface NewOrder extends Partial<Pick<ChangedRecord, 'entered'>> {
  /** "new order for 7" */
  name: string
  /** The page that shows the list. */
  listedOn: ListPage
  /** Reads a list of the user's own. */
  readList(): Promise<ListedOrder[]>
  /** How many batteries are ordered. */
  pieces: number
}

/**
 * The record of a change that makes an order, or one for each supplier, and what a look-up has found of it: those that
 * have come since, if they hold as many batteries as were ordered.
 */
export function newOrder({ readList, pieces, ...list }: NewOrder) {
  let found: PlacedOrder[] = []
  const record = addedRows({
    ...list,
    async readRows() {
      const known = knownOrders().get() ?? []
      return (await readList()).filter(row => !known.includes(idOf(row)))
    },
    idOf,
    areThese(made: ListedOrder[]) {
      const isAll = sum(...made.map(row => exact(row.orderCount ?? row.goodsCount))).eq(pieces)
      found = isAll ? made : []
      return found.length > 0
    },
  })
  return { record, found: () => found }
}
