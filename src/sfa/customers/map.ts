import { exact, rounded } from '@/common/values/numbers'
import type { MapPolygon, Spot } from '@/platform/map/map'
import type { GridArea } from './calls'
import type { SalesDealer } from './records'

export const gridColour = '#FF7F50'

export const spotOf = (customer: SalesDealer) => ({
  latitude: Number(customer.dealerAddressLatitude),
  longitude: Number(customer.dealerAddressLongitude),
})

export const hasPosition = (customer: SalesDealer) => Object.values(spotOf(customer)).every(Boolean)

export const pinOf = (customer: SalesDealer) => ({ ...spotOf(customer), id: String(customer.dealerId), customer })

export function gridPoint(text = ''): Spot {
  const [longitude, latitude] = text.split(',').map(Number)
  return { latitude, longitude }
}

export const gridPolygons = ({ area_boundaries = '' }: GridArea): MapPolygon[] =>
  area_boundaries
    .split('$')
    .filter(Boolean)
    .map(ring => ({ points: ring.split(';').map(gridPoint), color: gridColour }))

/** Our part of what the shop sells, in percent. */
export function salesShare({ shopSales, companySales }: Pick<SalesDealer, 'shopSales' | 'companySales'>) {
  const areCounts = [shopSales, companySales].every(count => /^\d+$/.test(String(count)))
  return areCounts && Number(shopSales) ? rounded(exact(companySales).times(100).div(exact(shopSales))) : '0'
}

export function distanceText(distance: SalesDealer['distance']) {
  const metres = parseFloat(String(distance))
  return Number.isFinite(metres) ? String(Math.round(metres)) : '- -'
}
