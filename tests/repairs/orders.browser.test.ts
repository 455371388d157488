import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import { noBody } from '../../practice/replies'
import { sampleCode, sampleRepairs } from '../../practice/repairs/orders'
import { skus } from '../../practice/sales/goods'
import { button, choose, isOn, openApp, reloadApp, says, tap } from '../app'

const pages = '/qualityBattery/pages'
const service = 'sfa repairOrder/'
const { toTest, toAudit, sentBack, finished, draft } = sampleRepairs
const first = sampleCode(toTest, skus.agm60)
const second = sampleCode(toTest, skus.agm80, 1)

const row = (orderNo: string) => page.getByRole('article').filter({ hasText: orderNo })
const detail = (type: string, orderNo: string) => `${pages}/orderDetail?type=${type}&orderNo=${orderNo}`
const battery = (code: string) => page.getByRole('button', { name: code })

async function openTab(title: string) {
  await page.getByRole('tab', { name: title }).click()
}

async function measure(voltage: string, conductance: string) {
  await page.getByLabelText('电压').fill(voltage)
  await page.getByLabelText('电导').fill(conductance)
  await tap('保存')
}

test('an order goes from the test over a failed audit to its rating', async () => {
  const practice = await openApp(`${pages}/myOrder?type=orderTest`, 'provider')
  await row(toTest).click()
  await tap('提交')
  await says(`电池条码为${first}的电池未检测，请检测完成再提交`)
  await tap('确定')

  await battery(first).click()
  await tap('保存')
  await says('请输入电压')
  await measure('10.4', '301')
  await battery(second).click()
  await choose('检测结果', '电池良好')
  await expect.element(page.getByRole('radio', { name: '否' })).toBeChecked()
  await measure('12.7', '640')
  await expect.element(page.getByText('（已检测）')).toHaveLength(2)
  await tap('提交')
  await says('提交成功')
  const [sent] = practice.sent(service + 'checkOrderGoods') as Record<string, string>[]
  const values = { checkResult: '更换电池', hasChange: 1, goodsVoltage2: '10.4', goodsConductance2: '301' }
  expect(JSON.parse(sent.orderGoodsJson)).toMatchObject([
    { goodsBarCode: first, ...values },
    { goodsBarCode: second, checkResult: '电池良好', hasChange: 0 },
  ])
  expect(sent.orderGoodsJson).not.toContain('ckCustomer')
  await isOn(`${pages}/myOrder`)
  await expect.element(row(toTest)).not.toBeInTheDocument()

  await openApp(`${pages}/myOrder?type=orderAudit`, 'engineer', practice)
  await row(toTest).click()
  await choose('是否返厂', '是')
  await battery(second).click()
  await choose('检测结果', '待现场检测')
  await says('待定')
  await measure('12.1', '600')
  // A look at a battery leaves the other decisions alone.
  await expect.element(page.getByRole('button', { name: '是否返厂' })).toHaveTextContent('是否返厂是')
  await tap('审核不通过')
  await tap('确定')
  await says('请输入审核不通过原因')
  await page.getByPlaceholder('请输入').fill('请补拍照片')
  await tap('确定')
  await says('审核成功')
  await isOn(`${pages}/myOrder`)
  await openTab('我已审核')
  await expect.element(row(toTest)).toHaveTextContent('待检测')

  await openApp(detail('orderTest', toTest), 'provider', practice)
  await says('审核不通过')
  await says('请补拍照片')
  await tap('提交')
  await says('提交成功')

  await openApp(detail('orderAudit', toTest), 'engineer', practice)
  await tap('审核通过')
  await says('是否确认审核通过')
  await tap('确定')
  await says('审核成功')
  expect(practice.sent(service + 'auditOrderInfo')).toMatchObject([
    { orderStatus: '1', orderAuditRemark: '请补拍照片', isRecovery: '1' },
    { orderStatus: '3', orderAuditRemark: '', isRecovery: '1' },
  ])

  await openApp(`${pages}/myOrder?type=myOrder`, 'shop', practice)
  await row(toTest).click()
  await tap('评价')
  const stars = (point: string) => page.getByLabelText(point).getByRole('radio')
  await stars('检测速度').nth(4).click()
  await stars('服务态度').nth(2).click()
  await tap('提交')
  await says('请对专业程度进行评分')
  await stars('专业程度').nth(3).click()
  await page.getByPlaceholder('请输入').fill('上门很快')
  await tap('提交')
  await says('保存成功')
  await isOn(`${pages}/orderDetail`)
  await says('评价信息')
  await says('上门很快')
  await says('返回')
  expect(practice.sent(service + 'saveOrderAppraiseResult')).toMatchObject([
    { appraiseStars: '5,3,4', appraiseTypeIds: '11,12,13', userType: 'FWS' },
  ])
})

test('a provider’s own order that fails its audit goes back to the form', async () => {
  const { ownToAudit } = sampleRepairs
  const practice = await openApp(detail('orderAudit', ownToAudit), 'engineer')
  await tap('审核不通过')
  await page.getByPlaceholder('请输入').fill('请补拍照片')
  await tap('确定')
  await says('审核成功')
  await openApp(`${pages}/myOrder?type=myOrder`, 'provider', practice)
  await expect.element(row(ownToAudit)).toHaveTextContent('审核不通过')
  await row(ownToAudit).click()
  await isOn(`${pages}/batteryRepairs`)
})

/** Each change: where it is made, by whom, the taps that make it, and what tells its success. */
const changes: [path: string, account: string, address: string, make: () => Promise<void>, done: string][] = [
  [
    'withDrawOrder',
    'shop',
    `${pages}/myOrder?type=myOrder`,
    async () => {
      await row(toTest).getByRole('button', { name: '撤回' }).click()
      await tap('确定')
    },
    '撤回成功',
  ],
  [
    'deleteOrderInfo',
    'shop',
    `${pages}/myOrder?type=myOrder`,
    async () => {
      await row(draft).getByRole('button', { name: '删除' }).click()
      await tap('确定')
    },
    '操作成功',
  ],
  ['checkOrderGoods', 'provider', detail('orderTest', sentBack), () => tap('提交'), '提交成功'],
  [
    'auditOrderInfo',
    'engineer',
    detail('orderAudit', toAudit),
    async () => {
      await tap('审核通过')
      await tap('确定')
    },
    '审核成功',
  ],
  [
    'saveOrderAppraiseResult',
    'shop',
    `${pages}/publishComments?orderNo=${finished}`,
    async () => {
      for (const point of ['检测速度', '服务态度', '专业程度'])
        await page.getByLabelText(point).getByRole('radio').nth(4).click()
      await tap('提交')
    },
    '保存成功',
  ],
]

test.each(changes)('%s is told as refused, unknown or done', async (path, account, address, make, done) => {
  const practice = await openApp(address, account)
  practice.override(service + path, () => noBody('系统维护中', -1))
  await make()
  await says('系统维护中')
  practice.lose(service + path)
  await make()
  await says('网络异常，提交结果未知')
  practice.restore()
  const before = practice.sent(service + path).length
  practice.loseAnswer(service + path)
  await make()
  await says(done)
  expect(practice.sent(service + path)).toHaveLength(before + 1)
})

test('after an audit that went unnoticed, another choice about the return must not pass for done', async () => {
  const practice = await openApp(detail('orderAudit', toAudit), 'engineer')
  await choose('是否返厂', '否')
  practice.loseAnswer(service + 'auditOrderInfo', service + 'getOrderInfo')
  await tap('审核通过')
  await tap('确定')
  await says('网络异常，提交结果未知')
  practice.restore()
  await choose('是否返厂', '是')
  await tap('审核通过')
  await says('记录已有变化，请核对')
  await expect.element(button('审核通过')).not.toBeInTheDocument()
  expect(practice.sent(service + 'auditOrderInfo')).toHaveLength(1)
})

test('figures that come as numbers can be corrected, and 0 is one', async () => {
  const practice = startPractice()
  const [line] = practice.world.repairOrders.get(toAudit)!.goodsList
  Object.assign(line, { goodsVoltage2: 0, goodsConductance2: 298 })
  await openApp(detail('orderAudit', toAudit), 'engineer', practice)
  await battery(line.goodsBarCode).click()
  await expect.element(page.getByLabelText('电压')).toHaveValue('0')
  await tap('保存')
  await isOn(`${pages}/orderDetail`)
  await tap('审核通过')
  await tap('确定')
  await says('审核成功')
})

test('a test puts back nothing that a colleague has entered meanwhile', async () => {
  const practice = await openApp(detail('orderTest', toTest), 'provider')
  await battery(first).click()
  await measure('10.4', '301')
  await says('（已检测）')
  const tested = { goodsVoltage2: '12.6', goodsConductance2: '640', checkResult: '电池良好', hasChange: 0 }
  const { goodsList } = practice.world.repairOrders.get(toTest)!
  Object.assign(goodsList[1], tested)
  await tap('保存')
  await says('保存成功')
  expect(practice.world.repairOrders.get(toTest)!.goodsList).toMatchObject([{ goodsVoltage2: '10.4' }, tested])
})

test('a colleague’s test of the same battery is replaced only once it was seen', async () => {
  const practice = await openApp(detail('orderTest', toTest), 'provider')
  await battery(first).click()
  await expect.element(page.getByLabelText('电压')).toBeVisible()
  const [line] = practice.world.repairOrders.get(toTest)!.goodsList
  Object.assign(line, { goodsVoltage2: '12.6', goodsConductance2: '640', checkResult: '电池良好', hasChange: 0 })
  await reloadApp()
  await measure('10.4', '301')
  await tap('保存')
  await says('记录已有变化，请核对')
  await says('12.6 / 640 / 电池良好')
  expect(practice.sent(service + 'editOrderGoods')).toEqual([])
  await tap('保存')
  await says('保存成功')
  expect(practice.world.repairOrders.get(toTest)!.goodsList[0]).toMatchObject({ goodsVoltage2: '10.4' })
})

test('an order that a colleague has decided meanwhile loses its buttons', async () => {
  const practice = await openApp(detail('orderAudit', toAudit), 'engineer')
  await says('审核通过')
  practice.world.repairOrders.get(toAudit)!.orderStatus = 3
  await tap('审核通过')
  await tap('确定')
  await expect.element(button('审核通过')).not.toBeInTheDocument()
})

test('an order that came back with another battery is not decided unseen', async () => {
  const practice = await openApp(detail('orderAudit', toAudit), 'engineer')
  await says('审核通过')
  const order = practice.world.repairOrders.get(toAudit)!
  const added = sampleCode(toAudit, skus.plain60, 5)
  await tap('审核不通过')
  await page.getByPlaceholder('请输入').fill('请补拍照片')
  order.goodsList = [...order.goodsList, { ...order.goodsList[0], goodsBarCode: added }]
  await tap('确定')
  await says('记录已有变化，请核对')
  await expect.element(page.getByPlaceholder('请输入')).not.toBeInTheDocument()
  await expect.element(battery(added)).toBeVisible()
  expect(practice.sent(service + 'auditOrderInfo')).toEqual([])
  // The same batteries in another order are no change.
  order.goodsList = [...order.goodsList].reverse()
  await tap('审核通过')
  await tap('确定')
  await says('审核成功')
})

test('once a colleague has submitted the tests, they stand there in place of the own entries', async () => {
  const practice = await openApp(detail('orderTest', toTest), 'provider')
  await battery(first).click()
  await measure('10.4', '301')
  await says('（已检测）')
  const order = practice.world.repairOrders.get(toTest)!
  order.orderStatus = 2
  Object.assign(order.goodsList[0], { goodsVoltage2: '12.6', goodsConductance2: '640' })
  await tap('保存')
  await says('12.6')
  expect(page.getByText('10.4', { exact: true }).elements()).toEqual([])
  await battery(first).click()
  await isOn(`${pages}/batteryDetail`)
  await says('12.6')
})

test('what was tested stays over a refusal, another page and a reload, and ends with the list', async () => {
  const practice = await openApp(`${pages}/myOrder?type=orderTest`, 'provider')
  await row(toTest).click()
  await battery(first).click()
  await page.getByLabelText('电压').fill('10.4')
  // The camera is another app, and a cheap phone may drop this one meanwhile.
  await reloadApp()
  await expect.element(page.getByLabelText('电压')).toHaveValue('10.4')
  await measure('10.4', '301')
  await isOn(`${pages}/orderDetail`)
  await says('（已检测）')

  practice.override(service + 'editOrderGoods', () => ({ status: 200, data: { code: -1, msg: '单据已锁定' } }))
  await tap('保存')
  await says('单据已锁定')
  await reloadApp()
  await says('（已检测）')

  await tap('返回')
  await says('返回后录入内容将丢失')
  await tap('确定')
  await isOn(`${pages}/myOrder`)
  await row(toTest).click()
  await says(first)
  await expect.element(page.getByText('（已检测）')).not.toBeInTheDocument()
})

test('an order that a link opens shows no tests that were left over', async () => {
  const line = { goodsBarCode: first, goodsVoltage2: '1.1', goodsConductance2: '1', checkResult: '其他', hasChange: 0 }
  await openApp(detail('orderTest', toTest), 'provider', startPractice(), { auditArr: [line] })
  await says(first)
  expect(page.getByText('1.1', { exact: true }).elements()).toEqual([])
})

test('its creator goes on with a draft in the form, anybody else goes back', async () => {
  const practice = await openApp(detail('orderTest', sampleRepairs.onBehalf), 'provider')
  await tap('提交')
  await isOn(`${pages}/batteryRepairs`)
  await openApp(detail('orderTest', sampleRepairs.onBehalf), 'shop', practice)
  await says('返回')
})
