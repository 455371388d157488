import { useAction } from '@/common/action'
import { validateTel } from '@/common/appUtils'
import { accepted, requests, type BackendReply, type Fields } from '@/common/backend'
import { isSet } from '@/common/codes'
import { certificateHint, noCertificate, tickedCodes } from './codes'
import type { Shop, ShopForm } from './form'

/** What is wrong, and the words for it. */
export type Check = [wrong: boolean, message: string]

/** The first thing that is wrong, or nothing. */
export const problemOf = (checks: Check[]) => checks.find(([wrong]) => wrong)?.[1]

export const basicChecks = (form: ShopForm, needsSuperior: boolean): Check[] => [
  [needsSuperior && !isSet(form.userPid), '上级服务商不能为空'],
  [!form.storeName, '门店名称不能为空'],
  [!form.userContactName, '联系人不能为空'],
  [!form.userContactPhone, '手机号码不能为空'],
  [!validateTel(form.userContactPhone), '请输入正确的手机号'],
  [form.needcode && !form.mobileVerifyCode, '验证码不能为空'],
  [!form.districtName, '所在地区不能为空'],
  [!form.userAddress, '详细地址不能为空'],
  [!form.userSaleType, '请选择销售渠道'],
  [!form.userClass, '请选择用户分类'],
]

export const photoChecks = (form: ShopForm, noLicence = '请上传营业执照'): Check[] => [
  [!isSet(form.imgid3), '请上传门头照片'],
  [!isSet(form.imgid2), noLicence],
]

export const scopeCheck = (form: ShopForm): Check => [!tickedCodes(form.userBusinessList), '请选择经营范围']

export const sectionChecks = ({ showzz, recordSignType, imgid1, dswd, cloud }: ShopForm): Check[] => [
  [showzz && (!recordSignType || recordSignType === certificateHint), '请选择资质证书类型，必填'],
  [showzz && recordSignType !== noCertificate && !isSet(imgid1), '请上传资质证书图片'],
  [dswd && !cloud.wdCompanyName, '请填写商家企业名称'],
  [dswd && cloud.wdLevel === '15' && !cloud.wdPid, '请填写上级网单服务商'],
  [dswd && !tickedCodes(cloud.wdExtList), '请选择代理品牌'],
]

export function certificateFields({ showzz, recordSignType, imgid1, parts }: ShopForm) {
  if (!showzz) return { recordSignType: '', recordSignPhoto: 0 }
  if (recordSignType !== noCertificate) return { recordSignType, recordSignPhoto: imgid1 }
  // The photo that the account had goes with its certificate.
  return { recordSignType, ...(isSet(parts.battery?.recordSignPhoto) && { recordSignPhoto: 0 }) }
}

export function cloudFields({ dswd, cloud }: ShopForm) {
  const { wdCompanyName, wdLevel, wdPid, wdId, wdExtList } = cloud
  if (!dswd) return { wdCompanyName: '', wdLevel: '15', wdPid: '', wdId, wdExt3: '' }
  const hasSuperior = wdLevel === '15'
  return {
    wdCompanyName,
    wdLevel: hasSuperior ? '15' : '13',
    wdPid: hasSuperior ? wdPid : '',
    wdId,
    wdExt3: tickedCodes(wdExtList),
  }
}

/** What every save of an account carries, in the order in which it goes out. */
export const accountFields = (form: ShopForm) => ({
  userRecordName: form.storeName,
  userRecordSimpleName: form.storeName,
  dealerId: form.dealerId,
  userSaleSubType: '',
  userContactName: form.userContactName,
  userContactPhone: form.userContactPhone,
  mobileVerifyCode: form.needcode ? form.mobileVerifyCode : '',
  platform: 'app',
  provinceName: form.provinceName,
  cityName: form.cityName,
  districtName: form.districtName,
  userAreaId: form.userAreaId,
  provinceId: form.provinceId,
  cityId: form.cityId,
  userGrid: form.cityId,
  userGridId: form.town,
  addGridIds: '',
  imgData: '',
  userCompanyLegalPerson: form.userCompanyLegalPerson,
  userIdentityCard: form.userIdentityCard,
  userLicenseNo: form.userLicenseNo,
  userRegid: form.userRegid,
  userStatus: form.userStatus,
  userType: form.userType,
  userId: form.uId,
  userDate: '',
  userAddress: form.userAddress,
  userLng: form.longitude,
  userLat: form.latitude,
  userSaleType: form.userSaleType,
  userClass: form.userClass,
  userDoorImgId: form.imgid3,
  userLicenseImgId: form.imgid2,
  isEditlicence: form.isEditlicence,
  userBusiness: tickedCodes(form.userBusinessList),
  ...certificateFields(form),
  ...cloudFields(form),
  ...(!form.dswd && { wdBusinessLicenseImgId: 0 }),
  userPid: form.userPid || 0,
})

/** Checks a form, makes sure that its phone number is free, and saves the account. */
export function useAccountSave({ form, settled }: Shop) {
  const action = useAction()
  /** A new account whose save got no answer: if its number is taken now, it is by this very account. */
  let unanswered = ''

  async function send(checks: () => Check[], record: () => Fields): Promise<Partial<BackendReply>> {
    await settled()
    const message = problemOf(checks())
    if (message) return { status: 0, message }
    const { uId, userContactPhone: userPhone } = form
    const fields = record()
    const sent = uId ? '' : JSON.stringify(fields)
    const free = await requests.doPostRecycle('appUserService/checkUserPhone', { userId: uId || '', userPhone })
    if (!accepted(free)) return sent && sent === unanswered ? { status: 200 } : { status: 0, message: '手机号已存在' }
    unanswered = sent
    const reply = await requests.doPostRecycle('appUserService/save', fields)
    unanswered = ''
    return reply
  }

  return {
    running: action.running,
    submit: (checks: () => Check[], record: () => Fields, then: () => unknown) =>
      action.run({ overlay: '提交中', leaves: true, send: () => send(checks, record), then }),
  }
}
