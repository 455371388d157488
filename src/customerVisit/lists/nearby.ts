import { mapPosition } from '@/common/values/positions'
import { picture } from '@/common/pictures/pictures'
import { drawnIn, type MapArea, type MapMarker } from '@/platform/map/map'
import { hasPosition } from '../visits/range'
import { typeText, type VisitCustomer } from '../visits/records'

/** Here everybody who is neither provider nor shop is called a dealer. */
export const withType = (customer: VisitCustomer) =>
  typeText(customer.user_type) ? customer : { ...customer, user_type: 'JXS' }

interface Pin {
  at: number
  text: string
  latitude: number
  longitude: number
}

/** Numbered as the rows of the list are. Whoever has no position has no pin, but keeps the number. */
export const pinsOf = (customers: VisitCustomer[]): Pin[] =>
  customers.flatMap((customer, at) => {
    if (!hasPosition(customer)) return []
    const text = `${at + 1}${typeText(withType(customer).user_type)}`
    return { ...mapPosition({ longitude: customer.user_lng!, latitude: customer.user_lat! }), at, text }
  })

/** What to draw on the part of the map in view. Every pin has its text; it is written where it covers no other. */
export function markersIn(area: MapArea, pins: Pin[]): MapMarker[] {
  const [width, height] = [(area.east - area.west) * 0.17, (area.north - area.south) * 0.1]
  const written: Pin[] = []
  return drawnIn(area, pins).map(pin => {
    const { at, text, latitude, longitude } = pin
    const hasRoom = written.every(
      other => Math.abs(other.longitude - longitude) > width || Math.abs(other.latitude - latitude) > height,
    )
    if (hasRoom) written.push(pin)
    const icon = { icon: picture('visits/marker'), width: 20, height: 30 }
    return { ...icon, id: String(at + 1), latitude, longitude, name: text, label: hasRoom ? text : undefined }
  })
}
