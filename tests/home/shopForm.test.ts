import { afterEach, expect, test } from 'vitest'
import { globalData } from '@/app/globalData'
import { problemOf } from '@/common/forms/checks'
import { brandNames, scopeChips, tickedCodes } from '@/home/shopForm/codes'
import { newForm } from '@/home/shopForm/form'
import { useLookUps } from '@/home/shopForm/lookups'
import { findDistrict } from '@/common/session/areas'
import { registrationRecord, superiorOf } from '@/home/shopForm/registration'
import { sectionChecks } from '@/home/shopForm/save'
import { http } from '@/platform/http'
import { startPractice } from '../../practice'
import { ok } from '../../practice/replies'

const { send } = http
afterEach(() => void (http.send = send))

test.each([
  { pId: '7', found: '7' },
  { q: 'https%3A%2F%2Fvelmora.example%2Fvlm%3FpId%3D8', found: '8' },
  { q: 'https://velmora.example/vlm?pId=9', found: '9' },
  { q: 'https://velmora.example/100%', found: undefined },
])('an invitation names the superior: $q$pId', ({ found, ...query }) => expect(superiorOf(query)).toBe(found))

test('of districts with one name the last counts', () => {
  const city = (value: number) => ({ text: '吉林市', value, children: [{ text: '城区', value: value + 1 }] })
  const provinces = [
    { text: '一省', value: 1, children: [city(10), { text: '空市', value: 5 }] },
    { text: '二省', value: 2, children: [city(20)] },
  ]
  expect(findDistrict(provinces, '吉林市城区')?.map(({ value }) => value)).toEqual([2, 20, 21])
  expect(findDistrict(provinces, '吉林市')).toBeUndefined()
})

test('businesses of a province', () => {
  const codes = 'SHYW,XDXS,NEU,DSWD,PTSH'
  expect(tickedCodes(scopeChips(codes))).toBe('SHYW,XDXS,PTSH')
  expect(tickedCodes(scopeChips(codes, 'DSWD', ['PTSH']))).toBe('SHYW,XDXS,DSWD')
  expect(scopeChips(undefined)).toEqual([])
  expect(brandNames('0019,0099,0017')).toBe('Orvel,Karsto')
})

test('who gives up its certificate gives up the photo, too', () => {
  globalData.loginReply = { user: { userId: '1', userType: 'FWS' }, sysPlatform: {} }
  const form = newForm()
  form.businesses.chips = scopeChips('JDHS')
  form.certificate.type = '无资质'
  // Some records come without their parts.
  Object.assign(form, { parts: { battery: null, sfa: null } })
  expect(registrationRecord(form, 'shop')).not.toHaveProperty('recordSignPhoto')
  form.parts = { battery: { recordSignPhoto: 9002 } }
  expect(registrationRecord(form, 'shop')).toMatchObject({ recordSignType: '无资质', recordSignPhoto: 0 })
})

test('the section of the order cloud follows the phone number and keeps what was typed', async () => {
  const practice = startPractice()
  http.send = practice.send
  const dealers: Record<string, object> = {
    '13900000001': { d_company_name: '正通电商', d_level: '13', d_id: '5', d_ext3: '0017' },
  }
  practice.override('battery appUserService/queryWDdealer', ({ fields }) => ok(dealers[fields.phone] ?? ''))
  const form = newForm()
  const { forgetCloudDealer, findCloudDealer } = useLookUps(form)
  const leave = (phone: string) => {
    if (phone !== form.contactPhone) forgetCloudDealer()
    form.contactPhone = phone
    return findCloudDealer()
  }
  form.businesses.inCloud = true

  form.cloud.companyName = '我的店'
  await leave('13900000009')
  expect(form.cloud.companyName).toBe('我的店')

  await leave('13900000001')
  expect(form.cloud).toMatchObject({ companyName: '正通电商', hasSuperior: false, id: '5' })
  expect(tickedCodes(form.cloud.brands)).toBe('0017')
  form.cloud.companyName = '正通电商二店'
  await leave('13900000001')
  expect(form.cloud.companyName).toBe('正通电商二店')

  // An answer for a number that no longer stands there.
  await leave('13900000008')
  const late = leave('13900000001')
  await leave('139')
  await late
  expect(form.cloud).toMatchObject({ companyName: '', hasSuperior: true, id: '' })
  expect(tickedCodes(form.cloud.brands)).toBe('')
  expect(problemOf(sectionChecks(form))).toBe('请填写商家企业名称')
})
