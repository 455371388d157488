import { computed } from 'vue'
import { globalData } from '@/app/globalData'
import { usePage } from '@/app/page'
import { withQuery } from '@/app/registry'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { splitCodes } from '@/common/values/codes'
import { useDraft } from '@/common/forms/draft'
import { textOfPlace } from '@/common/forms/mapPick'
import { usePhotoUpload } from '@/common/forms/photo'
import { needPosition } from '@/common/forms/place'
import { useRecord } from '@/common/records/record'
import type { PickAreaNode } from '@/common/session/areas'
import { ownMobile } from '@/common/session/current'
import type { Place } from '@/platform/places'
import { rememberMember, type MemberAccount } from './accounts'
import { applyAsCaptain, readBrands, readRegion, type Coordinates } from './calls'
import { correctsApplication } from './entry'
import { logInFirst } from './invitation'

const empty = {
  companyName: '',
  contactName: '',
  contactMobile: '',
  areaId: '' as string | number,
  pickarea: '',
  address: '',
  lon: '' as string | number,
  lat: '' as string | number,
  brands: [] as string[],
  imgId: '' as string | number,
  /** A rejected application is corrected. */
  nopass: false,
  d_why: '',
}

const rejected = (account: MemberAccount = {}): typeof empty => ({
  companyName: account.d_company_name ?? '',
  contactName: account.d_contact_name ?? '',
  contactMobile: account.d_contact_mobile ?? '',
  areaId: account.d_area_id ?? '',
  pickarea: '',
  address: account.d_address ?? '',
  lon: account.d_lon ?? '',
  lat: account.d_lat ?? '',
  brands: splitCodes(account.d_brand).filter(Boolean),
  imgId: account.d_business_license_img_id ?? '',
  nopass: true,
  d_why: account.d_why ?? '',
})

/** The application of a second-tier wholesaler, which is reviewed on the server. */
export function useApplication() {
  const page = usePage()
  const form = useDraft('application', empty)
  page.onOpen(() => void (correctsApplication.take() && Object.assign(form, rejected(globalData.memberAccount))))
  form.contactMobile ||= ownMobile()

  /** Where the shop stands unless a place was chosen on the map. */
  let position: Coordinates = { longitude: '', latitude: '' }
  if (!form.nopass && !form.lon)
    needPosition('wgs84').then(
      found => void (position = found),
      () => {},
    )

  const brands = useRecord(readBrands)
  /** They stand in for a list that can't be read. */
  const sentBrands = [...form.brands]
  const chips = computed(() =>
    (brands.data.value ?? sentBrands).map(name => ({ name, value: name, check: form.brands.includes(name) })),
  )
  function toggleBrand(name: string) {
    form.brands = form.brands.includes(name) ? form.brands.filter(brand => brand !== name) : [...form.brands, name]
  }

  const region = useRecord(async () => (form.areaId && !form.pickarea ? readRegion(form.areaId) : ''))
  const areaText = computed(() => form.pickarea || region.data.value || '')
  const takeArea = (areas: PickAreaNode[]) =>
    Object.assign(form, { pickarea: areas.map(({ text }) => text).join(''), areaId: areas.at(-1)?.value ?? '' })

  const takePlace = (place: Place) =>
    Object.assign(form, { address: textOfPlace(place), lon: place.longitude, lat: place.latitude })

  const photo = usePhotoUpload()
  async function takeLicence() {
    const reply = await photo.take()
    if (reply?.id) form.imgId = reply.id
  }

  /** The entry page tells how the review goes. */
  function showReview() {
    rememberMember('EP')
    page.page.finished = true
    page.later(2000, () => page.replacePage('/partner/pages/index/index'))
  }

  const action = useAction()
  function apply() {
    const { companyName, contactName, contactMobile, areaId, address, imgId } = form
    const { longitude: lon, latitude: lat } = form.lon ? { longitude: form.lon, latitude: form.lat } : position
    if (!contactMobile) return logInFirst(page, withQuery('/partner/pages/index/reguser2', {}))
    // In the order of the list, without brands that it no longer has.
    const brand = chips.value.flatMap(({ name, check }) => (check ? name : [])).join(',')
    const isFilled = passes([
      [!companyName, '请填写门店名称'],
      [!contactName, '请填写联系人姓名'],
      [!areaId, '请选择所在地区'],
      [!address, '请填写详细地址'],
      [!imgId, '请上传图片', '营业执照'],
      [!brand, '请选择品牌'],
    ])
    if (!isFilled) return
    return action.run({
      ...applyAsCaptain(
        { companyName, contactName, contactMobile, imgId, areaId, address, lon, lat, brand },
        form.nopass,
      ),
      overlay: '提交中',
      done: '提交成功，请等待审核',
      leaves: true,
      changed: showReview,
      then: showReview,
    })
  }

  return {
    form,
    brands,
    chips,
    toggleBrand,
    region,
    areaText,
    takeArea,
    takePlace,
    takeLicence,
    apply,
    /** A running upload would leave the application with the old photo. */
    isBusy: computed(() => action.running.value || photo.running.value),
  }
}
