import { defineHandOver } from '@/common/navigation/handOver'
import { sameCode } from '@/common/values/codes'

// A storage run: what a factory has scanned of one transfer order, from the first scan to the confirmation. It
// outlives a reload, since cheap phones drop the app while their camera is open.

const runOrderId = defineHandOver<string>('storageRunOrderId', { kept: true })
const TAgoodsArray = defineHandOver<string[]>('TAgoodsArray', { kept: true })
const tpListArr = defineHandOver<string[]>('tpListArr', { kept: true })

/** A page of an earlier run may still stand in the stack: it must not see another order's scans. */
const isRunOf = (toId: string) => sameCode(runOrderId.get() ?? toId, toId)

/** The accepted batteries, in the order of acceptance. One that came alone and with its pallet stands twice. */
export const scannedIds = (toId: string) => (isRunOf(toId) && TAgoodsArray.get()) || []

export const scannedPallets = (toId: string) => (isRunOf(toId) && tpListArr.get()) || []

/** This pallet and those accepted after it; the whole run's when it is not among them. */
export function palletsFrom(toId: string, code: string) {
  const pallets = scannedPallets(toId)
  return pallets.slice(Math.max(0, pallets.indexOf(code)))
}

export function clearRun() {
  for (const part of [runOrderId, TAgoodsArray, tpListArr]) part.clear()
}

export function startRun(toId: string) {
  clearRun()
  runOrderId.set(toId)
}

/** Adds one battery, or those of a pallet together with its code. */
export function accept(toId: string, batteries: { goodsId?: string | number }[], palletCode?: string) {
  if (!isRunOf(toId)) startRun(toId)
  TAgoodsArray.set([...scannedIds(toId), ...batteries.map(battery => String(battery.goodsId))])
  if (palletCode) tpListArr.set([...scannedPallets(toId), palletCode])
}
