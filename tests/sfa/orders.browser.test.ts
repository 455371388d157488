import { beforeEach, expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { goBack, topPage } from '@/app/stack'
import { ui } from '@/app/ui'
import { orderMonthWindow } from '@/sfa/orders/monthWindows'
import { startPractice } from '../../practice'
import { choosePopUps } from '../../practice/network/popUps'
import { ok } from '../../practice/replies'
import { sampleOrders } from '../../practice/sales/samples'
import { userByAccount } from '../../practice/users'
import { button, chooseFiles, isOn, leaveOutPauses, openApp, openBox, photo, reloadApp, says, tap } from '../app'

leaveOutPauses()

const list = '/sfa/pages/orderTrack/orderTrackList'
const detail = '/sfa/pages/orderTrack/orderDetail'
const scanning = '/sfa/pages/placeOrder/orderDetail-send'
const listed = 'sfa order/orderListXCX'
const lookUp = 'sfa order/orderInfo'
const take = 'sfa order/robOrder'
const check = 'sfa actOrder/checkOrderOperate'
const unknown = '网络异常，提交结果未知'

type Sample = keyof typeof sampleOrders
const numberOf = (sample: Sample) => `XD20260000${sampleOrders[sample]}`
const row = (sample: Sample) => page.getByRole('article', { name: numberOf(sample) })
const openOrder = (sample: Sample, type: string, account: string) =>
  openApp(`${detail}?orderId=${sampleOrders[sample]}&type=${type}`, account)
const inSheet = (name: string) => page.getByRole('dialog').getByRole('button', { name, exact: true })
const answer = (name: string) => button(name).last().click()

async function search(text: string) {
  await page.getByRole('searchbox').fill(text)
  await tap('搜索')
}

async function scan(text: string) {
  await tap('扫码')
  await tap('输入编码')
  await page.getByPlaceholder('请输入编码').fill(text)
  await tap('确定')
}

beforeEach(() => page.viewport(375, 812))

test('a provider finds the new order, takes it and goes on to scanning; the shop reads the same state', async () => {
  const practice = startPractice()
  choosePopUps(practice.world, userByAccount(practice.world, 'provider')!, { first: 'none', second: 'none' })
  await openApp('/home/pages/newHome', 'provider', practice)
  await openBox('新电池', '配送订单')
  await says('配送列表')
  await search(numberOf('toTake'))
  await row('toTake').getByText('江岸区宏顺汽车维修店').click()
  await says('快确认接单安排发货吧')
  await tap('确认接单')
  await says('接单成功')
  await tap('扫码送货')
  await isOn(scanning)
  expect(topPage()!.query).toEqual({ orderId: sampleOrders.toTake })
  expect(practice.sent(check)).toEqual([{ type: '1', orderId: sampleOrders.toTake }])
  goBack(2)
  await expect.element(row('toTake').getByText('待发货')).toBeVisible()

  await openApp(`${list}?searchValue=${numberOf('toTake')}`, 'shop', practice)
  await says('采购列表')
  await row('toTake').getByText('武汉骏途蓄电池服务有限公司').click()
  await says('供货商马上安排发货')
  expect(practice.sent(listed).at(-1)).toEqual({
    orderKeyWord: numberOf('toTake'),
    orderStatus: '',
    dealerId: '300201',
  })
})

test('an employee takes an order once, whatever the network does', async () => {
  const practice = await openOrder('toTake', 'ps', 'employee')
  practice.refuse(take, '系统繁忙')
  await tap('确认接单')
  await says('系统繁忙')
  practice.lose(take)
  await tap('确认接单')
  await says(unknown)
  practice.loseAnswer(take)
  await tap('确认接单')
  await says('接单成功')
  await expect.element(button('扫码送货')).toBeEnabled()
  const operationId = userByAccount(practice.world, 'employee')!.record.userId
  const fields = { orderId: sampleOrders.toTake, userId: '300101', supperId: '300101', operationId }
  expect(practice.sent(take)).toEqual([fields, fields, fields])
})

test('an order that another supplier grabbed is not ours, also when the answer was lost', async () => {
  const practice = await openOrder('toGrab', 'ps', 'provider')
  await expect.element(button('抢单')).toBeVisible()
  practice.lose(take)
  await tap('抢单')
  await says(unknown)
  practice.restore()
  Object.assign(practice.world.salesOrders.get(sampleOrders.toGrab)!, { supplierId: '300104', orderStatus: 20 })
  await tap('抢单')
  await says('记录已有变化，请核对')
  expect(practice.sent(take)).toHaveLength(1)
  await expect.element(button('抢单')).not.toBeInTheDocument()
})

test('an order is taken, confirmed or cancelled only as it was seen', async () => {
  const cases = [
    ['toGrab', 'ps', 'provider', '抢单'],
    ['toConfirm', 'ps', 'provider', '确认订单'],
    ['toShip', 'gz', 'fieldrep', '作废订单'],
  ] as const
  for (const [sample, type, account, step] of cases) {
    const practice = await openOrder(sample, type, account)
    await expect.element(button(step)).toBeVisible()
    const order = practice.world.salesOrders.get(sampleOrders[sample])!
    // Its rep has edited it, or its supplier has delivered a part.
    if (type === 'ps') order.lines[0].count += 90
    else order.lines[0].codes.push('KS1')
    const { orderStatus } = order
    await tap(step)
    if (sample !== 'toGrab') await answer('确定')
    await says('记录已有变化，请核对')
    expect(order.orderStatus).toBe(orderStatus)
  }
})

test('scanning opens neither after a refused check nor for a stranger', async () => {
  const practice = await openOrder('foreign', 'ps', 'provider')
  practice.refuse(check, '存在未审核的售后单')
  await tap('扫码送货')
  await says('存在未审核的售后单')
  expect(practice.sent(lookUp)).toHaveLength(1)
  practice.restore()
  await tap('扫码送货')
  await says('此订单不是由您配送')
  await answer('返回')
  await isOn(detail)
})

test('a supplier confirms and ships a telephone order; a refused shipment reads it anew', async () => {
  const practice = await openOrder('toConfirm', 'ps', 'provider')
  practice.loseAnswer('sfa order/confirmOrder')
  await tap('确认订单')
  await says('确认此订单吗？')
  await answer('确定')
  await says('确认成功')
  practice.lose('sfa order/sendOrder')
  await tap('确认发货')
  await answer('确定')
  await says(unknown)
  practice.restore()
  await tap('确认发货')
  await answer('确定')
  await says('发货成功')
  await says('待收货')

  await openApp(`${detail}?orderId=${sampleOrders.toShip}&type=ps`, 'provider', practice)
  await tap('确认发货')
  practice.world.salesOrders.get(sampleOrders.toShip)!.orderStatus = -10
  await answer('确定')
  await says('已作废')
})

test.each([
  [
    'toReceive',
    'receiveOrder',
    '确认收货',
    '确定',
    '请上传签收单或者配送到店照片',
    '收货成功',
    '客户签收单或商品配送到店照片',
  ],
  ['counted', 'confirmOrder', '确认完成', '确认完成', '请上传客户签收单照片', '确认成功', '客户签收单照片'],
] as const)('the photos of order %s outlive a refusal, a reload and a lost request', async (...steps) => {
  const [sample, path, control, confirm, missing, done, heading] = steps
  const endpoint = `sfa order/${path}`
  onTestFinished(chooseFiles(await photo()))
  const practice = await openOrder(sample, 'gz', 'fieldrep')
  await tap(control)
  await inSheet(confirm).click()
  await says(missing)
  expect(practice.sent(endpoint)).toEqual([])
  await tap('添加照片')
  await says('上传成功')

  practice.refuse(endpoint, '系统繁忙')
  await inSheet(confirm).click()
  await says('系统繁忙')
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await tap(control)
  await reloadApp()
  practice.lose(endpoint)
  await inSheet(confirm).click()
  await says(unknown)
  practice.loseAnswer(endpoint)
  await inSheet(confirm).click()
  await says(done)
  await says(heading)
  const { receivePics } = practice.world.salesOrders.get(sampleOrders[sample])!
  expect(practice.sent(endpoint).map(({ pics }) => pics)).toEqual([receivePics, receivePics, receivePics])
})

test('a rep unfolds the suppliers, opens the form, and cancels with a reason', async () => {
  const practice = await openOrder('toGrab', 'gz', 'fieldrep')
  const contacts = () => page.getByText('联系人：').elements().length
  await says('等待4家供货商抢单')
  expect(contacts()).toBe(1)
  await tap('全部展开（4）')
  await says('收起（4）')
  expect(contacts()).toBe(4)
  await tap('编辑订单')
  await isOn('/sfa/pages/telephoneOrder/telephoneOrder')
  goBack()
  await says('全部展开（4）')

  practice.refuse('sfa order/cancleOrder', '系统繁忙')
  await tap('作废订单')
  await inSheet('确定').click()
  await says('系统繁忙')
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  practice.loseAnswer('sfa order/cancleOrder')
  await tap('作废订单')
  await page.getByRole('radio', { name: '供货商超时' }).click()
  await reloadApp()
  await inSheet('确定').click()
  await says('作废成功')
  await says('已作废')
  expect(practice.sent('sfa order/cancleOrder').map(sent => sent.cancleReson)).toEqual(['客户取消订单', '供货商超时'])
})

test('a list goes back month by month, past empty and lost ones, for one year', async () => {
  const practice = await openApp(`${list}?home=ps&current=2&selIndex=3`, 'provider')
  const older = () => tap('点击加载前三十天数据')
  await expect.element(row('closed')).toBeVisible()
  expect(practice.sent(listed)).toHaveLength(1)
  await older()
  practice.lose(listed)
  await older()
  await says('网络异常，点此重试')
  practice.restore()
  await tap('网络异常，点此重试')
  for (let month = 4; month <= 12; month++) await older()
  await says('只能查看一年的数据')
  await expect.element(row('closed')).toBeVisible()
  expect(practice.sent(listed)).toEqual(
    [1, 2, 3, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12].map(month => ({
      orderKeyWord: '',
      orderStatus: '99',
      supperId: '300101',
      ...orderMonthWindow(month),
    })),
  )

  practice.override(listed, () => ok(''))
  await page.getByRole('tab', { name: '已完成' }).click()
  await says('~ 空空如也 ~')
  practice.restore()
  await older()
  await expect.element(row('old')).toBeVisible()
})

test('a month of 120 orders is drawn as it is scrolled', async () => {
  await openApp(list, 'largeProvider')
  const rows = page.getByRole('article')
  await expect.element(rows.first()).toBeVisible()
  const first = rows.first().element().ariaLabel!
  expect(rows.elements().length).toBeLessThan(50)
  document.querySelector('.paged-list')!.scrollTo({ top: 5000 })
  await expect.element(page.getByText(first)).not.toBeInTheDocument()
  await tap('回到顶部')
  await says(first)
})

test('without a dealer id nobody’s orders are asked for', async () => {
  const practice = await openApp(list, 'rep')
  await says('~ 空空如也 ~')
  expect(practice.sent(listed)).toEqual([])
})

test('a row is synced once, and opens after-sales only after the check', async () => {
  const sync = 'sfa saleOrder/sfaOrderToSaleOrder'
  const practice = await openApp(`${list}?searchValue=${numberOf('delivered')}`, 'provider')
  practice.refuse(check, '该订单已超过售后期限')
  await tap('申请售后')
  await says('该订单已超过售后期限')
  practice.lose(sync)
  await tap('同步到交易系统')
  await says(unknown)
  practice.restore()
  practice.loseAnswer(sync)
  await tap('同步到交易系统')
  await says('同步成功')
  await expect.element(button('同步到交易系统')).not.toBeInTheDocument()
  ui.toast = undefined
  await tap('申请售后')
  await isOn('/sfa/pages/afterSales/afterSales')
  expect(topPage()!.query).toEqual({ orderId: sampleOrders.delivered, det: 'ps' })
})

test('a row that a colleague has synced meanwhile is read anew', async () => {
  const practice = await openApp(`${list}?searchValue=${numberOf('delivered')}`, 'provider')
  await expect.element(button('同步到交易系统')).toBeVisible()
  practice.world.salesOrders.get(sampleOrders.delivered)!.saleOrderId = '77'
  await tap('同步到交易系统')
  await says('记录已有变化，请核对')
  await expect.element(button('同步到交易系统')).not.toBeInTheDocument()
})

test('a manager finds an order by a battery’s label and can change nothing', async () => {
  const practice = await openApp('/sfa/pages/orderYWJL/orderCG', 'manager')
  await expect.element(page.getByRole('article').first()).toBeVisible()
  await scan('https://label.example/q')
  await scan('KS-AGM60-L2-1001')
  await expect.element(row('delivered')).toBeVisible()
  await expect.element(button('点击加载前三十天数据')).not.toBeInTheDocument()
  expect(practice.sent(listed)).toEqual([
    { orderKeyWord: '', orderStatus: '', ywjlId: '100301', ...orderMonthWindow(1) },
    { orderKeyWord: 'KS-AGM60-L2-1001', orderStatus: '', ywjlId: '100301' },
  ])
  await search(numberOf('toConfirm'))
  await row('toConfirm').click()
  await says('等待供货商确认')
  expect(button('作废订单').elements()).toEqual([])
})

test('an order goes to the provider that was chosen, not to its place in the list', async () => {
  const assign = 'sfa order/chooseSupplier'
  const query = `orderId=${sampleOrders.toAssign}&dealerId=300201&managerId=800403`
  const practice = await openApp(`/sfa/pages/placeOrder/pickService?${query}`, 'fieldrep')
  const providers = page.getByRole('radio')
  await providers.filter({ hasText: '武汉骏途' }).click()
  const other = providers.filter({ hasNotText: '武汉骏途' }).first().element().querySelector('b')!.textContent!
  await search(other)
  await expect.element(providers.first()).toHaveTextContent(other)
  await expect.element(button('确定')).toBeDisabled()
  await search('骏途')
  practice.refuse(assign, '该服务商已停用')
  await tap('确定')
  await says('该服务商已停用')
  practice.loseAnswer(assign)
  await tap('确定')
  await says('派单成功')
  await expect.element(button('确定')).toBeDisabled()
  expect(practice.sent(assign).at(-1)).toMatchObject({ managerId: '', supperId: '300101', userId: '300403' })
})
