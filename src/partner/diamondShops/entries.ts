/*
 * Turns an application into the text rows of its form, and lists what is still wrong with such a
 * form. `entriesOf` makes a string of each field, so the checks can treat an empty text as a
 * missing entry.
 */
import type { Check } from '@/common/forms/checks'
import { fileIds } from '@/common/values/codes'
import { typedFigure } from '@/common/values/figures'
import type { DiamondApplication } from './records'

/** What an application sends beside its shop. */
export const sentFields = [
  ...(['userLicenseImgId', 'userDoorImgId', 'userAddress', 'userLat', 'userLng', 'userAreaId'] as const),
  ...(['birthdayDate', 'anniversaryMonth', 'signBatteryCount', 'agreementImgId'] as const),
  ...(['shopInsideVideo', 'shopOutsideVideo'] as const),
]
/**
 * `aNamePath` belongs to the form but not to what is sent; the area goes out as `userAreaId`.
 */
const fields = [...sentFields, 'aNamePath'] as const

/** The rows of the form, each as text; file ids are joined by ",". An id of "0" is none. */
export type Entries = Record<(typeof fields)[number], string>

export function entriesOf(application: Partial<DiamondApplication>) {
  const rows = fields.map(field => {
    const text = String(application[field] ?? '')
    // The pattern also matches `userAreaId`, so an area of "0" becomes empty and fails its check.
    return [field, /Id$|Video$/.test(field) ? fileIds(text).join() : text]
  })
  return Object.fromEntries(rows) as Entries
}

export function checksOf(form: Entries): Check[] {
  // Without a readable figure only the first count check fires, since NaN < 120 is false; 119
  // fails the second, 120 passes.
  const count = typedFigure(form.signBatteryCount)
  return [
    [!form.userAreaId, '请选择所在地区'],
    [!form.userAddress, '请填写详细地址'],
    [!form.userDoorImgId, '请上传门头照片'],
    [!form.userLicenseImgId, '请上传营业执照'],
    [!form.birthdayDate, '请选择领取生日福利日期'],
    [!form.anniversaryMonth, '请选择计划店庆月份'],
    [count === undefined, '请输入门店签约年销量只数'],
    [Number(count) < 120, '年销量只数不可小于120只'],
    [fileIds(form.agreementImgId).length < 2, '请上传两张钻石店协议', '钻石店协议'],
    [!form.shopInsideVideo, '请上传门店及周边环境视频'],
    [!form.shopOutsideVideo, '请上传店内环境视频'],
  ]
}
