import { shallowRef } from 'vue'
import { globalData } from '@/app/globalData'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { isMobile } from '@/common/values/pasted'
import { passes } from '@/common/forms/checks'
import { useEdits } from '@/common/forms/edits'
import { textOfPlace } from '@/common/forms/mapPick'
import { findPlace } from '@/common/forms/place'
import { useLookUp } from '@/common/records/lookUp'
import type { Area, PickAreaNode } from '@/common/session/areas'
import { sameCode } from '@/common/values/codes'
import { getPosition, point, type Point } from '@/platform/location'
import type { GeocodedPoint, Place } from '@/platform/places'
import { ownDealerId, ownUserId, shopId } from '../cart/buyer'
import { salesText } from '../customers/texts'
import { deleteAddress, readAddresses, saveAddress, type DeliveryAddress } from './calls'
import { addressesMayHaveChanged, type AddressOwner } from './editor'

const entriesOf = (address: DeliveryAddress) => ({
  name: salesText(address.dealerContactName),
  phone: salesText(address.dealerContactMobile),
  address: salesText(address.dealerAddress),
  dealerAreaId: salesText(address.dealerAreaId),
  provinces: salesText(address.provName),
  citys: salesText(address.cityName),
  areas: salesText(address.areaName),
  longitude: salesText(address.dealerAddressLongitude),
  latitude: salesText(address.dealerAddressLatitude),
})

/** The parts of a place, none of which stands with those of another one. */
const placeParts = ['address', 'dealerAreaId', 'provinces', 'citys', 'areas', 'longitude', 'latitude'] as const
const noArea = { dealerAreaId: '', provinces: '', citys: '', areas: '' }

/** Only a rep keeps addresses for others; a dealer does so while it orders for a shop. */
function idsFor(dealerId: string, shop: string) {
  if (shop) return { dealerId: shop, userId: shop }
  const isRep = globalData.salesAccount?.userType === 'YW'
  return { dealerId: isRep ? dealerId : globalData.salesUser?.dealer_id || ownDealerId(), userId: ownDealerId() }
}

/**
 * The editor of a delivery address.
 *
 * @param saved the address to edit; of a new one its dealer alone
 * @param findArea looks up the map's city and district names, written together
 */
export function useAddressForm(saved: DeliveryAddress, findArea: (name: string) => Area | undefined) {
  const { query, leave } = usePage<Record<keyof AddressOwner, string>>()
  const { deliverId } = saved
  const dealerId = salesText(saved.dealerId)
  const shop = query.shop || shopId()
  const stored = shallowRef(saved)
  const { form } = useEdits(() => entriesOf(stored.value), placeParts)
  const areaText = () => form.provinces + form.citys + form.areas
  const action = useAction()

  // An address can be saved without any position.
  const phonePosition = shallowRef<Point<'wgs84'>>()
  getPosition('wgs84').then(
    found => (phonePosition.value = found),
    () => {},
  )

  function takeArea(nodes: PickAreaNode[]) {
    const [provinces = '', citys = '', areas = ''] = nodes.map(({ text }) => text)
    Object.assign(form, { dealerAreaId: String(nodes.at(-1)!.value), provinces, citys, areas })
  }

  function takeGeocoded({ address_component: { province, city, district }, ad_info }: GeocodedPoint) {
    // The user has picked the area in the meantime.
    if (form.dealerAreaId) return
    const area = findArea(city + district)
    if (!area) return showToast('定位省市区与系统不符，请手动选择')
    const dealerAreaId = String(ad_info?.adcode || area[2].value)
    Object.assign(form, { dealerAreaId, provinces: province, citys: city, areas: district })
  }

  const geocoding = useLookUp({
    input: () => `${form.latitude},${form.longitude}`,
    load: () => findPlace(point(form.latitude, form.longitude)),
    then: takeGeocoded,
  })

  function takePlace(place: Place) {
    const { longitude, latitude } = place
    // The former area goes at once: it must not stay with the new place when the map service fails.
    Object.assign(form, noArea, {
      address: textOfPlace(place),
      longitude: String(longitude),
      latitude: String(latitude),
    })
    void geocoding.ask()
  }

  /** A colleague may have changed the address since it was listed: only what was entered goes over that. */
  async function readAnew() {
    if (!deliverId || !dealerId) return
    const now = (await readAddresses(dealerId)).find(row => sameCode(row.deliverId, deliverId))
    if (now) stored.value = now
  }

  const ending = (done: string, before?: () => Promise<void>) => ({
    done,
    leaves: 2000,
    async before() {
      // Already now: a change whose answer is lost may have been made too.
      addressesMayHaveChanged.set(true)
      await before?.()
    },
  })

  function fields() {
    const position = Number(form.longitude) && Number(form.latitude) ? form : phonePosition.value
    return {
      ...idsFor(dealerId, query.mycenter === 'true' ? '' : shop),
      ...(deliverId && { deliverId }),
      dealerContactName: form.name,
      dealerContactMobile: form.phone,
      dealerAddress: form.address,
      dealerAreaId: form.dealerAreaId,
      dealerAddressLongitude: position?.longitude ?? '',
      dealerAddressLatitude: position?.latitude ?? '',
      provinces: form.provinces,
      citys: form.citys,
      areas: form.areas,
    }
  }

  function save() {
    const isComplete = passes([
      [!form.name, '请填写收货人'],
      [!form.phone, '请填写手机号'],
      [!isMobile(form.phone), '请输入正确的手机号'],
      [!form.dealerAreaId, '请选择地区'],
      [!areaText(), '地区信息与系统不符，请手动选择', '所在地区'],
      [!form.address, '请填写详细地址'],
    ])
    if (!isComplete) return
    return action.run({ ...saveAddress(fields), overlay: '保存中', ...ending('保存成功', readAnew) })
  }

  const remove = () =>
    action.run({
      ...deleteAddress(saved, shop || ownUserId()),
      ask: '是否删除此收货地址',
      overlay: '删除中',
      ...ending('删除成功'),
      // The list below shows what has become of it.
      changed: () => leave(),
    })

  return { form, areaText, takeArea, takePlace, save, remove, running: action.running }
}
