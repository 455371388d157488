/*
 * Estimates what picked groups of batteries would fetch at a unit's prices, and names what keeps a
 * unit from being priced. The price row found for a group's type also decides which of its
 * measures is multiplied by the price.
 */
import { exact, sum } from '@/common/values/numbers'
import type { PriceRuleRow } from '@/common/values/prices'
import { tonnes } from '../orders/lines'
import { allTypes, priceFor } from '../prices/prices'
import { groupName, type Measures, type OldBatteryGroup } from '../stock/selection'

/**
 * By "ZL" a group of 2500 kilograms counts as 2.5 tonnes. A mode that matches none of the three
 * codes, or is missing, counts `JB`.
 */
function quantityOf({ weight, AH, JB, count }: OldBatteryGroup, mode?: string) {
  if (mode === 'ZL') return tonnes(weight)
  return exact(mode === 'AH' ? AH : mode === 'ZS' ? count : JB)
}

/** What a group would fetch at a unit's prices; 0 when none applies. */
export function groupAmount(group: OldBatteryGroup, prices: PriceRuleRow[]) {
  const row = priceFor(group.typeName, prices)
  return quantityOf(group, row?.gpSaleRuleCode).times(exact(row?.gpPrice))
}

export const estimateOf = (groups: OldBatteryGroup[], prices: PriceRuleRow[]) =>
  sum(...groups.map(group => groupAmount(group, prices)))

export function totalsOfGroups(groups: OldBatteryGroup[]): Measures {
  const total = (name: keyof Measures) => sum(...groups.map(group => group[name]))
  return { count: total('count').toNumber(), weight: total('weight'), AH: total('AH'), JB: total('JB') }
}

/** Why a unit with these prices can't be sold to, if so. */
export function missingPrice(groups: OldBatteryGroup[], prices: PriceRuleRow[]) {
  if (!prices.length) return '此单位价格没有维护'
  // Only the first row is looked at for a price that covers all types.
  if (prices[0].gpRuleName === allTypes) return undefined
  // Of several unpriced groups the last one is named.
  const unpriced = groups.filter(group => !prices.some(row => row.gpRuleName === group.typeName)).at(-1)
  return unpriced && `此单位${groupName(unpriced.typeName)}价格没有维护`
}
