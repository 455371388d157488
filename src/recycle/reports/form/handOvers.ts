import { defineHandOver } from '@/common/navigation/handOver'
import type { ReportSupplierEntry } from '../records'

/** The entry that the editor has saved, on its way to the order's page. */
export const batteryInfo = defineHandOver<ReportSupplierEntry>('batteryInfo', { kept: true, taken: true })

/** The position of the entry that it replaces; -1 for a new one. */
export const batteryIndex = defineHandOver<number>('batteryIndex', { kept: true, taken: true })

/** The entry that the short supplier form has saved, for the page that opened it. */
export const handleAdd = defineHandOver<ReportSupplierEntry>('handleAdd', { taken: true })
