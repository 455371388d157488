/*
 * A car owner's report of batteries is kept here as one draft form, from the first entry to its
 * submission. The district is picked by hand through takeArea or comes with a place through
 * takePlace, and both write into the same form. Battery codes pass through the code entry, which
 * fills in the product behind each. Submitting finishes the codes first, then checks the form, and
 * only then sends it; a success opens the form's page anew, a refusal is told to the user.
 */
import { ref } from 'vue'
import { usePage } from '@/app/page'
import { showDialog, showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { isMobile } from '@/common/values/pasted'
import type { BatteryGoods } from '@/common/trade/batteryGoods'
import { passes, type Check } from '@/common/forms/checks'
import { useDraft } from '@/common/forms/draft'
import { tellStrangeArea } from '@/common/forms/mapPick'
import type { Refusal } from '@/common/requests/reply'
import type { Area, PickAreaNode } from '@/common/session/areas'
import { useCodeEntry } from '@/afterSale/parts/codeEntry'
import { newKey, type PartRow } from '@/afterSale/parts/rows'
import type { GeocodedPoint } from '@/platform/places'
import { submitReport } from './calls'
import type { JointType } from './records'

/**
 * goodsBrand comes from the product found for the barcode, so an entry without it is incomplete.
 */
export interface ReportedBattery extends PartRow {
  goodsBarcode: string
  goodsBrand: string
  goodsSku?: string
  goodsSeries?: string
  goodsModel?: string
  goodsCount?: string
  /** Type, series and brand as they are shown; never sent. */
  goods_model_brand?: string
  carOwnerCarLicense?: string
}

/**
 * Called anew for each entry, since every row needs a key of its own.
 */
const blankBattery = (): ReportedBattery => ({ key: newKey(), goodsBarcode: '', goodsBrand: '' })

interface ReportFields {
  carOwnerName: string
  carOwnerMobile: string
  jointType: JointType
  carOwnerAreaId: number | string
  carOwnerAddress: string
  carOwnerAddressLng: number | ''
  carOwnerAddressLat: number | ''
  provinceName: string
  /** Sent once a district was picked by hand. */
  dealerAreaId?: number | string
}

/**
 * Address and coordinates are emptied together, so that no old point is left beside a new
 * district.
 */
const noPlace = { carOwnerAddress: '', carOwnerAddressLng: '', carOwnerAddressLat: '' } as const

const blankReport = (): ReportFields => ({
  carOwnerName: '',
  carOwnerMobile: '',
  jointType: '自行前往门店',
  carOwnerAreaId: '',
  ...noPlace,
  provinceName: '',
})

/**
 * A function, so that each form gets its own report and its own list, which are changed in place.
 */
const blankForm = () => ({
  report: blankReport(),
  /** The area as it is shown. */
  pickarea: '',
  /** The present district was picked by hand, not found by the place. */
  isOwnArea: false,
  batteries: [blankBattery()],
})
export type ReportForm = ReturnType<typeof blankForm>

/** The district comes first, the place in it second. */
export function takeArea(form: ReportForm, areas: PickAreaNode[]) {
  // The last node is the innermost area picked; an empty pick gives '', which the checks refuse.
  const id = areas.at(-1)?.value ?? ''
  Object.assign(form.report, noPlace, { carOwnerAreaId: id, dealerAreaId: id })
  form.pickarea = areas.map(({ text }) => text).join('')
  form.isOwnArea = true
}

/**
 * The place gives the address, and the district with it. One that the area tree doesn't know leaves no district, except
 * the one that the user has picked: there is no other way to report from there.
 */
export function takePlace(form: ReportForm, found: GeocodedPoint | undefined, area: Area | undefined) {
  // True only for a district picked by hand while the tree has none for the place: then the
  // address changes, but district id and shown area stay.
  const keepsArea = form.isOwnArea && !area
  if (found) {
    const { province, city, district } = found.address_component
    Object.assign(form.report, {
      carOwnerAddress: found.address,
      carOwnerAddressLng: found.location.lng,
      carOwnerAddressLat: found.location.lat,
      provinceName: province,
    })
    if (!keepsArea) form.pickarea = [province, city, district].join('/')
  }
  if (!keepsArea) {
    // The third entry of the area is the district. Without an area the id becomes '', and the
    // report can't be sent until a district is chosen.
    form.report.carOwnerAreaId = area?.[2].value ?? ''
    form.isOwnArea = false
  }
  if (!found || !(area || keepsArea)) tellStrangeArea()
}

/**
 * The order matters: an empty mobile number gets its own message before its form is tested.
 * Batteries are counted from 1, so the entry at index 1 is reported as 电池信息2.
 */
const reportChecks = ({ report, batteries }: Pick<ReportForm, 'report' | 'batteries'>): Check[] => [
  [!report.carOwnerName, '请输入车主姓名'],
  [!report.carOwnerMobile, '请输入车主手机号'],
  [!isMobile(report.carOwnerMobile), '请输入正确的手机号'],
  [!report.jointType, '请选择联保方式'],
  [!report.carOwnerAreaId, '请选择所在地区'],
  [!report.carOwnerAddress, '请填写详细地址'],
  ...batteries.map<Check>(({ goodsBarcode, goodsBrand }, at) => [
    !goodsBarcode || !goodsBrand,
    `请填写完整电池信息${at + 1}`,
    `电池信息${at + 1}电池条码`,
  ]),
]

/**
 * The fields are picked one by one, which keeps the row's key and the shown product text out of
 * the request. Undefined ones vanish in the JSON. The barcode is put in capitals only in what is
 * sent, not in the form.
 */
const goodsOf = (batteries: ReportedBattery[]) =>
  JSON.stringify(
    batteries.map(
      ({ goodsBarcode, goodsBrand, goodsSku, goodsSeries, goodsModel, goodsCount, carOwnerCarLicense }) => ({
        goodsBarcode: goodsBarcode.toUpperCase(),
        goodsBrand,
        goodsSku,
        goodsSeries,
        goodsModel,
        goodsCount,
        carOwnerCarLicense,
      }),
    ),
  )

/**
 * Called without goods it still names every product field, so assigning the result wipes the
 * former product. Barcode and car licence are not among them and survive.
 */
const productOf = (goods: BatteryGoods = {}) => ({
  goodsSku: goods.goods_sku,
  goodsBrand: goods.goods_brand ?? '',
  goodsSeries: goods.goods_series,
  goodsModel: goods.goods_model,
  goods_model_brand: goods.goods_model_brand,
  goodsCount: '1',
})

/** A car owner's report: its form, its batteries and its submission. */
export function useReport() {
  const { query, replacePage } = usePage<{ s: string }>()
  const form = useDraft('report', blankForm())

  // Takes away the product but leaves the barcode as entered; the empty brand then stops a
  // submission.
  const forget = (battery: ReportedBattery) => void Object.assign(battery, productOf())
  const codes = useCodeEntry<ReportedBattery>('report', {
    rows: () => form.batteries,
    fill: (battery, goods) => void Object.assign(battery, productOf(goods)),
    forget,
    empty(battery) {
      forget(battery)
      battery.goodsBarcode = ''
    },
  })

  const action = useAction()
  const isUnmatched = ref(false)

  function reported() {
    // The next car owner at this phone begins anew.
    replacePage('/cloud/pages/joint-guarantee/createOrder', query)
    return showDialog({ text: '提交成功', showCancel: false })
  }

  // This one refusal is known only by its wording, and is kept as a state instead of a passing
  // toast.
  function refused({ message }: Refusal) {
    if (message.includes('该区域无法匹配')) isUnmatched.value = true
    else showToast(message)
  }

  // The form is read when this runs, after the codes are finished, so products filled in just
  // before are checked and sent too.
  const send = () =>
    passes(reportChecks(form)) &&
    action.run({
      ...submitReport({
        openId: query.s ?? '',
        ...form.report,
        jointPolicyOrderGoodsJson: goodsOf(form.batteries),
      }),
      overlay: '提交中',
      then: reported,
      refused,
    })

  return {
    form,
    codes,
    /** No shop or provider serves the area. */
    isUnmatched,
    addBattery: () => void form.batteries.push(blankBattery()),
    deleteBattery: (at: number) => void form.batteries.splice(at, 1),
    submit: () => codes.finish(send),
    // Covers both stages of a submission, the finishing of the codes and the sending.
    isBusy: () => codes.running.value || action.running.value,
  }
}
