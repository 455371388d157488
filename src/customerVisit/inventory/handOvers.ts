import type { Fields } from '@/common/requests/backend'
import { defineHandOver } from '@/common/navigation/handOver'
import type { BatterySeries, StockCount } from './records'

interface Count {
  id: string | number
  totalCount: string | number
  /** The visit whose form asked for the count; no other form takes it. */
  for: string
}

/** The stock count that a visit form has opened. */
export const countForVisit = defineHandOver<Count>('inventoryId', { kept: true, taken: true })

/** The series whose models are counted, and the count that it belongs to. */
export const openedSeries = defineHandOver<BatterySeries>('inventoryInfo', { kept: true })
export const openedCount = defineHandOver<StockCount>('inventoryDataInfo', { kept: true })

/** What was stored of that series: the count shows it before it has been read anew. */
export const countedSeries = defineHandOver<Fields>('countedSeries', { taken: true })
