import { defineHandOver } from '@/common/navigation/handOver'
import type { PriceRuleRow } from '@/common/values/prices'
import type { TransferStockLine } from '../transferForm/lines'
import type { RecyclerChoice } from '../units/units'

/** The receiver chosen for a new transfer order. */
export const newTaHSGClist = defineHandOver<RecyclerChoice>('newTaHSGClist')
/** Its driver. */
export const newTaYSSJlist = defineHandOver<object>('newTaYSSJlist')
/** The receiver's `record_enterprise_properties`. */
export const factoryType = defineHandOver<string>('factoryType', { kept: true })
/** The prices of the outside unit that was chosen last; a self-operated factory's are asked for by day. */
export const batterySelectList = defineHandOver<PriceRuleRow[]>('batterySelectList', { kept: true })
/** The stock lines picked for the order. */
export const addBatList = defineHandOver<TransferStockLine[]>('addBatList')

/** The `factoryType` of the maker's own factories. */
export const selfOperated = '自营单位'
