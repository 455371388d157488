import { shallowRef } from 'vue'
import { quietly } from '@/common/requests/quietly'
import { readPoints, type PointsTotals } from './calls'

/** How many points a shop or provider has; nothing while that is not known. */
export function usePoints(userId: string | undefined) {
  const totals = shallowRef<PointsTotals>()
  const load = async () => void (totals.value = (await quietly(readPoints(userId))) ?? totals.value)
  return { totals, load }
}
