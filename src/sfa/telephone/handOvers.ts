import { defineHandOver } from '@/common/navigation/handOver'
import type { GoodsLine } from './goodsLines'

export interface VisitContext {
  dealer_id: string | number
  dealer_name?: string
  dealer_address?: string
  visit_id?: string | number
}

/** The visit during which the order is taken. */
export const orderingVisit = defineHandOver<VisitContext>('visitInfo', { taken: true })

interface PickedCustomer {
  dealerId: string
  dealerName: string
  dealerAddress: string
  /** Empty for the customer's own address. */
  deliverId: string
}

/** The choice of the customer picker. */
export const pickedCustomer = defineHandOver<PickedCustomer>('topickcgkh', { taken: true })

/** The form's goods on their way to the goods picker, and back. */
const goodsUnderWay = defineHandOver<GoodsLine[]>('gwclist', { kept: true })
/** Whether `goodsUnderWay` holds the goods of the present order. */
const areGoodsUnderWay = defineHandOver<boolean>('gwchaslist', { kept: true })

export function handOverGoods(lines: GoodsLine[]) {
  goodsUnderWay.set(lines.map(line => ({ ...line })))
  areGoodsUnderWay.set(true)
}

/** Nothing when no list is on its way. */
export const handedGoods = () => (areGoodsUnderWay.get() ? goodsUnderWay.get() : undefined)

export function forgetHandedGoods() {
  goodsUnderWay.set([])
  areGoodsUnderWay.set(false)
}

/** The supplier page has linked suppliers to a customer in this session. */
export const suppliersLinked = defineHandOver<boolean>('selectSuppliergl')
