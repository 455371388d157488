import { defineHandOver } from '@/common/navigation/handOver'
import type { GoodsLine } from './goodsLines'

export interface VisitContext {
  dealer_id: string | number
  dealer_name?: string
  dealer_address?: string
  visit_id?: string | number
}

/** The visit during which the order is taken. */
export const visitInfo = defineHandOver<VisitContext>('visitInfo', { taken: true })

export interface PickedCustomer {
  todealerId: string
  todealerName: string
  todealerAddress: string
  /** Empty for the customer's own address. */
  todeliverId: string
}

/** The choice of the customer picker. */
export const topickcgkh = defineHandOver<PickedCustomer>('topickcgkh', { taken: true })

/** The form's goods on their way to the goods picker, and back. */
export const gwclist = defineHandOver<GoodsLine[]>('gwclist', { kept: true })
/** Whether `gwclist` holds the goods of the present order. */
export const gwchaslist = defineHandOver<boolean>('gwchaslist', { kept: true })

export function handOverGoods(lines: GoodsLine[]) {
  gwclist.set(lines.map(line => ({ ...line })))
  gwchaslist.set(true)
}

/** Nothing when no list is on its way. */
export const handedGoods = () => (gwchaslist.get() ? gwclist.get() : undefined)

export function forgetHandedGoods() {
  gwclist.set([])
  gwchaslist.set(false)
}

/** The supplier page has linked suppliers to a customer in this session. */
export const selectSuppliergl = defineHandOver<boolean>('selectSuppliergl')
