import { splitCodes } from '@/common/values/codes'

/** A dealer's order of batteries, as the sales backend lists it. */
export interface PurchaseOrder {
  orderId: string
  orderNo: string
  orderType?: string
  /** The campaign; 1 is the home promotion. */
  actId?: number | string
  orderStatus?: string | number
  supperName?: string
  /** The suppliers who may take the order, joined by ",". */
  supperScope?: string
  /** How many they are, where a list counts them itself. */
  supperNum?: number | string
  submitTime?: string
  /** From the supplier to the buyer. */
  orderKm?: number | string
  goodsCount?: number | string
  sendCount?: number | string
}

/** How many suppliers compete for an order; nothing where nobody counts them. */
export const supplierCount = ({ supperNum, supperScope }: PurchaseOrder) =>
  supperNum ?? (splitCodes(supperScope).filter(Boolean).length || undefined)
