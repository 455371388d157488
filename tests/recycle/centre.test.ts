import { expect, test } from 'vitest'
import { problemOf } from '@/common/forms/checks'
import { passwordChangeChecks } from '@/recycle/centre/credentials/checks'
import { driverChecks } from '@/recycle/centre/drivers/form'
import { enterpriseChecks, enterpriseFields, enterpriseForm } from '@/recycle/centre/enterprise/form'
import type { EnterpriseRecord } from '@/recycle/centre/enterprise/calls'

const badCard = '请输入正确的身份证号码，必填'

test.each<[EnterpriseRecord, string | undefined]>([
  [{ recordSignType: null, recordIdentityCard: '' }, '请选择资质证书类型，必填'],
  [{ recordSignType: '收集网点', recordSignPhoto: '0', recordIdentityCard: '' }, '请上传资质证书图片'],
  [{ recordSignType: '收集网点', recordSignPhoto: 7 }, undefined],
  [{ recordIdentityCard: '42010019800101123X' }, undefined],
  [{ recordIdentityCard: '420100800101123' }, undefined],
  [{ recordIdentityCard: '42010019800101123x' }, badCard],
  [{ recordIdentityCard: '4201001980010112' }, badCard],
  [{ recordIdentityCard: '4201001980X1011234' }, badCard],
])('an enterprise record with %o: %s', (fields, problem) => {
  const form = enterpriseForm({ recordSignType: '无资质', recordIdentityCard: '420100198001011234', ...fields })
  expect(problemOf(enterpriseChecks(form))).toBe(problem)
})

test('ids that a record lacks are neither shown nor sent back', () => {
  const form = enterpriseForm({
    recordAreaId: 'null',
    cityName: '武汉市',
    recordSignPhoto: 0,
    recordLicenseImgId: null,
  })
  expect(form.areaText).toBe('')
  expect(Object.keys(enterpriseFields(form)).filter(name => /Id$|Photo$/.test(name))).toEqual([])
})

test.each([
  ['', '', '', '', '司机名称不能为空'],
  ['王', '', '', '', '司机手机号不能为空'],
  ['王', '12800000001', '', '', '司机手机号格式不正确'],
  ['王', '138000000012', '', '', '司机手机号格式不正确'],
  ['王', '13800000001', '', '', '司机单位不能为空'],
  ['王', '13800000001', '车队', '', '司机车牌号不能为空'],
  ['王', '13800000001', '车队', '鄂A12345', undefined],
])('a driver "%s" "%s" "%s" "%s": %s', (carDriverName, carDriverMobile, carDept, carNo, problem) =>
  expect(problemOf(driverChecks({ carDriverName, carDriverMobile, carDept, carNo, carImgId: '' }))).toBe(problem),
)

test.each([
  ['', '', '', '请输入旧密码'],
  ['old', '', '', '请输入新密码'],
  ['old', '1', '', '请确认新密码'],
  ['old', 'abc_123', 'other', '新密码需为6-20位数字字母组合'],
  ['old', '123456', 'other', '新密码不能全为数字'],
  ['old', 'abc123', 'Abc123', '两次新密码输入不一致'],
  ['old', 'abcdef', 'abcdef', undefined],
])('a password change "%s" "%s" "%s": %s', (oldPassword, newPassword, confirmation, problem) =>
  expect(problemOf(passwordChangeChecks({ oldPassword, newPassword, confirmation }))).toBe(problem),
)
