import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { goBack } from '@/app/stack'
import { settings } from '@/app/settings'
import type { JointBattery } from '@/cloud/jointGuarantee/records'
import { pause } from '@/common/navigation/pause'
import type { GeocodedPoint } from '@/platform/places'
import { startPractice } from '../../practice'
import { sampleJoint } from '../../practice/afterSale/joint'
import { partCode, partCodes } from '../../practice/afterSale/orders'
import { labelAddress } from '../../practice/cloud/goods'
import { skus } from '../../practice/sales/goods'
import {
  button,
  choose,
  chooseFiles,
  correctAfterLostAnswer,
  isOn,
  openApp,
  openBox,
  photo,
  reloadApp,
  says,
  tap,
} from '../app'

const pages = '/cloud/pages/joint-guarantee'
const report = `${pages}/createOrder?s=open-1`
const check = 'sfa jointPolicy/checkJointPolicyOrder'
const submission = 'sfa jointPolicy/submitJointPolicyOrder'
const lookUp = 'sfa repairOrder/getGoodsInfoByBarcode'
const geocoder = 'map ws/geocoder/v1/'

let stopChoosing: (() => void) | undefined
afterEach(() => {
  stopChoosing?.()
  settings.serviceHotline = ''
})

const battery = (at: number) => page.getByRole('region', { name: `电池信息${at}` })
const code = (at: number) => battery(at).getByRole('textbox', { name: /电池(条码|编码)$/ })

async function pick(at: number, row: string, option: string) {
  await battery(at).getByRole('button', { name: row }).click()
  await page.getByRole('dialog').getByRole('button', { name: option, exact: true }).click()
}
async function scan(at: number, text: string) {
  await battery(at).getByRole('button', { name: /^扫码/ }).click()
  await tap('输入编码')
  await page.getByPlaceholder('请输入编码').fill(text)
  await tap('确定')
}
async function measure(at: number) {
  await battery(at).getByPlaceholder('请输入电压').fill('12.46')
  await battery(at).getByPlaceholder('请输入电导').fill('540')
  await pick(at, '检测结果', '电池良好')
  await pick(at, '是否更换', '否')
  await battery(at).getByRole('button', { name: '添加照片' }).click()
  await expect.element(battery(at).getByRole('button', { name: '查看照片1' })).toBeVisible()
}
async function fillReport() {
  await page.getByPlaceholder('请输入车主姓名').fill('周正')
  await page.getByPlaceholder('请输入车主手机号').fill('13900000888')
  await tap('自动定位')
  await tap('确定')
  await says('湖北省/武汉市/江岸区')
  await code(1).fill(partCodes.truck.toLowerCase())
  await userEvent.tab()
  await says('6-QW-200 12V200Ah/商用车/ZV')
}

test('a car owner reports a battery; the provider tests it, saves, goes on and submits', async () => {
  stopChoosing = chooseFiles(await photo())
  const practice = await openApp(report)
  await fillReport()
  await tap('提交')
  await says('提交成功')
  await tap('确定')
  await expect.element(page.getByPlaceholder('请输入车主姓名')).toHaveValue('')
  const [sent] = practice.sent(submission)
  expect(sent).toMatchObject({ openId: 'open-1', jointType: '自行前往门店', carOwnerAreaId: '420102' })
  expect(sent).not.toHaveProperty('dealerAreaId')
  expect(JSON.parse(sent.jointPolicyOrderGoodsJson)).toMatchObject([{ goodsBarcode: partCodes.truck, goodsCount: '1' }])

  await openApp('/home/pages/newHome', 'provider', practice)
  await openBox('质量售后', '联保单检测')
  await isOn(`${pages}/list`)
  const card = page.getByRole('button', { name: '周正/13900000888' })
  await card.click()
  await says('商用车电池，每只40元；乘用车电池，每只30元')
  await choose('联保方式', '上门救援')
  await says('商用车：200元；乘用车：100元')
  await tap('提交')
  await says('电池1请填写电压')
  await measure(1)
  await tap('保存')
  await isOn(`${pages}/list`)

  await card.click()
  await expect.element(battery(1).getByPlaceholder('请输入电压')).toHaveValue('12.46')
  await expect.element(battery(1).getByRole('button', { name: '查看照片1' })).toBeVisible()
  await pick(1, '是否更换', '是')
  await scan(1, labelAddress(partCodes.one))
  await expect.element(code(1)).toHaveValue(partCodes.one)
  await tap('提交')
  await isOn(`${pages}/list`)
  await expect.element(card).not.toBeInTheDocument()
  await page.getByRole('tab', { name: '已检测' }).click()
  await card.click()
  await isOn(`${pages}/orderDetail`)
  await says(partCodes.one)
  await expect.element(battery(1).getByRole('button', { name: '查看照片1' })).toBeVisible()
})

test('a submission that is refused or lost keeps every entry, and one that arrived counts', async () => {
  stopChoosing = chooseFiles(await photo())
  const practice = startPractice()
  await openApp(`${pages}/detection?jointNo=${sampleJoint.open}&home=no`, 'provider', practice)
  for (const at of [1, 2]) await measure(at)
  practice.refuse(check, '系统繁忙')
  await tap('提交')
  await says('系统繁忙')
  practice.lose(check)
  await tap('提交')
  await says('网络异常，提交结果未知')

  await reloadApp()
  await expect.element(battery(2).getByPlaceholder('请输入电导')).toHaveValue('540')
  practice.loseAnswer(check)
  await tap('提交')
  await isOn(`${pages}/list`)
  expect(practice.sent(check)).toHaveLength(3)
  expect(practice.world.jointOrders.get(sampleJoint.open)?.jointStatus).toBe(5)
})

test('a test that was submitted meanwhile is not written over, and shows', async () => {
  const practice = await openApp(`${pages}/detection?jointNo=${sampleJoint.saved}`, 'provider')
  await battery(2).getByPlaceholder('请输入电压').fill('0')
  practice.world.jointOrders.get(sampleJoint.saved)!.jointStatus = 5
  await tap('保存')
  await says('记录已有变化，请核对')
  await isOn(`${pages}/orderDetail`)
  expect(practice.sent('sfa jointPolicy/saveJointPolicyOrder%20')).toEqual([])
})

test('what a colleague has saved of a test shows first, and only a further tap replaces it', async () => {
  const save = 'sfa jointPolicy/saveJointPolicyOrder%20'
  const practice = await openApp(`${pages}/detection?jointNo=${sampleJoint.saved}`, 'provider')
  const voltage = battery(2).getByPlaceholder('请输入电压')
  await voltage.fill('12.1')
  practice.loseAnswer(save, 'sfa jointPolicy/getJointPolicyOrderInfo')
  await tap('保存')
  await says('网络异常')
  practice.restore()
  const [first] = practice.world.jointOrders.get(sampleJoint.saved)!.goodsList as JointBattery[]
  first.goodsVoltage = '11.87'
  await tap('保存')
  await says('记录已有变化，请核对')
  await isOn(`${pages}/orderDetail`)
  await says('11.87')
  void goBack()
  await expect.element(voltage).toHaveValue('12.1')
  expect(practice.sent(save)).toHaveLength(1)

  // The page's own save is no colleague's.
  const submit = () => tap('保存')
  const correct = () => voltage.fill('12.2')
  await correctAfterLostAnswer(practice, [save, 'sfa jointPolicy/getJointPolicyOrderInfo'], submit, correct, '网络异常')
  await says('提交成功')
  expect(practice.sent(save)).toHaveLength(3)
})

test('nothing can be sent for an order that did not come', async () => {
  const practice = startPractice()
  practice.override('sfa jointPolicy/getJointPolicyOrderInfo', () => ({ status: 200, message: '查无此单', data: null }))
  await openApp(`${pages}/detection?jointNo=${sampleJoint.saved}`, 'provider', practice)
  await says('查无此单')
  expect(button('保存').query()).toBeNull()
  practice.restore()
  await tap('重试')
  await expect.element(button('保存')).toBeVisible()
})

test('an unknown new battery is told before the test is submitted, and then goes out as it was typed', async () => {
  stopChoosing = chooseFiles(await photo())
  const practice = await openApp(`${pages}/detection?jointNo=${sampleJoint.ofShop}`, 'shop')
  await measure(1)
  await pick(1, '是否更换', '是')
  await scan(1, labelAddress(partCodes.unknown))
  await says('该条码匹配不到产品!')
  await expect.element(code(1)).toHaveValue('')
  await code(1).fill(partCodes.unknown)
  await tap('提交')
  await says('该条码匹配不到产品!')
  expect(practice.sent(check)).toEqual([])
  await tap('提交')
  await expect.poll(() => practice.sent(check)).toHaveLength(1)
  expect(practice.sent(check)[0].jointPolicyOrderGoodsJson).toContain(`"newGoodsBarcode":"${partCodes.unknown}"`)
})

test('a battery is reported once and with its own product', async () => {
  const practice = await openApp(report)
  await fillReport()
  await tap('添加电池')
  await code(2).fill(partCodes.truck)
  await userEvent.tab()
  await says('该电池条码已录入')
  await expect.element(code(2)).toHaveValue('')
  await scan(2, 'https://example.com/')
  await says('请扫描正确的条码')
  await scan(2, partCodes.one)
  await expect.element(code(2)).toHaveValue(partCodes.one)
  const asked = practice.sent(lookUp).length
  await scan(1, labelAddress(partCodes.one))
  await says('该电池条码已录入')
  expect(practice.sent(lookUp)).toHaveLength(asked)

  // The product of the former code is gone with it, and a lost look-up is asked for again.
  practice.lose(lookUp)
  await code(2).fill(partCode(skus.agm80, 9))
  await tap('提交')
  await says('网络异常')
  practice.restore()
  await code(2).fill(partCodes.unknown)
  await tap('提交')
  await says('请填写完整电池信息2')
  await expect.element(code(2)).toHaveFocus()
  expect(practice.sent(submission)).toEqual([])
  await tap('删除电池2')
  await tap('提交')
  await says('提交成功')
})

test('a report that nobody can take names the hot line and stays', async () => {
  settings.serviceHotline = '4000000000'
  const practice = await openApp(report)
  await fillReport()
  practice.refuse(submission, '该区域无法匹配到可服务的商家')
  await tap('提交')
  await expect.element(page.getByRole('dialog')).toHaveTextContent(/未匹配到可服务的商家，.*4000000000.*点击电话/)
  await tap('确定')
  await expect.element(page.getByPlaceholder('请输入车主姓名')).toHaveValue('周正')
  practice.lose(submission)
  await tap('提交')
  await says(/可能已提报成功/)
})

test('a place without an address, or in a strange district, leaves the district to the user', async () => {
  const practice = await openApp(report)
  await fillReport()
  practice.override(geocoder, async (request, next) => {
    const reply = await next<{ result: GeocodedPoint }>()
    if (request.query.get_poi !== '1') reply.result.address_component.district = '新设区'
    return reply
  })
  await pause(1000)
  await tap('自动定位')
  await tap('确定')
  await says('定位省市区与系统不符，请手动选择')
  await tap('提交')
  await says('请选择所在地区')

  await page.getByRole('button', { name: '所在地区' }).click()
  await tap('确定')
  await says('请填写详细地址')
  practice.override(geocoder, (request, next) => (request.query.get_poi === '1' ? next() : { status: 0 }))
  await pause(1000)
  await tap('自动定位')
  await tap('确定')
  await says('定位省市区与系统不符，请手动选择')
})

test('the list finds an owner and comes back reloaded', async () => {
  const practice = await openApp(`${pages}/list`, 'provider')
  await page.getByRole('searchbox').fill('欧阳')
  await says(/^李建国/)
  await tap('搜索')
  await says(/^欧阳志远/)
  await expect.element(page.getByText(/^李建国/)).not.toBeInTheDocument()
  await page.getByText(/^欧阳志远/).click()
  await isOn(`${pages}/detection`)
  const list = 'sfa jointPolicy/getJointPolicyOrderList'
  const { length } = practice.sent(list)
  void goBack()
  await expect.poll(() => practice.sent(list).length).toBe(length + 1)
  expect(practice.sent(list).at(-1)).toMatchObject({ keyName: '欧阳', page: '1', jointStatus: '1' })
})
