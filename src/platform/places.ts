import { writeQuery } from '@/app/registry'
import { settings } from '@/app/settings'
import { http, NetworkError } from './http'
import type { CoordinateSystem, Point } from './location'
import { openPart } from './parts/openPart'

export interface Place {
  name: string
  address: string
  /** GCJ-02. */
  latitude: number
  longitude: number
}

interface Spot {
  lat: number
  lng: number
}

interface FoundPlace {
  id?: string
  title: string
  address: string
  location: Spot
}

/** What the map service tells of a point. */
export interface GeocodedPoint {
  address: string
  address_component: { province: string; city: string; district: string; street?: string; street_number?: string }
  /** GCJ-02, whatever the point was asked in. */
  location: Spot
  /** The six-digit district code. */
  ad_info?: { adcode?: string; name?: string }
  address_reference?: { town?: { id: string; title?: string } }
  formatted_addresses?: { recommend?: string }
  pois?: FoundPlace[]
}

interface MapReply {
  status: number
  message?: string
  result?: GeocodedPoint
  data?: FoundPlace[]
}

async function ask(path: string, fields: Record<string, unknown>): Promise<MapReply> {
  const query = writeQuery({ ...fields, key: settings.mapKey })
  const { text } = await http.send({
    method: 'GET',
    url: `${settings.mapBase}${path}?${query}`,
    headers: {},
    timeout: 15000,
  })
  let reply: MapReply | undefined
  try {
    reply = JSON.parse(text)
  } catch {
    // A gateway's error page.
  }
  if (reply?.status === 0) return reply
  console.warn(`地图服务 ${path}`, reply?.status, reply?.message)
  throw new NetworkError(path)
}

const written = ({ latitude, longitude }: Omit<Point, 'system'>) => `${latitude},${longitude}`

/** How the map service numbers the systems in which it can be asked. */
const kinds: Record<CoordinateSystem, number | undefined> = { wgs84: 1, bd09: 3, gcj02: undefined }

async function askAddress(point: Point<CoordinateSystem>, fields: Record<string, unknown> = {}) {
  const kind = kinds[point.system]
  const reply = await ask('ws/geocoder/v1/', { location: written(point), ...(kind && { coord_type: kind }), ...fields })
  return reply.result
}

async function geocode(point: Point<CoordinateSystem>, fields?: Record<string, unknown>) {
  const result = await askAddress(point, fields)
  if (!result) throw new NetworkError('ws/geocoder/v1/')
  return result
}

/** Asks the map service where a point lies. Fails with a `NetworkError`, also when the service refuses. */
export const reverseGeocode = (point: Point<CoordinateSystem>) => geocode(point)

/** The same for a point that may lie where there are no addresses: gives nothing there. */
export const findAddress = (point: Point) => askAddress(point)

const toPlace = ({ title, address, location }: FoundPlace): Place => ({
  name: title,
  address,
  latitude: location.lat,
  longitude: location.lng,
})

/** Places whose name or address fits a text, the near ones first. Fails with a `NetworkError`. */
export async function searchPlaces(text: string, near?: Point) {
  const { data = [] } = await ask('ws/place/v1/suggestion', {
    keyword: text,
    ...(near && { location: written(near) }),
    page_size: 20,
  })
  // Bus lines and the like have no place of their own.
  return data.filter(({ location }) => location?.lat).map(toPlace)
}

/** The point itself and what lies around it. Fails with a `NetworkError`. */
export async function nearbyPlaces(point: Point): Promise<Place[]> {
  const { address, formatted_addresses, pois = [] } = await geocode(point, { get_poi: 1 })
  const { latitude, longitude } = point
  return [{ name: formatted_addresses?.recommend || address, address, latitude, longitude }, ...pois.map(toPlace)]
}

/** Lets the user choose a place on a map; nothing when that was cancelled. */
export const choosePlace = (start?: Point) => openPart<Place>(() => import('./map/PlacePicker.vue'), { start })

/** Shows a place on the map, from where the phone's map app leads there. */
export const openPlace = (place: Place) => openPart<void>(() => import('./map/PlaceView.vue'), { place })
