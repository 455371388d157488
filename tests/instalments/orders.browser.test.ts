/*
 * Follows instalment orders through their detail page and list, with the practice backend
 * refusing, losing or changing requests on the way. openOrder puts the detail page above the list,
 * and the tests then compare the page with the order held in practice.world. That order is a live
 * object, so a test can both change it behind the page's back and read what a request did to it.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { openPage } from '@/app/stack'
import { startPractice } from '../../practice'
import { no, timeText } from '../../practice/practice'
import { isOn, openApp, says, tap } from '../app'
import { answer } from '../sfa/scanner'

const detail = '/partner/pages/jdbt/detail'
const list = '/partner/pages/jdbt/orderList'
const close = 'battery appBtService/closeOrder'
const orders = 'battery appBtService/findBtOrderPage'
/**
 * Returns a promise that retries until the text is gone, so callers must await it.
 */
const lacks = (text: string | RegExp) => expect.element(page.getByText(text)).not.toBeInTheDocument()

/** The order's page above the list, as a tap on its row opens it. */
async function openOrder(orderId: string, practice = startPractice()) {
  await openApp(list, 'provider', practice)
  openPage(detail, { orderId })
  await says('支付信息')
  return practice
}

test('closing an order: refused, lost, and done though its answer was lost', async () => {
  const practice = await openOrder('980001')
  const order = practice.world.instalments.orders.get('980001')!
  // Closing takes two steps: the button, and the answer to the question that it raises.
  const closeIt = async () => {
    await tap('关闭订单')
    await answer()
  }
  practice.refuse(close, '订单正在支付')
  await closeIt()
  await says('订单正在支付')
  practice.lose(close)
  await closeIt()
  await says('网络异常，提交结果未知')
  // A lost request never reached the backend, so the order is still open and may be closed again.
  expect(order.orderStatus).toBe('0')
  practice.loseAnswer(close)
  await closeIt()
  await isOn(list)
  expect(order.orderStatus).toBe('2')
  expect(practice.sent(close)[0]).toEqual({ orderId: '980001', operateUser: '100101' })
})

test('an order that was paid before it could be closed shows so', async () => {
  const practice = await openOrder('980001')
  // The order becomes paid while the close request is under way, so the refusal alone is not
  // enough: the page has to read the order again.
  practice.override(close, () => {
    practice.world.instalments.orders.get('980001')!.orderStatus = '4'
    return no('订单已支付')
  })
  await tap('关闭订单')
  await answer()
  await says('订单已支付')
  await says('已完成')
  await lacks('付款二维码')
})

test('the end of the payment window reloads the order once; the buttons stay', async () => {
  const practice = startPractice()
  const order = practice.world.instalments.orders.get('980001')!
  // The payment window is 1,800,000 ms, or 30 minutes. An order made 29 minutes 51 seconds ago has
  // about 9 seconds left, which gives the single digit expected below.
  order.createTime = timeText(Date.now() - 1_800_000 + 9000)
  await openOrder('980001', practice)
  await says(/支付倒计时：0分钟\d秒/)
  // The list uses the same endpoint without an orderId, so its requests are left out of the count.
  const asked = () => practice.sent(orders).filter(({ orderId }) => orderId).length
  const before = asked()
  await expect.element(page.getByText(/支付倒计时/), { timeout: 15000 }).not.toBeInTheDocument()
  await expect.poll(asked).toBe(before + 1)
  // Waits past further ticks of the clock, where a countdown stuck at zero would reload again.
  await new Promise(resolve => setTimeout(resolve, 1500))
  expect(asked()).toBe(before + 1)
  await expect.element(page.getByRole('button', { name: '付款二维码' })).toBeVisible()
})

test('a payment is noticed on the page of the order, which shows it on return', async () => {
  const practice = await openOrder('980001')
  practice.world.instalments.questions.set('980001', 2)
  await tap('付款二维码')
  await isOn('/partner/pages/jdbt/paymentSuccess')
  await tap('订单详情')
  await isOn(detail)
  await says('已完成')
  await lacks('付款二维码')
})

test('the list asks for a whole month and for a state only when one is chosen', async () => {
  const practice = await openApp(list, 'provider')
  await says('待贴息')
  expect(practice.sent(orders)[0]).not.toHaveProperty('orderStatus')
  await page.getByRole('button', { name: '订单状态' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '已支付' }).click()
  await says('已支付')
  await lacks('待贴息')
  expect(practice.sent(orders).at(-1)).toMatchObject({
    userId: '100101',
    orderStatus: '4',
    orderTimeStart: expect.stringMatching(/-01 00:00:00$/),
    orderTimeEnd: expect.stringMatching(/-(28|29|30|31) 23:59:59$/),
  })
})
