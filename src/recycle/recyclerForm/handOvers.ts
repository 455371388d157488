import { defineHandOver } from '@/common/navigation/handOver'
import type { RecyclerOrderReceipt } from './calls'
import type { RecyclerBatteryLine } from './lines'
import type { RecyclerPayChoice } from './paySplit'
import type { RecycleTerminal } from './terminals'

// The order in the making lives here and in no page, so it outlives a reload on any of them.

/** The terminal's row that was tapped last. */
export const endUserInfo = defineHandOver<RecycleTerminal>('endUserInfo', { kept: true })
export const batteryList = defineHandOver<RecyclerBatteryLine[]>('batteryList', { kept: true })
export const payInfo = defineHandOver<RecyclerPayChoice>('payInfo', { kept: true })
export const orderSuccess = defineHandOver<RecyclerOrderReceipt>('orderSuccess', { kept: true })

export const orderLines = () => batteryList.get() ?? []

/** A pay way holds for the lines that it was chosen for. */
export function setLines(lines: RecyclerBatteryLine[]) {
  batteryList.set(lines.length ? lines : undefined)
  payInfo.clear()
}

/** The branch that the search has found. */
export const selBankKhh = defineHandOver<string>('selBankKhh', { taken: true })
