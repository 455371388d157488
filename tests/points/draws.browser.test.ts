import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import { book, balanceOf } from '../../practice/points/purses'
import { idsOf, userByAccount } from '../../practice/users'
import { closeTopLayer } from '@/app/layers'
import { openPage, topPage } from '@/app/stack'
import { pressBack } from '@/app/wayOut'
import { chosenAddress } from '@/jsIndex/addresses/records'
import { button, isOn, openApp, reloadApp, says, tap } from '../app'

const pages = '/jsIndex/pages'
const service = 'order dealer.frame.dealer'
const draw = `${service}/doDrawForPartner`
const campaignDraw = `${service}/doDrawForPartnerNew`
const submission = 'order integral.dealerorder.service/submitIntegralDrawOrder'

type Practice = ReturnType<typeof startPractice>
const pointsOf = ({ world }: Practice, account = 'provider') =>
  idsOf(userByAccount(world, account)!.record.userId).points
const orderOf = ({ world }: Practice, id: string) => world.pointsOrders.find(({ orderId }) => orderId === id)!

const backKey = () => closeTopLayer() || pressBack()

/** A provider with this many points and free draws. */
function practiceWith(points: number, freeDraws: number | string = 0) {
  const practice = startPractice()
  book(practice.world, pointsOf(practice), '测试', points - balanceOf(practice.world, pointsOf(practice)))
  userByAccount(practice.world, 'provider')!.record.userFreeCj = freeDraws
  return practice
}

test('the free draw wins, and the prize finds its way to a new address', async () => {
  const practice = await openApp(`${pages}/jfcj`, 'provider', practiceWith(100, 1))
  await says('你有1次免费抽奖机会哦')
  await tap('第2张牌')
  await says('当前已有免费抽奖次数1次，本次抽奖将消耗一次')
  await tap('确定')
  await says(/^恭喜您，抽中三等奖武昌鱼礼盒 500g!$/)
  // The balance follows the draw.
  await says('我的积分：100')
  await tap('去领奖')

  await isOn(`${pages}/integral/confirm`)
  await says('请完善收货地址')
  await tap('提交订单')
  await says('请选择收货地址')
  await tap('确定')
  await isOn(`${pages}/integral/deliveryEdit`)
  await page.getByPlaceholder('请输入收货人姓名').fill('陈建波')
  await page.getByPlaceholder('请输入手机号码').fill('13800000001')
  await page.getByRole('button', { name: /收货地区/ }).click()
  await says('江岸区')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await page.getByPlaceholder('请输入收货人地址').fill('解放大道 9 号')
  await tap('保存')
  await isOn(`${pages}/integral/confirm`)
  await says(/解放大道 9 号/)
  await tap('提交订单')
  await isOn(`${pages}/integral/paySucc`)
  await says(/解放大道 9 号/)
  const [order] = practice.world.pointsOrders
  expect(order).toMatchObject({ state: 20, platform: 'DRAW', address: { dReceiverName: '陈建波' } })
  expect(practice.sent(submission)).toMatchObject([{ currentUserId: pointsOf(practice), orderId: order.orderId }])
})

test.each(['未中奖', '积分不足', '活动已结束', 'lost', 'answer lost'])('a draw is made once: %s', async weather => {
  const practice = practiceWith(1000, '0')
  if (weather === 'lost') practice.lose(draw)
  else if (weather === 'answer lost') practice.loseAnswer(draw)
  else practice.refuse(draw, weather)
  await openApp(`${pages}/jfcj`, 'provider', practice)
  await says('每翻1次，消耗200积分')
  await tap('第6张牌')
  await says('当前已有积分1000，本次抽奖将消耗积分200')
  await tap('确定')
  await expect.element(button('第1张牌')).toBeDisabled()
  if (weather === '未中奖') {
    await says('很抱歉您未抽中奖品，不要气馁，下次加油哦！')
    await tap('知道了')
  } else if (weather === '积分不足') {
    await says('您的积分不够哦，快去赚取积分吧！')
    await tap('知道了')
  } else if (weather === '活动已结束') await says(weather)
  else {
    await says('网络异常，本次抽奖可能已计入，如有中奖请在抽奖订单中查看')
    await says(weather === 'lost' ? '我的积分：1000' : '我的积分：800')
  }
  await expect.element(button('第1张牌')).toBeEnabled()
  expect(practice.sent(draw)).toHaveLength(1)
  if (weather !== 'answer lost') return
  await tap('查看抽奖订单')
  await isOn(`${pages}/integral/list`)
  await says(/武昌鱼礼盒 500g$/)
})

test('a free draw that has been used is not promised again', async () => {
  const practice = await openApp(`${pages}/jfcj`, 'provider', practiceWith(1000, 1))
  await tap('第2张牌')
  await says('当前已有免费抽奖次数1次，本次抽奖将消耗一次')
  practice.lose(`${service}/queryDrawActing`)
  await tap('确定')
  await page.getByText(/^恭喜您/).click()
  await says('抽奖信息读取失败：网络异常')
  await expect.element(button('第1张牌')).toBeDisabled()
  practice.restore()
  await tap('重试')
  await says('每翻1次，消耗200积分')
  await expect.element(button('第1张牌')).toBeEnabled()
})

test('a free draw that was used on another phone costs no points unasked', async () => {
  const practice = await openApp(`${pages}/jfcj`, 'provider', practiceWith(1000, 1))
  await says('你有1次免费抽奖机会哦')
  userByAccount(practice.world, 'provider')!.record.userFreeCj = 0
  await tap('第2张牌')
  await tap('确定')
  await says('记录已有变化，请核对')
  await says('每翻1次，消耗200积分')
  await tap('第2张牌')
  await says('当前已有积分1000，本次抽奖将消耗积分200')
  expect(practice.sent(draw)).toEqual([])
})

test('after a draw nobody promises a free one whose number did not come', async () => {
  const practice = await openApp(`${pages}/jfcj`, 'provider', practiceWith(1000, 1))
  await tap('第2张牌')
  await says('当前已有免费抽奖次数1次，本次抽奖将消耗一次')
  practice.refuse('battery appUserService/queryBaseUserInfoById', '系统繁忙')
  await tap('确定')
  await page.getByText(/^恭喜您/).click()
  await says('每翻1次，消耗200积分')
  await tap('第2张牌')
  await says('当前已有积分1000，本次抽奖将消耗积分200')
})

test('a free draw goes out although its number did not come', async () => {
  const practice = practiceWith(100, 1)
  practice.lose('battery appUserService/queryBaseUserInfoById')
  await openApp(`${pages}/jfcj`, 'provider', practice)
  await says('每翻1次，消耗200积分')
  await tap('第2张牌')
  await says('当前已有积分100，本次抽奖将消耗积分200')
  await tap('确定')
  await says(/^恭喜您，抽中三等奖/)
  expect(practice.sent(draw)).toHaveLength(1)
})

test('whoever leaves while the card turns has not drawn', async () => {
  const practice = await openApp(`${pages}/home/index`, 'provider', practiceWith(1000))
  openPage(`${pages}/jfcj`)
  await tap('第1张牌')
  await tap('确定')
  await expect.element(button('第2张牌')).toBeDisabled()
  backKey()
  await isOn(`${pages}/home/index`)
  await new Promise(resolve => setTimeout(resolve, 3500))
  expect(practice.sent(draw)).toEqual([])
})

test('whoever leaves once the draw is out hears of the prize all the same', async () => {
  const practice = await openApp(`${pages}/home/index`, 'provider', practiceWith(1000))
  let answer = () => {}
  practice.override(draw, async (_, next) => {
    await new Promise<void>(resolve => (answer = resolve))
    return next()
  })
  openPage(`${pages}/jfcj`)
  await tap('第1张牌')
  await tap('确定')
  await expect.poll(() => practice.sent(draw), { timeout: 5000 }).toHaveLength(1)
  backKey()
  await isOn(`${pages}/home/index`)
  answer()
  await says('恭喜您，抽中三等奖武昌鱼礼盒 500g!')
})

test('too few points turn a card for a moment and send nothing', async () => {
  const practice = await openApp(`${pages}/cj?type=7`, 'provider', practiceWith(999))
  await says('每翻一次，消耗1000积分')
  await tap('第3张牌')
  await says('您的积分不够哦，快去赚取积分吧！')
  backKey()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await isOn(`${pages}/cj`)
  expect(practice.sent(campaignDraw)).toEqual([])
})

test('a campaign fixes the cost, counts its prize, and has it confirmed on a web page', async () => {
  const practice = await openApp(`${pages}/cj?type=7`, 'provider', practiceWith(1000, 1))
  await tap('第3张牌')
  await says('当前已有积分1000，本次抽奖将消耗积分1000')
  await tap('确定')
  await says('恭喜您，抽中三等奖部武昌鱼礼盒 500g!')
  expect(practice.sent(campaignDraw)).toMatchObject([{ workerId: pointsOf(practice), jf: 1000 }])
  await tap('去领奖')
  await isOn('/partner/pages/jsIndex/confirmDraw')
  expect(topPage()?.query.orderId).toBe(practice.world.pointsOrders[0].orderId)
})

test('there is no draw without a campaign', async () => {
  const practice = await openApp(`${pages}/cj?type=8`, 'provider')
  await tap('第3张牌')
  await says('活动不存在')
  expect(practice.sent(campaignDraw)).toEqual([])
})

test('no card can be turned before the cost is known', async () => {
  const practice = startPractice()
  practice.refuse(`${service}/queryDrawActing`, '系统繁忙')
  await openApp(`${pages}/jfcj`, 'provider', practice)
  await says('抽奖信息读取失败：系统繁忙')
  await expect.element(button('第1张牌')).toBeDisabled()
  practice.restore()
  await tap('重试')
  await expect.element(button('第1张牌')).toBeEnabled()
})

test('the employee of a member draws for itself, and nobody else without a membership', async () => {
  const practice = await openApp(`${pages}/jfcj`, 'employee')
  await says(/我的积分/)
  const { userId } = userByAccount(practice.world, 'employee')!.record
  expect(practice.sent(`${service}/queryDrawActing`)[0]).toMatchObject({ workerId: userId })

  const other = startPractice()
  delete userByAccount(other.world, 'provider')!.accounts.partner
  await openApp(`${pages}/jfcj`, 'provider', other)
  await expect.element(button('去注册')).toBeVisible()
  expect(other.sent(`${service}/queryDrawActing`)).toEqual([])
})

const confirmPage = `${pages}/integral/confirm?orderId=65011`

test('a prize goes to the address picked last while that exists, otherwise to the first', async () => {
  const choice = (dOrderReceiverId: string) => ({ integral_dealer_order_address: { dOrderReceiverId } })
  await openApp(confirmPage, 'shop', undefined, choice('7702'))
  await says(/后湖大道/)
  const practice = await openApp(confirmPage, 'shop', undefined, choice('7799'))
  await says(/解放大道/)
  await tap('提交订单')
  await isOn(`${pages}/integral/paySucc`)
  expect(practice.sent(submission)).toMatchObject([{ currentReceiveId: '7701' }])
})

test('a prize that has its address is not submitted again', async () => {
  const practice = await openApp(confirmPage, 'shop')
  await says(/解放大道/)
  orderOf(practice, '65011').state = 20
  await tap('提交订单')
  await isOn(`${pages}/integral/detail`)
  await says('待发货')
  await openApp(confirmPage, 'shop', practice)
  await isOn(`${pages}/integral/detail`)
  expect(practice.sent(submission)).toEqual([])
})

test.each(['refused', 'lost', 'answer lost'])('a prize is submitted once: %s', async weather => {
  const practice = await openApp(confirmPage, 'shop')
  if (weather === 'refused') practice.refuse(submission, '收货地址超出配送范围')
  if (weather === 'lost') practice.lose(submission)
  if (weather === 'answer lost') practice.loseAnswer(submission)
  await tap('提交订单')
  if (weather !== 'answer lost') {
    await says(weather === 'lost' ? '网络异常，提交结果未知' : '收货地址超出配送范围')
    expect(orderOf(practice, '65011').state).toBe(15)
    practice.restore()
    await vi.waitFor(() => expect(button('提交订单').element()).toBeEnabled())
    await tap('提交订单')
  }
  await isOn(`${pages}/integral/paySucc`)
  expect(orderOf(practice, '65011').state).toBe(20)
  expect(practice.sent(submission)).toHaveLength(weather === 'answer lost' ? 1 : 2)
})

test('without its order a prize is not submitted', async () => {
  const practice = startPractice()
  practice.override('order integral.dealerorder.service/queryIntegralDealerOrderByOrderId', () => ({
    biz: { returnCode: '1', data: '' },
  }))
  await openApp(confirmPage, 'shop', practice)
  await says('请完善收货地址')
  await says('没有找到订单')
  await expect.element(button('提交订单')).toBeDisabled()
  practice.restore()
  await openApp(confirmPage, 'shop', practice)
  await says(/解放大道/)
  await page.getByPlaceholder('买家留言，45字以内').fill('周末送')
  await reloadApp()
  await expect.element(page.getByPlaceholder('买家留言，45字以内')).toHaveValue('周末送')
  expect(chosenAddress.get()).toBeUndefined()
})
