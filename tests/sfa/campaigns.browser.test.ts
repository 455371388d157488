import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { globalData } from '@/app/globalData'
import { goBack, topPage } from '@/app/stack'
import { webAddress } from '@/common/requests/webPage'
import { activityName } from '@/common/trade/tradeIn'
import { startPractice } from '../../practice'
import { timeText } from '../../practice/practice'
import { cartOf } from '../../practice/sales/carts'
import { dealers } from '../../practice/sales/dealers'
import { skus } from '../../practice/sales/goods'
import { userByAccount } from '../../practice/users'
import { button, isOn, openApp, pullDown, reloadApp, says, tap } from '../app'
import { control, enterCount, field, first, overQuota, placeOrder, plus, shows, updateCart } from './cart'

const at = '/sfa/pages/placeOrder'
const couponPurchase = '/sfa/pages/orderTrack/cgxd'

const reads = (text: string | RegExp) => expect.element(page.getByText(text).last()).toBeVisible()

async function scan(opener: string, code: string) {
  await tap(opener)
  await tap('输入编码')
  await page.getByPlaceholder('请输入编码').fill(code)
  await tap('确定')
}

/** What the phone's dialler gets. */
let dialled = ''

beforeEach(async () => {
  await page.viewport(375, 812)
  dialled = ''
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    dialled = this.href
  })
})
afterEach(() => void vi.restoreAllMocks())

test('a coupon purchase for a second-tier provider, up to the order', async () => {
  const practice = startPractice()
  userByAccount(practice.world, 'provider')!.record.userClass = '经销商'
  await openApp('/pages/zdsList/zdsList?dkxd=1', 'provider', practice, { zdsuserRecordId: dealers.shop })
  await page.getByRole('tab', { name: '服务商(二批)' }).click()
  await page.getByText('黄石市众诚蓄电池经营部').click()
  await says('优店券活动：启停还剩20只，非启停剩余50只')
  await tap('去提交')
  await says('请选择商品')

  await first('AGM60-L2')
  expect(practice.sent(updateCart)).toEqual([
    {
      userId: dealers.secondTier,
      actId: '6',
      goodsType: 'upd',
      goodsCount: '1',
      goodsSku: '70061',
      actGoodsId: '70061',
    },
  ])
  await tap('购物车')
  await enterCount('Karsto启停蓄电池 AGM60-L2', 4)
  await page.getByRole('dialog').getByRole('button', { name: '去提交' }).click()
  expect(await placeOrder(practice)).toMatchObject({
    actId: 6,
    buyerId: dealers.secondTier,
    lines: [{ sku: skus.agm60, count: 4 }],
  })
  expect(practice.sent('sfa actOrder/getDistName')).toEqual([{ userId: dealers.secondTier }])

  goBack()
  await reads(/已选0件/)
  await says('优店券活动：启停还剩16只，非启停剩余50只')
})

test("a shop's own coupon purchase: filters, a refused and a lost count, the two ways on", async () => {
  const practice = await openApp(couponPurchase, 'remindedShop')
  await tap('品牌')
  await tap('ZV')
  await expect.element(control('AGM60-L2')).not.toBeInTheDocument()
  await first('6-QW-60')

  practice.refuse(updateCart, '库存不足')
  await enterCount('6-QW-60', 9)
  await says('库存不足')
  await shows('6-QW-60', 1)
  practice.loseAnswer(updateCart)
  await enterCount('6-QW-60', 2)
  await reads(/已选2件/)
  practice.restore()

  await tap('去活动页面下单')
  await isOn('/activity/oldForNew/zds')
  expect(topPage()?.query).toEqual({ id: '7102', dkxd: '2', userId: '100222', dealerId: dealers.remindedShop })
  expect(activityName.get()).toBe('Karsto以旧换新券奖励')
  goBack()
  await tap('去提交')
  await isOn(`${at}/orderDetail`)
  expect(topPage()?.query).toEqual({ type: '6', dealerId: '', dkxd: '2' })
})

test('a limited promotion for a shop, from the list of campaigns to the order', async () => {
  const practice = startPractice()
  // Left over from another promotion.
  cartOf(practice.world, dealers.shop, 2).set('71031', 2)
  await openApp(`${at}/placeOrderHdFWS`, 'provider', practice)
  await page.getByRole('button', { name: /进行中.*Karsto蓄电池/ }).click()
  await says('- 活动说明 -')
  await tap('代客下单')
  await page.getByText('江岸区宏顺汽车维修店').click()
  await says('您还可采购5只')
  expect(topPage()?.query).toEqual({ id: '7101', userId: '100201', dealerId: dealers.shop })
  await tap('立即抢购')
  await says('请选择商品')

  await first('AGM60-L2')
  await enterCount('AGM60-L2', 8)
  await says(overQuota)
  await reads(/已选5件/)
  await plus('AGM60-L2')
  await first('AGM80-L4')
  expect(practice.sent(updateCart).map(({ goodsType, goodsCount }) => `${goodsType} ${goodsCount}`)).toEqual([
    'delAll 0',
    'upd 1',
    'add 5',
    'upd 1',
  ])
  await tap('立即抢购')
  await expect.poll(() => practice.sent('sfa actOrder/getDistName').length).toBe(2)
  await says(overQuota)

  await field('AGM60-L2').fill('4')
  await tap('立即抢购')
  await isOn(`${at}/orderDetail`)
  await reloadApp()
  goBack()
  await shows('AGM60-L2', 4)
  await tap('立即抢购')
  expect(await placeOrder(practice)).toMatchObject({
    campaignId: '7101',
    buyerId: dealers.shop,
    lines: [
      { sku: skus.agm60, count: 4 },
      { sku: skus.agm80, count: 1 },
    ],
  })
  expect(practice.sent('sfa actOrder/getDistName').at(-1)).toEqual({ userId: dealers.provider })

  goBack()
  await says('已抢完')
  await says('您还可采购0只')
})

test.each(['refuse', 'lose'] as const)('a promotion takes no order while its cart is not emptied (%s)', async fault => {
  const practice = startPractice()
  cartOf(practice.world, dealers.shop, 2).set('71031', 2)
  practice[fault](updateCart, '系统繁忙')
  await openApp(`${at}/placeOrderHd?id=7101`, 'shop', practice)
  await reads('购物车未能清空')
  await expect.element(button('立即抢购')).toBeDisabled()
  practice.restore()
  await tap('重试')
  await first('AGM60-L2')
  await reads(/已选1件/)
})

test('the countdown ticks, and the rules name the goods', async () => {
  const practice = startPractice()
  const now = Math.floor(Date.now() / 1000) * 1000
  practice.world.salesCampaigns.get('7103')!.endTime = timeText(now + 86_459_000)
  vi.useFakeTimers({ now, toFake: ['Date'] })
  try {
    await openApp(`${at}/placeOrderHd?id=7103`, 'shop', practice)
    await says(/^1天 00:00:\d\d$/)
    vi.setSystemTime(now + 60_000)
    await says(/^0天 23:59:\d\d$/)
  } finally {
    vi.useRealTimers()
  }
  await tap('活动规则')
  await page.getByText('活动型号：ZV免维护蓄电池 6-QW-60蓄电池').click()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})

test('the series list keeps its counts until they are ordered', async () => {
  const practice = await openApp(`${at}/placeOrderV7`, 'shop')
  await tap('去提交')
  await says('请选择商品')
  await plus('6-QW-45')
  await field('6-QW-45').fill('2')
  await plus('6-QW-45')
  await plus('6-QW-100')
  await enterCount('6-QW-100', 1.5)
  await reads(/已选4件,合计￥719\.70/)

  await reloadApp()
  await shows('6-QW-45', 3)
  await tap('去提交')
  await isOn(`${at}/orderDetail`)
  goBack()
  await shows('6-QW-45', 3)
  await tap('去提交')
  expect((await placeOrder(practice)).lines).toMatchObject([
    { sku: skus.v7small, count: 3 },
    { sku: skus.v7new, count: 1 },
  ])
  goBack()
  await reads(/已选0件,合计￥0\.00/)
})

test('the counts of the series list stay with their goods when it is read anew', async () => {
  const practice = await openApp(`${at}/placeOrderV7`, 'shop')
  const goods = 'sfa actOrder/listActGoods'
  await plus('6-QW-45')
  practice.override(goods, async (_request, next) => {
    const reply = (await next()) as { data: unknown[] }
    return { ...reply, data: reply.data.reverse() }
  })
  await reloadApp()
  await shows('6-QW-45', 1)

  practice.lose(goods)
  pullDown()
  await reads(/点此重试/)
  await plus('6-QW-45')
  practice.restore()
  dispatchEvent(new Event('online'))
  await expect.element(page.getByText(/点此重试/)).not.toBeInTheDocument()
  await shows('6-QW-45', 2)
  pullDown()
  await reads(/已选0件/)
})

test("the home campaign orders three or more from the user's own cart", async () => {
  const practice = await openApp(`${at}/activity`, 'shop', undefined, { zdsuserRecordId: dealers.severalShop })
  await enterCount('55D23/L', 2)
  await says('可兑换700积分')
  await tap('3只起订')
  expect(topPage()?.path).toBe('sfa/pages/placeOrder/activity')
  expect(practice.sent(updateCart)).toEqual([
    { userId: dealers.shop, actId: '1', goodsType: 'add', goodsSku: skus.left, goodsCount: '2' },
  ])
  await enterCount('L2-400/H', 1)
  await tap('去下单')
  expect(await placeOrder(practice)).toMatchObject({ actId: 1, buyerId: dealers.shop })
})

test('the home campaign and its cart count under any status', async () => {
  const practice = startPractice()
  for (const read of ['queryActInfo', 'querySfaGoodsCartList'])
    practice.override(`sfa actOrder/${read}`, async (_request, next) => ({ ...(await next<object>()), status: 500 }))
  await openApp(`${at}/activity`, 'shop', practice)
  await enterCount('55D23/L', 3)
  await reads('可兑换1050积分')
  await reads(/^[1-9]\d*(\.\d)?%$/)
  await tap('去下单')
  await isOn(`${at}/orderDetail`)
})

test('a campaign whose progress was not read is not shown as over', async () => {
  const practice = startPractice()
  practice.lose('sfa actOrder/queryActInfo')
  await openApp(`${at}/activity`, 'shop', practice)
  await reads('活动进度读取失败：网络异常')
  await expect.element(page.getByRole('timer')).toHaveTextContent('距结束--:--:--')
  practice.restore()
  await tap('重试')
  await reads(/^[1-9]\d*(\.\d)?%$/)
  await expect.element(page.getByRole('timer')).toHaveTextContent(/^距结束\d+:\d\d:\d\d$/)
})

test('no order goes on without one of two counts that were typed', async () => {
  const practice = await openApp(`${at}/activity`, 'shop')
  let fail!: (error: Error) => void
  practice.override(updateCart, () => new Promise((_, reject) => (fail = reject)))
  await field('55D23/L').fill('3')
  await field('L2-400/H').fill('4')
  await expect.poll(() => practice.sent(updateCart)).toHaveLength(1)
  practice.restore()
  await tap('3只起订')
  fail(new Error('lost'))
  await reads('可兑换1400积分')
  await expect.element(field('55D23/L')).toHaveValue('')
  await expect.element(button('去下单')).toBeVisible()
  expect(topPage()?.path).toBe('sfa/pages/placeOrder/activity')
})

test('who is no member is asked to register before ordering in the home campaign', async () => {
  const practice = startPractice()
  delete userByAccount(practice.world, 'shop')!.accounts.partner
  await openApp(`${at}/activity`, 'shop', practice)
  await enterCount('55D23/L', 3)
  await tap('去下单')
  await says('您还未注册Velmora会员，注册成功即可获得大额积分~')
})

test("a supplier who scans another's order on the campaign page is offered its contact's number", async () => {
  await openApp(`${at}/activity`, 'provider')
  await scan('送货扫码', 'O_920003')
  await says('此订单不是由您配送')
  await tap('拨打电话')
  await expect.poll(() => dialled).toBe(`tel:${globalData.salesUser!.dealer_contact_mobile}`)
})

test("the ordering home shows a shop its channel's prices, and hands a label to the warranty page", async () => {
  const practice = await openApp(`${at}/home`, 'shop')
  await says('今日回收价')
  expect(practice.sent('battery BaseRecordInfoService/queryRecordPriceList').at(-1)).toMatchObject({
    queryType: '2',
    gpUserType: '2',
  })
  await scan('扫一扫', 'http://label.example/?s=A1')
  await isOn('/partner/pages/psH5/psd')
  expect(webAddress.get()).toContain(`warranty_index.jsp?s=A1&did=${globalData.memberAccount!.wholesaleId}&`)
})

test('the ordering home keeps an employee out of the points, and opens the order that its address names', async () => {
  await openApp(`${at}/home?id=920002&todet=cg`, 'employee')
  await isOn('/sfa/pages/orderTrack/orderDetail')
  expect(topPage()?.query).toEqual({ orderId: '920002', type: 'ps' })
  goBack()
  await button('积分商城').last().click()
  await says('抱歉，员工无操作该模块权限')
})

test('a user who is not registered calls the manager, also after a lost look-up', async () => {
  const practice = await openApp(`${at}/home?type=noId`, 'shop')
  practice.lose('sfa manager/queryManagerInfo')
  await tap('业务员')
  await says('网络异常')
  practice.restore()
  await tap('业务员')
  const { userContactPhone } = userByAccount(practice.world, 'manager')!.record
  await expect.poll(() => dialled).toBe(`tel:${userContactPhone}`)
  expect(localStorage.getItem('mobile')).toBeNull()
})
