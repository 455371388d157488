import { isOneOf } from '@/common/values/codes'
import { actsForFactory } from '../actor'
import type { ReportOrderHead } from '../records'

// What may be changed in an order. `type` is the page's query parameter.

/** Until it is cancelled or done; an unknown state counts as open. */
export const isOpen = (order: ReportOrderHead) => !isOneOf(order.bbStatus, 4, 5)

/** Adding vehicles or entries, and submitting. A factory employee only looks. */
export const mayChange = (order: ReportOrderHead, type?: string) => isOpen(order) && !actsForFactory(type)

export const mayDeleteVehicle = (order: ReportOrderHead, type?: string) =>
  mayChange(order, type) && Number(order.bbStatus) <= 3
