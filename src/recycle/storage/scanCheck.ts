import { isOneOf, isSet, sameCode } from '@/common/values/codes'
import type { GoodsRecord } from '../warehouse/goods'
import { readLoadedBattery, readLoadedPallet } from './calls'
import { scannedIds, scannedPallets } from './run'

export type ScanOutcome =
  | { kind: 'battery'; battery: GoodsRecord }
  /** It is stored only when the user says so. */
  | { kind: 'onNoOrder'; battery: GoodsRecord }
  | { kind: 'pallet'; code: string; batteries: GoodsRecord[] }
  | { kind: 'refused'; text: string }

export interface ScanRules {
  /** Every text is a battery's code, also one with a "T". */
  batteriesOnly?: boolean
  /** The pallets that count as scanned, in place of the run's. */
  pallets?: string[]
}

const isPalletCode = (text: string) => text.includes('T')

const refused = (text: string): ScanOutcome => ({ kind: 'refused', text })

async function checkPallet(code: string, toId: string, scanned: string[]): Promise<ScanOutcome> {
  if (scanned.includes(code)) return refused('此托盘码已扫')
  const batteries = await readLoadedPallet(code)
  // The first battery decides for its pallet.
  return sameCode(batteries[0]?.toId, toId) ? { kind: 'pallet', code, batteries } : refused('该托盘不属入此转运单')
}

async function checkBattery(code: string, toId: string): Promise<ScanOutcome> {
  const battery = await readLoadedBattery(code)
  if (!battery?.goodsId) return refused('电池库未查询到此条码')
  if (isOneOf(battery.goodsId, ...scannedIds(toId))) return refused('该电池已扫描过')
  if (sameCode(battery.toId, toId)) return { kind: 'battery', battery }
  return isSet(battery.toId) ? refused(`该电池属入转运单：${battery.toNo ?? ''}`) : { kind: 'onNoOrder', battery }
}

/** What a scanned text is to the run of an order. It changes nothing, and throws when its look-up is refused or lost. */
export const checkScan = (text: string, toId: string, { batteriesOnly, pallets }: ScanRules = {}) =>
  isPalletCode(text) && !batteriesOnly
    ? checkPallet(text, toId, pallets ?? scannedPallets(toId))
    : checkBattery(text, toId)
