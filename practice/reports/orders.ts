/*
 * Files report orders and their entries in `world.reports`, giving out ids and numbers, and turns
 * an order into the head that a reply carries. Weights are added up from the entries on each call.
 */
import { nextId } from '../oldBatteries/fields'
import { timeText, type World } from '../practice'
import { platformOf, type Entry, type Order, type OrderHead } from './records'
import { tonnesOf, totalOf } from './tonnes'

export type NewEntry = Omit<Entry, 'id' | 'bbId'>
export type NewHead = Omit<OrderHead, 'bbId' | 'bbNo' | 'bbStatus' | 'bbAddTime'> & Partial<OrderHead>

export const isOpen = ({ head }: Order) => head.bbStatus <= 3

export function addEntry({ reports }: World, order: Order, entry: NewEntry) {
  const ids = reports.orders.flatMap(each => each.entries.map(({ id }) => id))
  order.entries.push({ ...entry, id: nextId(ids, 860001), bbId: order.head.bbId })
}

/** A new order in state 1, with its number and time. */
export function addOrder(world: World, head: NewHead, entries: NewEntry[] = [], prices?: Order['prices']) {
  const { orders } = world.reports
  const bbId = nextId(
    orders.map(order => order.head.bbId),
    850001,
  )
  const bbAddTime = head.bbAddTime ?? timeText()
  // Order 850001 filed on 2025-03-18 becomes BB202503180001.
  const bbNo = `BB${bbAddTime.slice(0, 10).replace(/-/g, '')}${bbId.slice(-4)}`
  // `bbAddTime` stands after the spread, so an undefined one in `head` cannot wipe out the
  // default.
  const order: Order = { head: { bbId, bbNo, bbStatus: 1, ...head, bbAddTime }, entries: [], prices }
  // Must precede the entries: `addEntry` looks for used ids in the stored orders, and would
  // otherwise miss this order's earlier entries.
  orders.push(order)
  for (const entry of entries) addEntry(world, order, entry)
  return order
}

export const weightOf = (...orders: Order[]) => totalOf(tonnesOf(...orders))

/** The head as a reply has it. */
export const headRow = (world: World, order: Order) => ({
  ...order.head,
  reportName: platformOf(world, order.head.bbReportId)?.name ?? '',
  bbWeight: weightOf(order),
})
