import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { goBack, topPage } from '@/app/stack'
import { startPractice } from '../../practice'
import { ok } from '../../practice/practice'
import { cartOf } from '../../practice/sales/carts'
import { dealers } from '../../practice/sales/dealers'
import { skus } from '../../practice/sales/goods'
import { findOrders } from '../../practice/sales/orders'
import { button, isOn, openApp, says, tap } from '../app'

const update = 'sfa actOrder/updateSfaGoodsCart'
const figures = 'sfa newAct/queryCYzdsData'
const exchange = 'sfa newAct/cyZDSdh'
const pages = '/activity/marineBattery'

const control = (goods: string) => page.getByRole('group', { name: goods }).last()
const field = (goods: string) => control(goods).getByRole('textbox')
const plus = (goods: string) => control(goods).getByRole('button', { name: '增加' }).click()
const shows = (goods: string, count: number) => expect.element(field(goods)).toHaveValue(String(count))

async function type(goods: string, text: string) {
  await field(goods).fill(text)
  await userEvent.keyboard('{Enter}')
}

/** From the card of the role home. */
async function openCampaign(name: string) {
  await tap('我知道了')
  await page.getByRole('button', { name }).click()
}

const battery = '6-CQ-195'
const waders = '专业下水裤'
const oil = '船舶专用机油'

test('a shop orders for itself within its quota, whomever it ordered for before', async () => {
  const practice = startPractice()
  cartOf(practice.world, dealers.shop, 3).set('70031', 2)
  practice.world.salesCampaigns
    .get('7003')!
    .offers.push({ actId: 3, campaignId: '7003', actGoodsId: '70032', sku: skus.truck, price: 990 })
  await openApp('/home/pages/newHome', 'shop', practice, { zdsuserRecordId: dealers.remindedShop })
  await openCampaign('船用电池订货')
  await says(/您还可采购30只/)
  await tap('立即抢购')
  await says('请选择商品')

  await plus(battery)
  await shows(battery, 1)
  practice.refuse(update, '库存不足')
  await type(battery, '9')
  await says('库存不足')
  await shows(battery, 1)
  practice.lose(update)
  await type(battery, '8')
  await says(/^网络异常/)
  await shows(battery, 1)
  practice.loseAnswer(update)
  await type(battery, '7')
  await expect.poll(() => cartOf(practice.world, dealers.shop, 3).get('70031')).toBe(7)
  await says(/已选7件/)
  practice.restore()

  await type(battery, '31')
  await says('可用库存只有30只~')
  await says(/已选30件/)
  await plus(battery)
  await says('可用库存只有30只~')
  await plus('6-QW-200')
  await says(/已选31件/)
  await tap('立即抢购')
  await says('商品数量超过可购买总数')

  // The tap that ends the typing begins a change, and orders nothing while that runs.
  const checks = practice.sent('sfa actOrder/getDistName').length
  await field(battery).fill('29')
  button('立即抢购')
    .element()
    .dispatchEvent(new MouseEvent('click', { bubbles: true }))
  await says(/已选30件/)
  await expect.element(button('立即抢购')).toBeEnabled()
  expect(practice.sent('sfa actOrder/getDistName')).toHaveLength(checks)
  await tap('立即抢购')
  await isOn('/sfa/pages/placeOrder/orderDetail')
  expect(topPage()?.query).toEqual({ type: '3' })
  await says(/配送服务商：/)
  await tap('提交订单')
  await isOn('/sfa/pages/telephoneOrder/orderSubmit')
  expect(findOrders(practice.world, () => true)[0]).toMatchObject({
    actId: 3,
    buyerId: dealers.shop,
    lines: [{ count: 29 }, { count: 1 }],
  })
  goBack()
  await says('已抢完')
  await says(/您还可采购0只/)
})

test('prizes are chosen within the batteries that are not exchanged yet', async () => {
  const practice = startPractice()
  practice.override(figures, () => ok({ cgNum: '30', psNum: '28', djNum: '', wdjNum: '27' }))
  await openApp(`${pages}/conversion`, 'shop', practice)
  await tap('确认兑换')
  await says('请选择兑换商品')
  await plus(oil)
  await shows(oil, 1)
  await plus(waders)
  await says('未兑奖数量不足')
  await shows(waders, 0)

  for (const [text, problem] of [
    ['1', '未兑奖数量不足'],
    ['', '请输入正整数'],
  ]) {
    await type(waders, text)
    await says(problem)
    await shows(waders, 0)
  }
  await type(oil, '0')
  await type(waders, '03')
  await shows(waders, 3)

  await tap('确认兑换')
  await says('有未兑奖船用电池，请一次全部兑完成')
  await tap('取消')
  expect(practice.sent(exchange)).toEqual([])
})

test('the tap that ends a refused typing does not exchange the rest', async () => {
  const practice = startPractice()
  practice.override(figures, () => ok({ cgNum: '20', psNum: '20', djNum: '', wdjNum: '20' }))
  await openApp(`${pages}/conversion`, 'shop', practice)
  await plus(oil)
  await shows(oil, 1)
  await field(waders).fill('1')
  await tap('确认兑换')
  await says('未兑奖数量不足')
  await shows(waders, 0)
  expect(practice.sent(exchange)).toEqual([])
})

async function chooseBoth() {
  await plus(waders)
  await plus(oil)
  await shows(oil, 1)
}

test('a shop exchanges once, and its provider reads what it took', async () => {
  const practice = startPractice()
  await openApp('/home/pages/newHome', 'shop', practice)
  await openCampaign('船用电池兑奖')
  await chooseBoth()
  practice.refuse(exchange, '活动已结束')
  await tap('确认兑换')
  await says('活动已结束')
  await shows(oil, 1)
  practice.restore()
  await tap('确认兑换')
  await says('兑换成功')
  await expect.element(button('已兑换')).toBeDisabled()
  await shows(oil, 0)
  expect(practice.sent(exchange).at(-1)).toEqual({ userId: '100201', num: '28', goods1: '1', goods2: '1' })

  await openApp('/home/pages/newHome', 'provider', practice)
  await openCampaign('船用电池活动统计')
  const row = page.getByRole('row', { name: '江岸区宏顺汽车维修店' })
  await expect.element(row).toHaveTextContent(/30\s*28\s*下水裤1条\s*机油1桶/)
  await row.getByRole('button').click()
  await expect.element(row.getByRole('status')).toHaveTextContent('江岸区宏顺汽车维修店')
  await tap('活动规则')
  await says(/^\d{4}\/\d\d\/\d\d - \d{4}\/\d\d\/\d\d$/)
})

test('an exchange whose answer is lost is looked up', async () => {
  const practice = await openApp(`${pages}/conversion`, 'shop')
  await chooseBoth()
  practice.lose(exchange)
  await tap('确认兑换')
  await says(/^网络异常/)
  await shows(oil, 1)
  practice.loseAnswer(exchange)
  await tap('确认兑换')
  await says('兑换成功')
  await expect.element(button('已兑换')).toBeDisabled()
  expect(practice.sent(exchange)).toHaveLength(2)
})

test.each([true, false])('nothing is exchanged twice when the look-up is lost too (same prizes: %s)', async isSame => {
  const practice = await openApp(`${pages}/conversion`, 'shop')
  await chooseBoth()
  practice.override(exchange, async (_request, next) => {
    await next()
    practice.lose(figures)
    throw new Error('lost')
  })
  await tap('确认兑换')
  await says(/^网络异常/)
  await tap('确认兑换')
  await says(/^网络异常/)

  practice.restore()
  if (!isSame) await type(waders, '0')
  await tap('确认兑换')
  await expect.element(button('已兑换')).toBeDisabled()
  expect(practice.sent(exchange)).toHaveLength(1)
  expect(practice.world.marineShops.get(dealers.shop)).toMatchObject({ goods1: 1, goods2: 1 })
})
