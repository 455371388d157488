import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import type { PickAreaNode } from '@/common/session/areas'
import { textOfPlace, useMapPick } from '@/common/forms/mapPick'
import type { Place } from '@/platform/places'
import { createStore, type Coordinates, type CreatedStore } from './calls'

export const emptyStore = {
  shrname: '',
  addtext: '',
  /** Of a place chosen on the map. */
  dealerAddressLongitude: '' as string | number,
  dealerAddressLatitude: '' as string | number,
  province: '',
  city: '',
  area: '',
  areaId: '' as string | number,
  pickarea: '',
}

/**
 * The form for a store that is not in the list yet.
 *
 * @param phone the phone's position, where the store stands unless a place was chosen on the map
 */
export function useNewStore(
  form: typeof emptyStore,
  phone: () => Coordinates,
  created: (store?: CreatedStore) => void,
) {
  const action = useAction()

  function takeArea([province, city, area]: PickAreaNode[]) {
    const names = { province: province?.text ?? '', city: city?.text ?? '', area: area?.text ?? '' }
    Object.assign(form, names, { pickarea: Object.values(names).join(''), areaId: area?.value ?? '' })
  }

  const findArea = useMapPick(
    () => undefined,
    found => {
      const { province = '', city = '', district = '' } = found?.address_component ?? {}
      const areaId = found?.ad_info?.adcode ?? ''
      Object.assign(form, { province, city, area: district, pickarea: province + city + district, areaId })
    },
  )

  function takePlace(place: Place) {
    Object.assign(form, {
      addtext: textOfPlace(place),
      dealerAddressLongitude: place.longitude,
      dealerAddressLatitude: place.latitude,
      // That of the former place.
      ...{ province: '', city: '', area: '', pickarea: '', areaId: '' },
    })
    return findArea(place)
  }

  function submit() {
    const { shrname: storeName, addtext: address, province, city, area, areaId } = form
    const place = { longitude: form.dealerAddressLongitude, latitude: form.dealerAddressLatitude }
    const { longitude, latitude } = place.longitude ? place : phone()
    const isFilled = passes([
      [!storeName, '请填写门店名称'],
      [!areaId, '请选择所在地区'],
      [!address, '请填写门店地址'],
      [!longitude, '未获取到当前位置，请通过自动定位选择门店位置'],
    ])
    if (!isFilled) return
    return action.run({
      ...createStore({
        addressLongitude: longitude,
        addressLatitude: latitude,
        storeName,
        address,
        province,
        city,
        area,
      }),
      overlay: '提交中',
      then(store) {
        clear()
        created(store)
      },
    })
  }

  /** The chosen region stays. */
  const clear = () =>
    Object.assign(form, { addtext: '', shrname: '', dealerAddressLongitude: '', dealerAddressLatitude: '' })

  return { form, submitting: action.running, takeArea, takePlace, submit, clear }
}

export type NewStore = ReturnType<typeof useNewStore>
