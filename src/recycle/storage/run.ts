import { defineHandOver } from '@/common/navigation/handOver'

// A storage run: what a factory has scanned of one transfer order, from the first scan to the confirmation. It
// outlives a reload, since cheap phones drop the app while their camera is open, and the run of another order.

interface Run {
  /** The ids of the accepted batteries, in the order of acceptance. One that came alone and with its pallet stands twice. */
  batteries: string[]
  /** The codes of the accepted pallets. */
  pallets: string[]
}

/** By the order's id. */
const storageRuns = defineHandOver<Record<string, Run | undefined>>('storageRuns', { kept: true })

const setRun = (toId: string, run?: Run) => storageRuns.set({ ...storageRuns.get(), [toId]: run })

export const scannedIds = (toId: string) => storageRuns.get()?.[toId]?.batteries ?? []

export const scannedPallets = (toId: string) => storageRuns.get()?.[toId]?.pallets ?? []

/** This pallet and those accepted after it; the whole run's when it is not among them. */
export function palletsFrom(toId: string, code: string) {
  const pallets = scannedPallets(toId)
  return pallets.slice(Math.max(0, pallets.indexOf(code)))
}

export const clearRun = (toId: string) => setRun(toId)

/** Adds one battery, or those of a pallet together with its code. */
export const accept = (toId: string, batteries: { goodsId?: string | number }[], palletCode?: string) =>
  setRun(toId, {
    batteries: [...scannedIds(toId), ...batteries.map(battery => String(battery.goodsId))],
    pallets: [...scannedPallets(toId), ...(palletCode ? [palletCode] : [])],
  })
