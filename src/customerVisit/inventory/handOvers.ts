import type { Fields } from '@/common/requests/backend'
import { defineHandOver } from '@/common/navigation/handOver'
import type { InventoryRecord, InventorySeries } from './records'

interface Count {
  id: string | number
  totalCount: string | number
  /** The visit whose form asked for the count; no other form takes it. */
  for: string
}

/** The stock count that a visit form has opened. */
export const inventoryId = defineHandOver<Count>('inventoryId', { kept: true, taken: true })

/** The series whose models are counted, and the count that it belongs to. */
export const inventoryInfo = defineHandOver<InventorySeries>('inventoryInfo', { kept: true })
export const inventoryDataInfo = defineHandOver<InventoryRecord>('inventoryDataInfo', { kept: true })

/** What was stored of that series: the count shows it before it has been read anew. */
export const countedSeries = defineHandOver<Fields>('countedSeries', { taken: true })
