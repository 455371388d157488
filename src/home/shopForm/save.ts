import type { Change } from '@/common/records/action'
import { isMobile } from '@/common/values/pasted'
import type { Fields } from '@/common/requests/backend'
import { passes, type Check } from '@/common/forms/checks'
import { isSet, sameCode } from '@/common/values/codes'
import type { BaseUserRecord } from '@/common/session/records'
import { Changed, unreadRecord } from '@/common/records/recordChange'
import { followAccount } from './account'
import { checkUserPhone, saveAccount } from './calls'
import { certificateHint, noCertificate, tickedCodes } from './codes'
import type { Shop, ShopForm } from './form'

export const basicChecks = (form: ShopForm, needsSuperior: boolean): Check[] => [
  [needsSuperior && !isSet(form.userPid), '上级服务商不能为空'],
  [!form.storeName, '门店名称不能为空'],
  [!form.userContactName, '联系人不能为空'],
  [!form.userContactPhone, '手机号码不能为空'],
  [!isMobile(form.userContactPhone), '请输入正确的手机号'],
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

export const sectionChecks = ({ takesOldBatteries, recordSignType, imgid1, dswd, cloud }: ShopForm): Check[] => [
  [takesOldBatteries && (!recordSignType || recordSignType === certificateHint), '请选择资质证书类型，必填'],
  [takesOldBatteries && recordSignType !== noCertificate && !isSet(imgid1), '请上传资质证书图片'],
  [dswd && !cloud.wdCompanyName, '请填写商家企业名称'],
  [dswd && cloud.wdLevel === '15' && !cloud.wdPid, '请填写上级网单服务商', '上级服务商手机号码'],
  [dswd && !tickedCodes(cloud.wdExtList), '请选择代理品牌', '代理蓄电池品牌'],
]

export function certificateFields({ takesOldBatteries, recordSignType, imgid1, parts }: ShopForm) {
  if (!takesOldBatteries) return { recordSignType: '', recordSignPhoto: 0 }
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
  userId: form.userId,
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

const isAdmitted = ({ userAuditStatus }: Partial<BaseUserRecord>) => sameCode(userAuditStatus, 2)

/**
 * Before a save: waits for the answers that the form needs, and checks it. What was not edited follows what others have
 * made of the account meanwhile; who was let in `applies` no more.
 */
export async function isReady(shop: Shop, checks: () => Check[], applies = () => false) {
  const isValid = () => shop.complete().then(() => passes(checks()))
  if (!(await isValid())) return false
  const now = await shop.readAnew()
  if (!now) return true
  if (applies() && isAdmitted(now.master)) throw new Changed()
  followAccount(shop, now)
  return isValid()
}

interface SaveSteps {
  checks(): Check[]
  record(): Fields
  /**
   * Said when a new account's save got no answer. It has no id to look for, a taken number may be anybody's, and a
   * corrected one is free.
   */
  maybeMade?: string
}

/** Checks a form, makes sure that its phone number is free, and saves the account. */
export const accountSave = (
  shop: Shop,
  { checks, record, maybeMade = '网络异常，可能已保存，请先到列表中查看' }: SaveSteps,
): Change => ({
  ...saveAccount(record),
  ...(!shop.form.userId && { record: unreadRecord('new account'), maybeDone: maybeMade }),
  async before() {
    if (!(await isReady(shop, checks, () => sameCode(record().userAuditStatus, 1)))) return false
    await checkUserPhone(shop.form.userId, shop.form.userContactPhone)
  },
})
