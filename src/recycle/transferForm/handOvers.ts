import { defineHandOver } from '@/common/navigation/handOver'
import type { PriceRuleRow } from '@/common/values/prices'
import type { CampaignWarrantyCard } from '../orders/records'
import type { RecyclerChoice } from '../units/units'
import type { TransferStockLine } from './lines'

/** The stored order that the next form is to change. */
export const editedTransferId = defineHandOver<string>('toId', { taken: true })
/** Another receiver for the form beneath its chooser, and for no other that is open. */
export const otherReceiver = defineHandOver<RecyclerChoice>('newTaHSGClistch', { taken: true })

/** The receiver's `record_enterprise_properties`. */
export const receiverKind = defineHandOver<string>('factoryType', { kept: true })
/** The prices of the outside unit that was chosen last; a self-operated factory's are asked for by day. */
export const outsidePrices = defineHandOver<PriceRuleRow[]>('batterySelectList', { kept: true })

/** The stock lines picked for an order. */
export const pickedLines = defineHandOver<TransferStockLine[]>('addBatList')
/** What the short list hands to the short form. */
export const shortFormLines = defineHandOver<TransferStockLine[]>('addBatList1')

// What a form leaves for the type picker and the line page.

export const transferPointPrices = defineHandOver<PriceRuleRow[]>('pickBatTypePrice', { kept: true })
/** A factory, and the day whose prices count. */
export const pricingFactoryId = defineHandOver<string>('pickBatTypeRecordId', { kept: true })
export const pricingDay = defineHandOver<string>('pickBatTypeDate', { kept: true })
/** The warranty cards that the form's lines hold. */
export const heldCards = defineHandOver<CampaignWarrantyCard[]>('addWeList', { kept: true })
