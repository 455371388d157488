import type { Chip } from '@/components/fields/ChipRow.vue'
import { StockBillType, StockPurchaseType } from './records'

export const directions = { 入库: StockBillType.in, 出库: StockBillType.out }
export const tradeInChoices = { 是: StockPurchaseType.tradeIn, 否: StockPurchaseType.plain }

/** A group of which one choice holds, or none. */
export const chipsOf = (choices: Record<string, string>, chosen: string): Chip[] =>
  Object.entries(choices).map(([name, value]) => ({ name, value, check: value === chosen }))

/** A second tap takes a choice back. */
export const afterTap = (chip: Chip) => (chip.check ? '' : chip.value)

export interface BillFilters {
  type: string
  goodsTypes: string[]
  purchaseType: string
}
