import { globalData } from '@/app/globalData'
import { showDialog, showToast } from '@/app/ui'
import { getPosition, LocationError, type Point } from '@/platform/location'
import { openSettings } from '@/platform/permissions'
import { reverseGeocode, type GeocodedPoint } from '@/platform/places'
import { Missing } from '../requests/failure'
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
  const { located = [], loginUserSysPlatform: own, userList } = globalData
  const upTo = (names: (string | undefined)[]) => names.map((_, at) => names.slice(0, names.length - at).join(''))
  const places = [chosen, ...upTo(located), userList?.cityId, ...upTo([own?.provinceName, own?.cityName])]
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

/** Tells why there is no place. */
async function tellLocationProblem(error: unknown) {
  const kind = error instanceof LocationError ? error.kind : 'failed'
  if (kind === 'off') showToast('请打开手机定位')
  else if (kind === 'failed') showToast('网络异常')
  else if (await showDialog({ title: '提示', text: '请打开位置权限' })) await openSettings('location')
}

/** The current place; nothing when it can't be had, which the user is told. */
export async function locate(): Promise<CurrentPlace | undefined> {
  try {
    return describe(await findPlace(await getPosition()))
  } catch (error) {
    void tellLocationProblem(error)
    return undefined
  }
}

/** The position for a list or record that can't be read without: tells why there is none, and fails its load. */
export async function needPosition<System extends 'gcj02' | 'wgs84'>(system: System) {
  try {
    return await getPosition(system)
  } catch (error) {
    void tellLocationProblem(error)
    throw new Missing('未获取到当前位置')
  }
}
