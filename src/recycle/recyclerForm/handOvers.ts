import { defineHandOver } from '@/common/navigation/handOver'
import type { RecyclerOrderReceipt } from './calls'
import type { RecyclerBatteryLine } from './lines'
import type { RecyclerPayChoice } from './paySplit'
import type { RecycleTerminal } from './terminals'

// The order in the making lives here and in no page, so it outlives a reload on any of them.

/** Whom the order pays: the row that was tapped for it, with the account number that its record had at the tap. */
export const orderTerminal = defineHandOver<RecycleTerminal>('endUserInfo', { kept: true })
export const draftLines = defineHandOver<RecyclerBatteryLine[]>('batteryList', { kept: true })
export const payChoice = defineHandOver<RecyclerPayChoice>('payInfo', { kept: true })
export const orderSuccess = defineHandOver<RecyclerOrderReceipt>('orderSuccess', { kept: true })

export const orderLines = () => draftLines.get() ?? []

/** A pay way holds for the lines that it was chosen for. */
export function setLines(lines: RecyclerBatteryLine[]) {
  draftLines.set(lines.length ? lines : undefined)
  payChoice.clear()
}

/** The row of the terminal whose own page was opened last: that page shows it until the record comes. */
export const openedTerminal = defineHandOver<RecycleTerminal>('openedTerminal', { kept: true })
/** The branch that the search has found. */
export const foundBranch = defineHandOver<string>('selBankKhh', { taken: true })
