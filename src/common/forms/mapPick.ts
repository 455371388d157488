import { showToast } from '@/app/ui'
import { point } from '@/platform/location'
import { findAddress, type GeocodedPoint, type Place } from '@/platform/places'
import { useAction } from '../records/action'
import type { Area } from '../session/areas'
import { rememberPlace } from './place'

export const tellStrangeArea = () => showToast('定位省市区与系统不符，请手动选择')

/** The address of a picked place with its name, unless one of them holds the other. */
export const textOfPlace = ({ address, name }: Place) =>
  name.includes(address) ? name : address.includes(name) ? address : address + name

/**
 * For forms that take the address and the district of a place picked on the map: gives the handler of `LocateButton`.
 *
 * @param findArea the `find` of the form's `AreaRow`
 * @param take gets the address, or nothing where the map service knows none, and the district, or nothing when the area
 *   tree has none of these names
 */
export function useMapPick(
  findArea: (name: string, province: string) => Area | undefined,
  take: (found: GeocodedPoint | undefined, area: Area | undefined) => unknown,
) {
  const action = useAction()
  return ({ latitude, longitude }: Place) =>
    action.read({
      overlay: '加载中',
      load: () => findAddress(point(latitude, longitude)),
      then(found) {
        if (found) rememberPlace(found)
        const { province, city, district } = found?.address_component ?? {}
        take(found, province ? findArea(`${city}${district}`, province) : undefined)
      },
    })
}
