import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import { dealers } from '../../practice/sales/dealers'
import { userByAccount } from '../../practice/users'
import { openApp, says, tap } from '../app'

const list = '/sfa/pages/myCenter/addList?mycenter=true'
const save = 'sfa sfaDealer/addSfaDealerDeliver'
const field = (hint: string) => page.getByPlaceholder(hint, { exact: true })

test('a correction puts nothing back that a colleague has changed, but its place is all its own', async () => {
  const practice = await openApp(list, 'provider')
  const edit = () => page.getByRole('button', { name: '编辑' }).first().click()
  const stored = practice.world.deliveryAddresses.find(({ deliverId }) => deliverId === `${dealers.provider}1`)!
  await edit()
  await field('请输入收货人').fill('三号库')
  Object.assign(stored, { dealerContactMobile: '13900000888', dealerAddress: '新仓库 8 号', areaName: '江汉区' })
  await tap('保存')
  await says('保存成功')
  expect(practice.sent(save).at(-1)).toMatchObject({
    dealerContactName: '三号库',
    dealerContactMobile: '13900000888',
    dealerAddress: '新仓库 8 号',
    areas: '江汉区',
  })

  await says('三号库 13900000888')
  await edit()
  await field('请填写详细地址').fill('后门 2 号')
  Object.assign(stored, { dealerContactName: '四号库', areaName: '江岸区' })
  await tap('保存')
  await says('保存成功')
  expect(practice.sent(save).at(-1)).toMatchObject({
    dealerContactName: '四号库',
    dealerAddress: '后门 2 号',
    areas: '江汉区',
  })
})

test('a picked place names its street once, and without a sales account no editor opens', async () => {
  const practice = startPractice()
  await openApp(list, 'provider', practice)
  await tap('添加收货地址')
  await tap('自动定位')
  await tap('确定')
  await expect.element(field('请填写详细地址')).toHaveValue(expect.stringMatching(/^湖北省武汉市江岸区[^区]+号$/))

  delete userByAccount(practice.world, 'provider')!.accounts.sfa
  await openApp(list, 'provider', practice)
  await tap('添加收货地址')
  await says('没有采购账号')
})

test('no order goes out before the address that it goes to has been read', async () => {
  const practice = startPractice()
  practice.lose('sfa sfaDealer/querySfaDealer')
  await openApp('/sfa/pages/placeOrder/orderDetail?type=3', 'severalShop', practice)
  await says(/^收货地址读取失败/)
  await tap('提交订单')
  await says('收货地址尚未读取，请重试')
  practice.restore()
  await tap('重试')
  await says(userByAccount(practice.world, 'severalShop')!.record.userAddress!)
  expect(practice.sent('sfa order/submitOrders')).toEqual([])
  await tap('提交订单')
  await says('提交成功')
})
