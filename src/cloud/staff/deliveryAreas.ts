import { listIn } from '@/common/requests/reply'
import type { SubProviderProfile } from './records'

/** A region is named by what stands before its first "区". */
function regionOf(maxArea: unknown) {
  const [name, ...rest] = String(maxArea ?? '').split('区')
  return rest.length ? name : ''
}

interface SubProviderDeliveryArea {
  region: string
  /** The province and its cities. */
  place: string
}

export const deliveryAreas = ({ dealerAreaInfoStr }: SubProviderProfile): SubProviderDeliveryArea[] =>
  listIn(dealerAreaInfoStr).flatMap(entry => {
    const [area] = listIn(entry)
    return area ? { region: regionOf(area.maxArea), place: `${area.pro ?? ''}(${listIn(area.city).join(',')})` } : []
  })
