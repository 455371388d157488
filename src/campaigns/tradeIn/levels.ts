import { exact, sum } from '@/common/values/numbers'
import type { TradeInGoodsRow } from './calls'

/** The goods with the same reward share one quota. */
export interface RewardLevel {
  quota: number
  rows: TradeInGoodsRow[]
}

/** The highest reward first; what has none comes last. */
export function levelsOf(rows: TradeInGoodsRow[]): RewardLevel[] {
  const levels = new Map<string, TradeInGoodsRow[]>()
  for (const row of rows) {
    const amount = exact(row.amount).toString()
    levels.set(amount, [...(levels.get(amount) ?? []), row])
  }
  return [...levels]
    .sort(([one], [other]) => exact(other).cmp(exact(one)))
    .map(([, same]) => ({ quota: sum(...same.map(row => row.countLeft)).toNumber(), rows: same }))
}
