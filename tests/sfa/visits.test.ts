import { expect, test } from 'vitest'
import { serverTime } from '@/common/values/dates'
import { brandText, readBrands } from '@/sfa/customerForm/brands'
import { displayPhotoList, readDisplayPhotos } from '@/sfa/customerForm/displayPhotos'
import { toggledFlows } from '@/sfa/customerForm/entries'
import { entriesOfVisit, signOutChecks } from '@/sfa/visits/entries'
import { visitTimes } from '@/sfa/visits/rows'

const dictionary = ['A', 'B', '其他', 'Z'].map(name => ({ dic_name: name, dic_value: name }))

test.each([
  ['Z,A,其他,X', 'A,Z,其他,X'],
  ['A,其他,X,Y', 'A,其他,X,Y'],
  ['A,其他', 'A,其他'],
  ['gone,B', 'B'],
  ['信息未获取', '信息未获取'],
  ['null', ''],
])('the brands "%s" are written back as "%s"', (stored, written) =>
  expect(brandText(readBrands(stored), dictionary)).toBe(written),
)

test('without a dictionary no brand is dropped', () => expect(brandText(readBrands('Z,其他,X'))).toBe('Z,其他,X'))

test('a display photo keeps its slot', () => {
  expect(displayPhotoList(readDisplayPhotos('0,P7,0'))).toBe('0,P7,0')
  expect(displayPhotoList(readDisplayPhotos('null'))).toBe('0,0,0')
})

test('"信息未获取" excludes the other flows', () => {
  expect(toggledFlows(['单位上门回收', '个体上门回收'], '信息未获取')).toEqual(['信息未获取'])
  expect(toggledFlows(['信息未获取'], '个体上门回收')).toEqual(['个体上门回收'])
})

test.each([
  ['2', '2026-05-02 09:05:00', '2026-05-02 10:50:00', '09:05-10:50', '1时45分'],
  ['2', '2026-05-02 16:00:00', '2026-05-03 18:30:00', '05-02 16:00-05-03 18:30', '1天2时30分'],
  ['2', '2026-05-02 16:00:00', '', '--', '--'],
  ['1', '2026-05-04 11:20:00', '', '11:20-', '40分'],
  ['1', '2026-05-04 12:01:00', '', '12:01-', '--'],
])('a visit in state %s from %s to %s', (status, from, to, period, duration) =>
  expect(visitTimes(status, from, to, serverTime('2026-05-04 12:00:00'))).toEqual({ period, duration }),
)

const complete = { dealer_id: 1, banner_pics: '7', dealer_brand: 'A', can_recover: '否', visit_remark: '好' }
test.each([
  [{ shop_sales: 0, company_sales: '0' }, undefined],
  [{ shop_sales: '100', company_sales: '20' }, undefined],
  [{ shop_sales: '12', company_sales: '20' }, '店内销量要限制大于等于公司产品销量'],
  [{ shop_sales: '12', company_sales: '-3' }, '公司产品预估月销量应为正整数或0'],
  [{ shop_sales: 'null', company_sales: '2' }, '请输入月均销量'],
  [{ dealer_brand: 'A,其他' }, '请填写其他品牌'],
])('the sign-out of %o', (fields, problem) =>
  expect(signOutChecks(entriesOfVisit({ ...complete, ...fields }), dictionary).find(([wrong]) => wrong)?.[1]).toBe(
    problem,
  ),
)
