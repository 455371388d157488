import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { goBack, topPage } from '@/app/stack'
import { startPractice } from '../../practice'
import { no, ok, type Practice } from '../../practice/practice'
import { cartOf } from '../../practice/sales/carts'
import { dealers } from '../../practice/sales/dealers'
import { skus } from '../../practice/sales/goods'
import { findOrders } from '../../practice/sales/orders'
import { isOn, openApp, says, tap } from '../app'

const orderPage = '/activity/engine-orvel/index'
const confirm = '/sfa/pages/placeOrder/orderDetail'
const update = 'sfa actOrder/updateSfaGoodsCart'
const submit = 'sfa order/submitOrders'

const reads = (text: string | RegExp) => expect.element(page.getByText(text).last()).toBeVisible()
const control = () => page.getByRole('group', { name: '全合成机油' })
const plus = () => control().getByRole('button', { name: '增加' }).click()
const field = () => control().getByRole('textbox')
/** The gift rows that the app has written, by their counts. */
const gifts = (practice: Practice) =>
  practice.sent(update).flatMap(({ goodsSku, goodsCount }) => (goodsSku === skus.efb ? goodsCount : []))

/** The first piece, then the count. */
async function choose(cases: number) {
  await expect
    .poll(async () => (field().query() ? true : void (await plus())), { interval: 400, timeout: 9000 })
    .toBe(true)
  await field().fill(String(cases))
  await userEvent.keyboard('{Enter}')
  await reads(`已选${cases}箱`)
}

/** Fails what is written to the cart for the gift, in one of the ways in which a change can fail. */
function failGifts(practice: Practice, how: 'refused' | 'lost on the way' | 'answer lost') {
  practice.override(update, async (request, next) => {
    if (request.fields.goodsSku !== skus.efb) return next()
    if (how === 'refused') return no('赠品已送完')
    if (how === 'answer lost') await next()
    throw new Error('lost')
  })
}

beforeEach(() => page.viewport(375, 812))

test('four cases from the card to the order bring two batteries and 35 yuan, and lower what is left', async () => {
  const practice = startPractice()
  // Left over from an earlier visit.
  cartOf(practice.world, dealers.shop, 4).set('71071', 9)
  await openApp('/home/pages/newHome', 'shop', practice)
  await tap('我知道了')
  await page.getByRole('button', { name: '营运车专营活动' }).click()
  await reads(/剩余56箱机油/)
  const userId = dealers.shop
  expect(practice.sent(update)).toEqual([{ userId, actId: '4', goodsType: 'delAll', goodsSku: '11', goodsCount: '1' }])
  await tap('立即抢购')
  await says('请选择商品')
  await choose(3)
  await reads('建议按2箱倍数进行下单')
  await reads('x1')
  await choose(4)
  await reads('可享受35元红包奖励')
  await reads('x2')
  await tap('立即抢购')

  await isOn(confirm)
  expect(topPage()?.query).toEqual({ type: '4', id: '7107' })
  await says('赠品')
  practice.refuse(submit, '系统繁忙')
  await tap('提交订单')
  await says('系统繁忙')
  practice.lose(submit)
  await tap('提交订单')
  await says('请检查网络状况后重新提交')
  practice.restore()
  await tap('提交订单')
  await isOn('/sfa/pages/telephoneOrder/orderSubmit')
  const [order] = findOrders(practice.world, () => true)
  await reads(order.orderNo)
  expect(order).toMatchObject({
    campaignId: '7107',
    buyerId: dealers.shop,
    lines: [
      { sku: skus.oil, count: 4 },
      { sku: skus.efb, count: 2 },
    ],
  })
  goBack()
  await reads(/剩余52箱机油/)
  await reads('已选0箱')
})

test('an order whose answer was lost is found with its gifts, and is not on offer again', async () => {
  const practice = await openApp(orderPage, 'shop')
  await choose(2)
  await tap('立即抢购')
  await isOn(confirm)
  await says('赠品')
  practice.loseAnswer(submit)
  await tap('提交订单')
  await isOn('/sfa/pages/telephoneOrder/orderSubmit')
  expect(findOrders(practice.world, () => true)[0].lines.map(line => line.count)).toEqual([2, 1])
  goBack()
  await reads('已选0箱')
})

test.each([
  ['refused', true],
  ['lost on the way', false],
  ['answer lost', false],
] as const)('a gift battery whose write was %s', async (how, opens) => {
  const practice = await openApp(orderPage, 'shop')
  failGifts(practice, how)
  await choose(4)
  if (opens) await says('赠品已送完')
  await tap('立即抢购')
  if (!opens) {
    await says('网络异常')
    expect(topPage()?.path).toBe(orderPage.slice(1))
    practice.restore()
    await tap('立即抢购')
  }
  await isOn(confirm)
  await says('共4只，小计￥672.00')
  expect(cartOf(practice.world, dealers.shop, 4).get('71072')).toBe(opens ? undefined : 2)
  expect(gifts(practice).at(-1)).toBe('2')
})

test('the gifts go by what the cart holds, not by a count that a lost answer has left on the screen', async () => {
  const practice = await openApp(orderPage, 'shop')
  await choose(6)
  const cart = cartOf(practice.world, dealers.shop, 4)
  await expect.poll(() => cart.get('71072')).toBe(3)
  practice.loseAnswer(update)
  practice.lose('sfa actOrder/querySfaGoodsCartList')
  await field().fill('2')
  await userEvent.keyboard('{Enter}')
  await says('网络异常')
  await reads('已选6箱')
  practice.restore()
  await tap('立即抢购')
  await isOn(confirm)
  expect([...cart.values()]).toEqual([2, 1])
})

test('gift writes wait for each other, the newest number goes last, and the order waits for it', async () => {
  const practice = await openApp(orderPage, 'shop')
  const answers: (() => void)[] = []
  practice.override(update, async (request, next) => {
    if (request.fields.goodsSku === skus.efb) await new Promise<void>(done => answers.push(done))
    return next()
  })
  await choose(2)
  await choose(8)
  await choose(6)
  // What was just typed counts too.
  await field().fill('12')
  await tap('立即抢购')
  await reads('已选12箱')
  expect(gifts(practice)).toEqual(['1'])
  while (topPage()?.path !== confirm.slice(1)) {
    await expect.poll(() => answers.length || topPage()?.path === confirm.slice(1)).toBeTruthy()
    expect(answers.length).toBeLessThan(2)
    answers.pop()?.()
  }
  expect(gifts(practice).at(-1)).toBe('6')
  expect(cartOf(practice.world, dealers.shop, 4).get('71072')).toBe(6)
})

test('a refused count goes back, a lost one is looked up, and nobody buys more than is left', async () => {
  const practice = await openApp(orderPage, 'shop', undefined, { zdsuserRecordId: dealers.chainShop })
  await choose(2)
  practice.refuse(update, '库存不足')
  await field().fill('8')
  await userEvent.keyboard('{Enter}')
  await says('库存不足')
  await expect.element(field()).toHaveValue('2')
  practice.loseAnswer(update)
  await plus()
  await reads('已选3箱')
  practice.lose(update)
  await plus()
  await says('网络异常')
  await reads('已选3箱')
  practice.restore()
  await choose(57)
  await tap('立即抢购')
  await says('超过可购买总数')
  // The shop that was last ordered for owns the cart.
  expect(new Set(practice.sent(update).map(({ userId }) => userId))).toEqual(new Set([dealers.chainShop]))
})

test('a provider sees what its shops bought, with 0 for what is missing', async () => {
  const practice = startPractice()
  const endpoint = 'sfa newAct/queryJyActFwsDetail'
  await openApp('/home/pages/newHome', 'provider', practice)
  await tap('我知道了')
  await page.getByRole('button', { name: '营运车专营活动' }).click()
  await says('参与活动机油总数量数66箱')
  await expect.element(page.getByRole('row', { name: /驰加/ })).toHaveTextContent('洪山区驰加汽车服务中心630100')
  await tap('活动规则')
  await reads('活动机油：Karsto全合成机油 5W-30 4L')

  practice.override(endpoint, () =>
    ok({ actTotalData: null, actZdsListData: [{ actRewardAmount: '0.1' }, { actRewardAmount: 0.2 }, {}] }),
  )
  await openApp('/activity/engine-orvel/detail', 'provider', practice)
  await says('￥0.30')
  await says('参与活动机油总数量数0箱')
})
