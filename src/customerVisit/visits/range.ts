import { mapPosition } from '@/common/values/positions'
import { isSet } from '@/common/values/codes'
import { kilometresBetween } from '@/common/values/distance'
import { locate, type CurrentPlace } from '@/common/forms/place'
import type { VisitCustomer } from './records'

type Store = Pick<VisitCustomer, 'user_lat' | 'user_lng'>

export const hasPosition = ({ user_lat, user_lng }: Store) => isSet(user_lat) && isSet(user_lng)

/** Below 3 km. A store without a position is nowhere near. */
function isNear({ latitude, longitude }: CurrentPlace, store: Store) {
  if (!hasPosition(store)) return false
  const position = mapPosition({ longitude: store.user_lng!, latitude: store.user_lat! })
  return kilometresBetween(latitude, longitude, position.latitude, position.longitude) < 3
}

/** Where the visitor stands, and whether that is at the store. Nothing when it can't be told; the user knows why. */
export async function locateAt(store: Store) {
  const place = await locate()
  return place && { place, near: isNear(place, store) }
}

export type FoundAt = NonNullable<Awaited<ReturnType<typeof locateAt>>>
