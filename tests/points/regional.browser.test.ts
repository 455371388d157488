/*
 * Follows the claim of 860 expired points on the campaign page, from the tap to the balance in the
 * practice world. The tests disturb the claim by refusing it, losing it on the way, or changing
 * the record behind the page's back, and check that the points are added once and the button ends
 * up disabled. The remaining tests cover the way into the points shop and what an employee or a
 * user with nothing to claim gets to see.
 */
import { expect, test } from 'vitest'
import { balanceOf } from '../../practice/points/purses'
import { idsOf, userByAccount } from '../../practice/users'
import { webAddress } from '@/common/requests/webPage'
import { page } from 'vitest/browser'
import { button, isOn, openApp, says, tap } from '../app'

const campaign = '/jsIndex/pages/home/integral-mfs'
const claim = 'battery userService/updateXjJfAct'

test.each(['answered', 'refused', 'lost', 'answer lost'])('expired points come back once: %s', async weather => {
  const practice = await openApp(campaign, 'provider')
  const { points } = idsOf(userByAccount(practice.world, 'provider')!.record.userId)
  // Read before the tap, so the final check measures the gain and does not depend on the sample
  // balance.
  const before = balanceOf(practice.world, points)
  if (weather === 'refused') practice.refuse(claim, '活动未开始')
  if (weather === 'lost') practice.lose(claim)
  if (weather === 'answer lost') practice.loseAnswer(claim)
  await tap('领取积分')
  // Only these two cases leave the points unclaimed and need a second tap. With 'answer lost' the
  // claim was carried out, so the page has to arrive at the claimed state without another tap.
  if (weather === 'refused' || weather === 'lost') {
    await says(weather === 'lost' ? '网络异常，提交结果未知' : '活动未开始')
    practice.restore()
    await tap('领取积分')
  }
  await says('您已领取860积分，快去抢购活力商品吧！')
  await says(/已领取\s*860\s*积分/)
  await expect.element(button('领取积分')).toBeDisabled()
  expect(balanceOf(practice.world, points)).toBe(before + 860)
})

test('points that a colleague has claimed meanwhile are not claimed again', async () => {
  const practice = await openApp(campaign, 'provider')
  await expect.element(button('领取积分')).toBeEnabled()
  // Changed only after the button was seen enabled, so the page still holds the old state when it
  // is tapped.
  practice.world.returnedPoints.get(userByAccount(practice.world, 'provider')!.record.userId)!.is_lq = 1
  await tap('领取积分')
  await says('记录已有变化，请核对')
  await says(/已领取\s*860\s*积分/)
  expect(practice.sent(claim)).toEqual([])
})

test('claimed points stay claimed when their state can not be read anew', async () => {
  const practice = await openApp(campaign, 'provider')
  // The state request is lost only once the claim is under way: the page can still read the state
  // beforehand, and just the reading afterwards fails.
  practice.override(claim, (_request, next) => {
    practice.lose('battery userService/xjJfAct')
    return next()
  })
  await tap('领取积分')
  await says('网络异常')
  await says(/已领取\s*860\s*积分/)
  await expect.element(button('领取积分')).toBeDisabled()
})

test('a goods of the campaign opens in the points shop', async () => {
  await openApp(campaign, 'provider')
  await tap('去兑换')
  await page.getByText('新疆灰枣 1kg').click()
  await isOn('/home/pages/webView')
  // The \1 demands that dealerid repeats the very id found in userid.
  expect(webAddress.get()).toMatch(
    /goods\.detail\.jsp\?dealerlvl=15&businessType=1&unit=krb&goodsId=8403&userid=(\d+)&dealerid=\1&isGift=undefined$/,
  )
})

test('an employee may claim for its employer, but not spend', async () => {
  await openApp(campaign, 'employee')
  await says('您有860积分待领取')
  await tap('去兑换')
  await says('抱歉，员工无操作该模块权限')
})

test('whoever has nothing to claim sees the rest', async () => {
  await openApp(campaign, 'shop')
  await says('活力商品')
  await expect.element(button('领取积分')).not.toBeInTheDocument()
})
