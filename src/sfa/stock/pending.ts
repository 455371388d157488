import { defineHandOver } from '@/common/navigation/handOver'

/** A battery that was scanned into the stock and is not saved yet. */
export interface StockInRow {
  barCode: string
  goodsSku?: string
  goodsName?: string
  goodsModel?: string
  goodsBrand?: string
  goodsSeries?: string
  /** 1: it comes back from an after-sales case. */
  type: number | string
  /** The backend refused it at the stock-in. */
  color?: true
}

/** The newest first. The role home asks before they are given up. */
export const scannedBatteries = defineHandOver<StockInRow[]>('batteryCodeList', { kept: true })
