import { shallowRef } from 'vue'
import { requests } from '@/common/backend'
import { askQuietly } from '@/common/quietly'

export interface PointsTotals {
  /** All that were ever earned. */
  ZJF?: number
  /** Those that can still be spent. */
  dWalletIntegral?: number
}

/** How many points a shop or provider has; 0 until that is known. */
export function usePoints(uId: string | undefined) {
  const totals = shallowRef<PointsTotals>({})
  const load = async () => {
    const reply = await askQuietly(
      requests.doPostRecycle<PointsTotals | null>('appUserService/queryDealerWorkerJFByWId', { uId }),
    )
    totals.value = reply?.data ?? {}
  }
  return { totals, load }
}
