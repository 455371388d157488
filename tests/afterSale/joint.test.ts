import { expect, test, vi } from 'vitest'
import { detectionProblem, testedGoods, type TestedBattery } from '@/cloud/jointGuarantee/detection'
import { areaOf } from '@/cloud/jointGuarantee/records'
import { takeArea, takePlace, type ReportForm } from '@/cloud/jointGuarantee/report'
import type { Area } from '@/common/session/areas'
import type { GeocodedPoint } from '@/platform/places'

const strange = vi.hoisted(() => vi.fn())
vi.mock('@/common/forms/mapPick', () => ({ tellStrangeArea: strange }))

const full: TestedBattery = {
  goodsVoltage: '12.6',
  goodsConductance: '540',
  checkResult: '电池良好',
  isChange: '否',
  photos: ['9141'],
}

test.each<[Partial<TestedBattery>, string | undefined]>([
  [{}, undefined],
  [{ goodsVoltage: null }, '电池2请填写电压'],
  // A dead battery.
  [{ goodsVoltage: 0, goodsConductance: '0' }, undefined],
  [{ goodsConductance: '', checkResult: '' }, '电池2请填写电导'],
  [{ checkResult: undefined }, '电池2请选择检测结果'],
  [{ isChange: undefined, photos: [] }, '电池2请选择是否更换'],
  [{ photos: [] }, '电池2请上传图片'],
  [{ isChange: '是', newGoodsBarcode: '  ' }, '电池2请填写新电池编码'],
  [{ isChange: '是', newGoodsBarcode: 'P1' }, undefined],
])('a test lacking %j can be submitted or tells what is missing', (changed, problem) => {
  expect(detectionProblem([full, { ...full, ...changed }])).toBe(problem)
})

test('what was not answered goes out as it is agreed with the backend', () => {
  const sent = (battery: TestedBattery, isSubmission: boolean) => JSON.parse(testedGoods([battery], isSubmission))[0]
  expect(sent({ photos: [] }, false)).toEqual({
    goodsCount: '1',
    goodsVoltage: '',
    goodsConductance: '',
    checkResult: '',
    isChange: '0',
    goodAttachment: '',
    remark: '',
    newGoodsBarcode: '',
  })
  const submitted = sent({ ...full, newGoodsBarcode: '' }, true)
  expect(submitted).not.toHaveProperty('remark')
  expect(submitted).not.toHaveProperty('newGoodsBarcode')
  expect(sent({ ...full, isChange: '是', newGoodsBarcode: ' P1 ' }, true)).toMatchObject({
    isChange: '1',
    newGoodsBarcode: 'P1',
  })
})

test('an area ends with the first district', () => {
  expect(areaOf('湖北省武汉市江汉区新华路B区')).toBe('湖北省武汉市江汉区')
  expect(areaOf('湖北省仙桃市')).toBe('湖北省仙桃市区')
  expect(areaOf('')).toBe('')
})

const node = (text: string, value: number) => ({ text, value })
const known: Area = [node('湖北省', 42), node('武汉市', 4201), node('江汉区', 420103)]
const place = (district: string) =>
  ({
    address: `湖北省武汉市${district}1号`,
    location: { lat: 30.6, lng: 114.3 },
    address_component: { province: '湖北省', city: '武汉市', district },
  }) as GeocodedPoint

test('a place never leaves the district of the place before, while one picked by hand stays', () => {
  const form = { report: {}, pickarea: '', isOwnArea: false } as ReportForm
  const state = () => [form.report.carOwnerAreaId, form.pickarea, form.report.carOwnerAddress]

  takePlace(form, place('江汉区'), known)
  expect(state()).toEqual([420103, '湖北省/武汉市/江汉区', '湖北省武汉市江汉区1号'])
  expect(strange).not.toHaveBeenCalled()
  takePlace(form, place('新设区'), undefined)
  expect(state()).toEqual(['', '湖北省/武汉市/新设区', '湖北省武汉市新设区1号'])
  expect(strange).toHaveBeenCalledTimes(1)

  takeArea(form, [node('湖北省', 42), node('武汉市', 4201), node('汉南区', 420113)])
  expect(state()).toEqual([420113, '湖北省武汉市汉南区', ''])
  takePlace(form, place('新设区'), undefined)
  expect(state()).toEqual([420113, '湖北省武汉市汉南区', '湖北省武汉市新设区1号'])
  expect(strange).toHaveBeenCalledTimes(1)

  takePlace(form, undefined, undefined)
  expect(form.report.carOwnerAreaId).toBe(420113)
  expect(strange).toHaveBeenCalledTimes(2)
})
