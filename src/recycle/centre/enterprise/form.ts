import type { Check } from '@/common/forms/checks'
import { isSet } from '@/common/values/codes'
import type { EnterpriseRecord } from './calls'

export const unqualified = '无资质'
export const signTypes = ['集中转运点', '收集网点', unqualified]

/** The backend writes an id that it lacks as 0, or as the text "null". */
export const heldId = (id: unknown) => (isSet(id) && id !== 'null' ? String(id) : '')

export function enterpriseForm(record: EnterpriseRecord = {}) {
  const recordAreaId = heldId(record.recordAreaId)
  return {
    recordId: heldId(record.recordId),
    recordName: record.recordName ?? '',
    recordLicenseNo: record.recordLicenseNo ?? '',
    recordLicenseImgId: heldId(record.recordLicenseImgId),
    recordSignType: record.recordSignType ?? '',
    recordSignPhoto: heldId(record.recordSignPhoto),
    recordCompanyLegalPerson: record.recordCompanyLegalPerson ?? '',
    recordIdentityCard: record.recordIdentityCard ?? '',
    recordAreaId,
    recordAddress: record.recordAddress ?? '',
    areaText: recordAreaId && [record.provinceName, record.cityName, record.districtName].filter(Boolean).join('-'),
  }
}

export type EnterpriseForm = ReturnType<typeof enterpriseForm>

/** The other rows say "必填" too, but there the backend decides. */
export const enterpriseChecks = ({ recordSignType, recordSignPhoto, recordIdentityCard }: EnterpriseForm): Check[] => [
  [!recordSignType, '请选择资质证书类型，必填'],
  [recordSignType !== unqualified && !recordSignPhoto, '请上传资质证书图片'],
  [!/^(\d{15}|\d{17}[\dX])$/.test(recordIdentityCard), '请输入正确的身份证号码，必填'],
]

const typedFields = (form: EnterpriseForm) => ({
  recordName: form.recordName,
  recordLicenseNo: form.recordLicenseNo,
  recordCompanyLegalPerson: form.recordCompanyLegalPerson,
  recordIdentityCard: form.recordIdentityCard,
  recordAddress: form.recordAddress,
})

/** An id goes along only when it is held. */
export function enterpriseFields(form: EnterpriseForm) {
  const { recordId, recordLicenseImgId, recordSignType, recordSignPhoto, recordAreaId } = form
  const ids = Object.entries({ recordId, recordLicenseImgId, recordSignPhoto, recordAreaId })
  return { ...typedFields(form), recordSignType, ...Object.fromEntries(ids.filter(([, id]) => id)) }
}

/** The short form sends all it has, and a district of the capital while none is chosen. */
export const shortFields = (form: EnterpriseForm) => ({
  ...typedFields(form),
  recordLicenseImgId: form.recordLicenseImgId,
  recordAreaId: form.recordAreaId || '110101',
})
