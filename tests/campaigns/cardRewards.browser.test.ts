/*
 * Drives the card rewards of a shop in a browser against a practice backend whose answer to the
 * rewards request is set by the test. The first test is one long walk: an order, a return with one
 * prize already ordered, then a return on which the reading fails, so each step builds on the one
 * before. The second removes the membership before the app opens.
 */
import { expect, test } from 'vitest'
import { startPractice } from '../../practice'
import { ok } from '../../practice/practice'
import { userByAccount } from '../../practice/users'
import { goBack, topPage } from '@/app/stack'
import { page } from 'vitest/browser'
import { button, isOn, openApp, says } from '../app'

const rewards = 'battery zbkController/rzd4Jl'
const address = '/activity/20231214/index'
/**
 * Both prizes carry the same button text, so position tells them apart.
 */
const prize = (at: number, name: string) => page.getByRole('button', { name, exact: true }).nth(at)

test('a shop orders the prizes that its cards are enough for, each once', async () => {
  const practice = startPractice()
  // The count comes as text here and as a number below. With 41 cards the first prize is out of
  // reach while the second can be ordered.
  practice.override(rewards, () => ok({ zbkNum: '41', GIFT_BAG9: '', GIFT_BAG10: null }))
  await openApp(address, 'shop', practice)
  await prize(0, '立即兑换').click()
  await says('质保卡数量不足')
  await prize(1, '立即兑换').click()
  await isOn('/partner/pages/lbIndex/lborder')
  expect(topPage()?.query).toEqual({ bagType: 'GIFT_BAG10', giftId: '0' })

  // One card more is enough for GIFT_BAG9. The number in GIFT_BAG10 marks that prize as ordered,
  // so a single open button is left. The answer must be set before goBack, since the return reads
  // it.
  practice.override(rewards, () => ok({ zbkNum: 42, GIFT_BAG9: '', GIFT_BAG10: 5501 }))
  goBack()
  await expect.element(button('已兑换')).toBeDisabled()
  await button('立即兑换').click()
  await isOn('/partner/pages/lbIndex/lborder')
  expect(topPage()?.query.bagType).toBe('GIFT_BAG9')

  // The order may have been placed: what was read before it opens no button.
  practice.lose(rewards)
  goBack()
  await says('网络异常')
  await says('42')
  // The count of 42 stays on show, but both prizes are shut until a reading succeeds.
  expect(button('已兑换').elements()).toHaveLength(2)
  await expect.element(button('立即兑换')).not.toBeInTheDocument()
  practice.restore()
  practice.override(rewards, () => ok({ zbkNum: 42, GIFT_BAG9: '', GIFT_BAG10: 5501 }))
  await button('重试').click()
  await expect.element(button('立即兑换')).toBeVisible()
})

test('without a membership nothing is asked, and the membership is offered', async () => {
  const practice = startPractice()
  delete userByAccount(practice.world, 'shop')!.accounts.partner
  await openApp(address, 'shop', practice)
  await says('您还未注册Velmora会员，注册成功即可获得大额积分~')
  await says('暂无数据')
  expect(practice.sent(rewards)).toEqual([])
})
