import type { CurrentPlace } from '@/common/forms/place'
import { callOrders } from '../orders/calls'

export type CheckInPlace = Pick<CurrentPlace, 'address' | 'latitude' | 'longitude'>

/** A place as orders carry it: GCJ-02, as the map service gave it. */
export const placeFields = ({ latitude, longitude, address }: CheckInPlace) => ({
  qdLat: latitude,
  qdLng: longitude,
  qdAdder: address,
})

/** The backend decides whether the place is near enough to the seller. A repeat does no harm. */
export const sendCheckIn = (recordId: string, { latitude, longitude }: CheckInPlace) =>
  callOrders('fwsQd', { recordId, qdLat: latitude, qdLng: longitude })
