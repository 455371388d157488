import { globalData } from '@/app/globalData'
import { showDialog, showToast } from '@/app/ui'
import { getPosition, LocationError, type Point } from '@/platform/location'
import { openSettings } from '@/platform/permissions'
import { reverseGeocode, type GeocodedPoint } from '@/platform/places'
import { briefly } from '../navigation/pause'
import { Missing } from '../requests/failure'
import { quietly } from '../requests/quietly'
import { codesTo } from '../session/areas'

declare module '@/app/globalData' {
  interface GlobalData {
    /** The names of the place that was located last, from the province on. */
    located?: string[]
  }
}

export function rememberPlace({ address_component: { province, city, district } }: GeocodedPoint) {
  globalData.located = [province, city, district]
}

/** What the map service knows of a position that the user has located or picked on the map. */
export async function findPlace(position: Point) {
  const found = await reverseGeocode(position)
  rememberPlace(found)
  return found
}

/**
 * The codes on which the wheels of areas start: those of the chosen area, else of the place that was located, else of
 * the user's own unit. Where the areas know a place by other names, its city or province will do.
 */
export function startOfAreas(areas: Parameters<typeof codesTo>[0], chosen: unknown) {
  const { located = [], loginReply: own, recyclingAccount } = globalData
  const upTo = (names: (string | undefined)[]) => names.map((_, at) => names.slice(0, names.length - at).join(''))
  const places = [chosen, ...upTo(located), recyclingAccount?.cityId, ...upTo([own?.provinceName, own?.cityName])]
  for (const place of places) {
    const codes = codesTo(areas, place)
    if (codes) return codes
  }
}

/** Where the user is, as the map service describes it. */
export interface CurrentPlace {
  province: string
  city: string
  district: string
  address: string
  /** GCJ-02. */
  latitude: number
  longitude: number
}

function describe({ address, address_component, location }: GeocodedPoint): CurrentPlace {
  const { province, city, district } = address_component
  return { province, city, district, address, latitude: location.lat, longitude: location.lng }
}

/** A place of which only the position is known, which stands for its address. */
function unnamed(position: Point): CurrentPlace {
  const [latitude, longitude] = [position.latitude, position.longitude].map(degrees => Number(degrees.toFixed(6)))
  return { province: '', city: '', district: '', address: `${latitude},${longitude}`, latitude, longitude }
}

/** How long somebody waits for an address when the position alone will do. */
const patience = 3000

/** Tells why there is no place. */
async function tellLocationProblem(error: unknown) {
  const kind = error instanceof LocationError ? error.kind : 'failed'
  if (kind === 'off') showToast('请打开手机定位')
  else if (kind === 'failed') showToast('网络异常')
  else if (await showDialog({ title: '提示', text: '请打开位置权限' })) await openSettings('location')
}

/** What is known of the phone's position; nothing when there is none, which the user is told. */
async function placeOfPhone(describePosition: (position: Point) => Promise<CurrentPlace>) {
  try {
    return await describePosition(await getPosition())
  } catch (error) {
    void tellLocationProblem(error)
    return undefined
  }
}

/** The current place. Without the map service it has no names, and its coordinates for an address. */
export const locate = () =>
  placeOfPhone(async position => {
    const found = await briefly(quietly(findPlace(position)), patience)
    return found ? describe(found) : unnamed(position)
  })

/** The current place with its province and city, for whom a position alone won't do. */
export const locateByName = () => placeOfPhone(async position => describe(await findPlace(position)))

/** The position for a list or record that can't be read without: tells why there is none, and fails its load. */
export async function needPosition<System extends 'gcj02' | 'wgs84'>(system: System) {
  try {
    return await getPosition(system)
  } catch (error) {
    void tellLocationProblem(error)
    throw new Missing('未获取到当前位置')
  }
}
