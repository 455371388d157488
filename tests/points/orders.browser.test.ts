import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import { button, isOn, openApp, says, tap } from '../app'

const service = 'order integral.dealerorder.service'
const pages = '/jsIndex/pages'
const stateOf = ({ world }: ReturnType<typeof startPractice>, id: string) =>
  world.pointsOrders.find(({ orderId }) => orderId === id)!.state
const card = (number: string) => page.getByRole('article').filter({ hasText: number })

const steps = [
  { step: '取消订单', ask: '确认取消兑换单？', call: 'cancleIntegralOrder', id: '65001', after: -10, shown: '已取消' },
  { step: '确认支付', ask: '确认支付兑换单？', call: 'exchangeIntegralOrder', id: '65001', after: 20, shown: '待发货' },
  { step: '确认收货', ask: '确认收货？', call: 'confirmIntegralOrder', id: '65003', after: 40, shown: '已完成' },
]

test.each(steps.flatMap(each => ['answered', 'refused', 'lost', 'answer lost'].map(weather => ({ ...each, weather }))))(
  '$step, $weather',
  async ({ step, ask, call, id, after, shown, weather }) => {
    const practice = await openApp(`${pages}/integral/detail?orderId=${id}`, 'provider')
    const before = stateOf(practice, id)
    const endpoint = `${service}/${call}`
    if (weather === 'refused') practice.refuse(endpoint, '库存不足')
    if (weather === 'lost') practice.lose(endpoint)
    if (weather === 'answer lost') practice.loseAnswer(endpoint)
    const change = async () => {
      await tap(step)
      await says(ask)
      await tap('确定')
    }
    await change()
    if (weather === 'refused' || weather === 'lost') {
      await says(weather === 'lost' ? '网络异常，请核对订单状态' : '库存不足')
      expect(stateOf(practice, id)).toBe(before)
      practice.restore()
      await change()
    }
    await says(shown)
    await expect.element(button(step)).not.toBeInTheDocument()
    expect(stateOf(practice, id)).toBe(after)
    const tries = weather === 'refused' || weather === 'lost' ? 2 : 1
    expect(practice.sent(endpoint)).toHaveLength(tries)
  },
)

test('an order that was paid elsewhere is not cancelled, and shows where it is now', async () => {
  const practice = await openApp(`${pages}/integral/list?platform=SELF`, 'provider')
  const order = card('DH65001')
  await expect.element(order).toHaveTextContent('待支付')
  practice.world.pointsOrders.find(({ orderId }) => orderId === '65001')!.state = 20
  await order.getByText('取消订单').click()
  await tap('确定')
  await says('记录已有变化，请核对')
  await expect.element(order).toHaveTextContent('待发货')
  expect(practice.sent(`${service}/cancleIntegralOrder`)).toEqual([])
})

test('an order counts under any code, but a result only tells of one that was accepted', async () => {
  const practice = startPractice()
  practice.override(`${service}/queryIntegralDealerOrderByOrderId`, async (_request, next) => {
    const { biz } = (await next()) as { biz: object }
    return { biz: { ...biz, returnCode: '0', rmk: '系统繁忙' } }
  })
  await openApp(`${pages}/integral/detail?orderId=65001`, 'provider', practice)
  await says('兑换单号：DH65001')
  await openApp(`${pages}/integral/paySucc?orderId=65001`, 'provider', practice)
  await says('订单读取失败：系统繁忙')
})

test('from the records to an order, its parcel and its receipt', async () => {
  const practice = await openApp(`${pages}/integral/list?platform=SELF`, 'provider')
  await says('我的兑换记录')
  const sent = card('DH65003')
  await expect.element(sent).toHaveTextContent('共3件商品，实付：25560积分')
  await sent.getByText('查看物流').click()
  await isOn(`${pages}/logistics`)
  await says('SF146500377(顺丰速运)')
  await says('快件已从仓库发出')
  await button('返回').last().click()
  await isOn(`${pages}/integral/list`)
  await sent.getByText('确认收货').click()
  await tap('确定')
  await expect.element(sent).toHaveTextContent('已完成')
  expect(stateOf(practice, '65003')).toBe(40)
  await sent.getByText('兑换单号').click()
  await isOn(`${pages}/integral/detail`)
  await says('请周末送货，店里平时人少')
  await says('完成时间：')
})

test('prizes have no prices, and one without an address is submitted', async () => {
  const practice = await openApp(`${pages}/integral/list?platform=DRAW`, 'provider')
  await says('我的抽奖订单')
  await expect.element(card('DH65009')).not.toHaveTextContent('积分')
  expect(practice.sent(`${service}/queryIntegralOrderListPageForAppByParam`)[0]).toMatchObject({
    platform: 'DRAW',
    orderStatus: '',
  })
  await tap('提交订单')
  await isOn(`${pages}/integral/confirm`)
})

test('a result stands although the order cannot be read, and gives way to the order', async () => {
  const practice = startPractice()
  const read = `${service}/queryIntegralDealerOrderByOrderId`
  practice.refuse(read, '系统繁忙')
  await openApp(`${pages}/integral/payFail?orderId=65001`, 'provider', practice)
  await says('支付失败')
  await says('订单读取失败：系统繁忙')
  practice.restore()
  await tap('重试')
  await says('实付积分：300')
  await tap('订单详情')
  await isOn(`${pages}/integral/detail`)
  await expect.element(button('确认支付')).toBeVisible()
})

test('an exchange is paid, followed and received', async () => {
  const practice = await openApp(`${pages}/home/orderConfirm?goodsId=8201&goodsCount=1&gsId=820101`, 'shop')
  await tap('提交订单')
  await isOn(`${pages}/integral/paySucc`)
  await says('实付积分：300')
  await tap('订单详情')
  await says('待发货')
  const { orderId } = practice.world.pointsOrders[0]

  await openApp('/sfa/pages/myCenter/myCenter', 'shop', practice)
  await page.getByText('兑换记录').click()
  const own = card(`DH${orderId}`)
  await expect.element(own).toHaveTextContent('待发货')
  await button('返回').last().click()
  await page.getByText('兑换记录').click()
  await expect.element(own).toHaveTextContent('查看物流')
  await own.getByText('确认收货').click()
  await tap('确定')
  await expect.element(own).toHaveTextContent('已完成')

  await button('返回').last().click()
  await page.getByText('我的积分').click()
  await says(/^1282670/)
  await says('兑换：武昌鱼礼盒 500g × 1')
  await says(/^-300/)
})
