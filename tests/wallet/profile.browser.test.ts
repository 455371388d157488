import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { goBack } from '@/app/stack'
import { orderMonthWindow } from '@/sfa/orders/monthWindows'
import { startPractice } from '../../practice'
import { profileShops } from '../../practice/areas/wallet/profile'
import { button, isOn, openApp, reloadApp, says, tap } from '../app'

const purchases = 'sfa order/orderListXCX'
const sales = 'battery outOrderAppController/queryOrderList'
const points = 'order dealer.frame.dealer/queryDealerWalletData'
const addresses = 'sfa sfaDealer/queryAddressList'

const profileOf = (userId: string) => `/cloud/pages/zdsList/zdsDet?status=2&userId=${userId}`
const openTab = (name: string) => page.getByRole('tab', { name }).click()
const order = (id: number | string) => page.getByText(`XD20260000${id}`)
const older = () => tap('点击加载前三十天数据')

async function openFromList(name: string) {
  await page.getByPlaceholder('输入名称/联系人/地址搜索').fill(name)
  await tap('搜索')
  await page.getByRole('article').getByText(name).click()
  await isOn('/cloud/pages/zdsList/zdsDet')
}

beforeEach(() => page.viewport(375, 812))

test('a provider looks through a shop from its list', async () => {
  const practice = await openApp('/pages/zdsList/index', 'provider')
  await page.getByText('终端商管理').click()
  await openFromList('江岸区宏顺汽车维修店')
  await says('销售渠道')

  await openTab('采购订单')
  await expect.element(order('920001')).toBeVisible()
  await says('0待业务员指定服务商')
  await expect.element(page.getByText('4家供货商抢单')).toBeVisible()

  await openTab('旧电订单')
  await expect.element(page.getByText(/已结算:[\d.]+，待结算:[\d.]+/).first()).toBeVisible()
  await page.getByText('订单号：').first().click()
  await isOn('/recycle/pages/batterySale/saleOrderDetail')
  goBack()
  await isOn('/cloud/pages/zdsList/zdsDet')

  await openTab('积分明细')
  await says('1286000积分')
  await openTab('地址')
  await says('刘敏 13800000002')
  await says('仓库 李师傅 13900000301')

  // Coming back has read the old batteries anew, and the purchases of one more month.
  const asked = {
    outStatus: '0',
    page: '1',
    type: '2',
    limit: '9999',
    recordUserId: '100201',
    recycleRecordId: '200101',
  }
  await expect.poll(() => practice.sent(sales)).toEqual([asked, asked])
  const shop = { orderKeyWord: '', orderStatus: '', dealerId: '300201', userId: '300101' }
  await expect
    .poll(() => practice.sent(purchases))
    .toEqual([1, 2].map(month => ({ ...shop, ...orderMonthWindow(month) })))
})

test('a month that was refused or lost is asked for again, and a long one loses no order', async () => {
  const practice = await openApp(profileOf(profileShops.busy), 'provider')
  await openTab('采购订单')
  await expect.element(order(919001)).toBeVisible()
  const list = () =>
    [...document.querySelectorAll<HTMLElement>('.page.top .paged-list')].find(({ offsetParent }) => offsetParent)!
  const toEnd = async () => {
    await expect
      .poll(() => {
        list().scrollTo({ top: list().scrollHeight })
        return list().scrollTop + list().clientHeight >= list().scrollHeight - 2
      })
      .toBe(true)
  }
  await toEnd()
  await expect.element(order(919064)).toBeVisible()

  practice.refuse(purchases, '系统繁忙')
  await older()
  await tap('系统繁忙，点此重试')
  practice.lose(purchases)
  await tap('系统繁忙，点此重试')
  await expect.element(page.getByRole('button', { name: /网络.*点此重试/ })).toBeVisible()
  practice.restore()
  await page.getByRole('button', { name: /点此重试/ }).click()
  await expect.element(order(919065)).toBeVisible()
  await expect.element(order(919064)).toBeVisible()

  for (let month = 3; month <= 12; month++) await older()
  await says('只能查看一年的数据')
  expect(practice.sent(purchases).map(({ submitDateStart }) => submitDateStart)).toEqual(
    [1, 2, 2, 2, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12].map(month => orderMonthWindow(month).submitDateStart),
  )
})

test("a shop's profile shows nothing of the one that was opened before", async () => {
  const practice = await openApp('/pages/zdsList/zdsList?zdsgl=1', 'provider')
  await openFromList('江岸区宏顺汽车维修店')
  await openTab('采购订单')
  await expect.element(order('920001')).toBeVisible()
  goBack()

  for (const endpoint of [purchases, sales, points, addresses]) practice.refuse(endpoint, '系统繁忙')
  await openFromList('洪山区驰加汽车服务中心')
  await says('销售渠道')
  for (const tab of ['采购订单', '旧电订单', '积分明细']) {
    await openTab(tab)
    await expect.element(button('重试')).toBeVisible()
    expect(page.getByText(/XD2026|订单号|\d积分/).elements()).toEqual([])
  }
  await openTab('地址')
  await says('梁静 13800000034')
  await expect.element(page.getByText('其他地址读取失败：系统繁忙')).toBeVisible()
  expect(page.getByText('刘敏').elements()).toEqual([])
})

test('a shop without a recycling record shows nobody else’s old batteries', async () => {
  const practice = startPractice()
  await openApp(profileOf(profileShops.withoutRecycling), 'provider', practice)
  await openTab('旧电订单')
  await says('暂无数据')
  expect(practice.sent(sales)).toEqual([])
})

test('a new employee survives a reload, and a second tap on the closing sheet sends nothing', async () => {
  const change = 'battery appUserService/saveYG'
  const practice = await openApp(profileOf('100214'), 'provider')
  await tap('设置员工')
  await page.getByPlaceholder('请输入姓名').fill('周正')
  await page.getByPlaceholder('请输入手机号').fill('13912345678')
  await reloadApp()
  await tap('设置员工')
  await expect.element(page.getByPlaceholder('请输入姓名')).toHaveValue('周正')
  const save = button('保存').element() as HTMLElement
  save.click()
  await expect.poll(() => document.body.textContent, { interval: 5 }).toContain('保存成功')
  save.click()
  await expect.element(button('保存')).not.toBeInTheDocument()
  await says('保存成功')
  expect(practice.sent(change)).toHaveLength(1)
})

test('an address without a shop shows none, whichever was opened last', async () => {
  const handOver = { detuserId: '100201' }
  await openApp('/cloud/pages/zdsList/zdsDet?status=2', 'provider', undefined, handOver)
  await says('暂无数据')
  expect(button('编辑').elements()).toEqual([])
})
