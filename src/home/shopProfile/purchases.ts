import { splitCodes } from '@/common/codes'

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
  submitTime?: string
  /** From the supplier to the buyer. */
  orderKm?: number | string
  goodsCount?: number
  sendCount?: number
}

export const supplierCount = ({ supperScope }: PurchaseOrder) => splitCodes(supperScope).filter(Boolean).length
