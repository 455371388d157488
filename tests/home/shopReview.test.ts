import { expect, test } from 'vitest'
import { problemOf } from '@/common/forms/checks'
import { covering, startView, turned, zoomed } from '@/components/fields/cropper/view'
import { additionChecks } from '@/home/shopForm/addition'
import { newForm } from '@/home/shopForm/form'
import { mayApply, mayApplyInCity, proposalText } from '@/home/shopProfile/certification'

test('a photo always fills the frame of the cropper', () => {
  const at = (view: object, width: number, height: number) => {
    const { x, y } = covering({ ...startView, ...view }, { width, height })
    return [x, y].map(Math.abs)
  }
  expect(at({ x: -3, y: 1 }, 1600, 800)).toEqual([0.5, 0])
  expect(at({ x: -3, y: 1, turns: 1 }, 1600, 800)).toEqual([0, 0.5])
  expect(at({ x: 3, y: -0.2, zoom: 2 }, 800, 800)).toEqual([0.5, 0.2])

  // What lies under the fingers stays there; a turn keeps what is in the middle.
  const near = zoomed({ ...startView, x: 0.1 }, 2, [0.3, 0])
  expect(near.x).toBeCloseTo(-0.1)
  expect(near.zoom).toBe(2)
  expect(zoomed(near, 99).zoom).toBe(4)
  expect(turned({ x: 0.5, y: 0, zoom: 2, turns: 3 })).toMatchObject({ y: 0.5, turns: 0 })
})

test('who must name the city, the dealer and the superior', () => {
  const form = newForm()
  Object.assign(form, { shopName: '店', contactName: '周正', contactPhone: '13912345678', saleChannel: 'PF' })
  Object.assign(form.place, { districtName: '江岸区', address: '路' })
  form.userClass.name = '经销商'
  const problem = (query: object) => problemOf(additionChecks(form, query))
  expect(problem({})).toBe('上级服务商不能为空')
  expect(problem({ ywjlbj: 'true' })).toBe('请上传门头照片')
  expect(problem({ tjfws: 'true' })).toBe('请选择所属管辖市')
  form.managedCity = '420100'
  expect(problem({ tjfws: 'true' })).toBe('请输入经销商编码')
  form.userClass.name = '二批商'
  expect(problem({ tjfws: 'true' })).toBe('请上传门头照片')
})

test.each([
  { userClass: '电工电器店', authAuditStatus: -1, may: true, text: '设置全国联保认证店' },
  { userClass: '商用车维修店', authAuditStatus: '0', may: true, text: '设置全国联保认证店（审核中）' },
  {
    userClass: '农机维修站',
    userCustomerCity: 210100,
    authAuditStatus: 2,
    may: true,
    text: '设置全国联保认证店（审核未通过）',
  },
  { userClass: '农机维修站', userCustomerCity: '420100', authAuditStatus: 1, may: false, text: '' },
  { userClass: '农机维修站', may: false, text: '' },
  { userClass: '乘用车维修店', authAuditStatus: 3, may: false, text: '设置全国联保认证店' },
])('certification of a $userClass in state $authAuditStatus', ({ may, text, ...shop }) => {
  expect([mayApply(shop) || mayApplyInCity(shop), proposalText(shop)]).toEqual([may, text])
})
