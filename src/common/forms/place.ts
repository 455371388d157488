import { showDialog, showToast } from '@/app/ui'
import { getPosition, LocationError } from '@/platform/location'
import { openSettings } from '@/platform/permissions'
import { reverseGeocode, type GeocodedPoint } from '@/platform/places'
import { Missing } from '../requests/failure'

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
    return describe(await reverseGeocode(await getPosition()))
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
