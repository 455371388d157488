import { defineHandOver } from '@/common/navigation/handOver'
import { isEmpty } from '../amounts'
import type { Figure } from '../orders/records'
import type { RecyclerChoice } from '../units/units'

/** An outlet as a centre sees it. */
export interface OutletRelationRow extends RecyclerChoice {
  /** How many of its batteries wait for sale, and how many it has sold. */
  wxs?: Figure
  yxs?: Figure
}

export const openedOutlet = defineHandOver<OutletRelationRow>('hsgcDetItem')

/** Each id once: whole numbers first, rising, then the others. */
export function idsOf(outlets: OutletRelationRow[]) {
  const ids = [...new Set(outlets.flatMap(({ record_id }) => (isEmpty(record_id) ? [] : String(record_id))))]
  const isWhole = (id: string) => /^\d+$/.test(id)
  return [...ids.filter(isWhole).sort((one, other) => Number(one) - Number(other)), ...ids.filter(id => !isWhole(id))]
}
