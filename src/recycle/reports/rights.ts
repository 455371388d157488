import { isOneOf } from '@/common/codes'
import { actsForFactory } from './actor'
import type { ReportOrderHead, ReportSupplierEntry } from './records'

// What may be changed in an order. `type` is the page's query parameter.

/** Until it is cancelled or done; an unknown state counts as open. */
export const isOpen = (order: ReportOrderHead) => !isOneOf(order.bbStatus, 4, 5)

/** Adding vehicles or entries, and submitting. A factory employee only looks. */
export const mayChange = (order: ReportOrderHead, type?: string) => isOpen(order) && !actsForFactory(type)

export const mayDeleteVehicle = (order: ReportOrderHead, type?: string) =>
  mayChange(order, type) && Number(order.bbStatus) <= 3

export const isSaved = (entry: ReportSupplierEntry) => entry.id != null && entry.id !== ''

/** Changing or deleting an entry of a "一单一议" order: saved ones are only looked at. */
export const mayChangeEntry = (order: ReportOrderHead, entry: ReportSupplierEntry) =>
  mayChange(order) && !isSaved(entry)
