import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import { timeText } from '../../practice/practice'
import { userByAccount } from '../../practice/users'
import { goBack, topPage } from '@/app/stack'
import { button, isOn, openApp, says, tap } from '../app'

const pages = '/partner/pages'
const list = 'battery userReportService/queryUserGiftList'
const goods = 'order integral.dealerorder.service/queryGiftGoodsList'
const master = 'battery appUserService/queryBaseUserInfoById'
const frameAddress = () => document.querySelector('iframe')?.contentWindow?.location.href
const card = (name: string) => page.getByRole('button', { name })
const idOf = ({ world }: ReturnType<typeof startPractice>, account: string) =>
  userByAccount(world, account)!.record.userId

test('from the home to a pack, its order, and back to a claimed pack', async () => {
  const practice = await openApp('/home/pages/newHome', 'shop')
  await tap('我知道了')
  await tap('会员礼包')
  await isOn(`${pages}/lbIndex/hylb`)
  await says('您有2个会员礼包可领取 快去领取吧！')
  await expect.element(card('认证店授权牌礼包')).toHaveTextContent('您还未满足此礼包条件')
  await card('认证店司机礼包').click()
  await isOn(`${pages}/lbIndex/qylb`)
  expect(topPage()?.query).toEqual({ giftType: 'GIFT_BAG5', type: '5', multiple: '3' })
  await says('× 3')
  await says('× 6')
  await says('认证店司机礼包规则')
  await tap('立即领取')
  await isOn(`${pages}/lbIndex/lborder`)
  const address = /order_confirm\.jsp\?random=0\.\d+&bagType=GIFT_BAG5&giftId=3202&dealerId1=\d+&multiple=3$/
  await expect.poll(frameAddress).toMatch(address)

  // The app goes to the background and comes back: the order stays as it was filled in.
  const before = frameAddress()
  document.dispatchEvent(new Event('visibilitychange'))
  await new Promise(resolve => setTimeout(resolve, 100))
  expect(frameAddress()).toBe(before)

  practice.world.giftPacks.get(idOf(practice, 'shop'))![1].is_get = 1
  goBack()
  await expect.element(button('已领取')).toBeDisabled()
  goBack()
  await says('您有1个会员礼包可领取 快去领取吧！')
})

test('a goods of a pack opens in the points shop', async () => {
  await openApp(`${pages}/lbIndex/qylb?giftType=3_GIFT_BAG2&type=2`, 'provider')
  await page.getByRole('button', { name: /0积分/ }).first().click()
  await isOn(`${pages}/jsIndex/goodsDetail`)
  await expect.poll(frameAddress).toMatch(/goods\.detail\.jsp\?.*&goodsId=8203&userid=(\d+)&dealerid=\1&isGift=1$/)
})

test.each([
  ['its own pack', { id: 77, gift_type: 4, is_get: 0 }, '立即领取', true],
  ['a pack without a type', { id: 77, is_get: 0 }, '立即领取', true],
  ['a pack of another type', { id: 77, gift_type: 6, is_get: 0 }, '立即领取', false],
])('with an empty list the master record tells of %s', async (_what, giftMap, text, canClaim) => {
  const practice = startPractice()
  practice.world.giftPacks.set(idOf(practice, 'shop'), [])
  userByAccount(practice.world, 'shop')!.record.giftMap = giftMap
  await openApp(`${pages}/lbIndex/qylb?giftType=GIFT_BAG4&type=4`, 'shop', practice)
  await expect.element(button(text))[canClaim ? 'toBeEnabled' : 'toBeDisabled']()
  if (!canClaim) {
    await says('抱歉，您还未满足此礼包条件')
    return
  }
  await tap(text)
  await isOn(`${pages}/lbIndex/lborder`)
  expect(topPage()?.query.giftId).toBe('77')
})

test('of several packs of one type the one that lapses first is claimed, then the next with its own goods', async () => {
  const practice = startPractice()
  const packs = practice.world.giftPacks.get(idOf(practice, 'provider'))!
  const lapsing = {
    id: 77,
    gift_type: 2,
    is_get: 0,
    star_level_show: 2,
    past_time: timeText(Date.now() + 2.5 * 86_400_000),
  }
  packs.push(lapsing, { id: 78, gift_type: 2, is_get: 1, star_level_show: 2 })
  await openApp(`${pages}/lbIndex/hylb`, 'provider', practice)
  await page.getByRole('button', { name: /^拜访礼包 距离过期还有2天/ }).click()
  await tap('立即领取')
  await isOn(`${pages}/lbIndex/lborder`)
  expect(topPage()?.query).toMatchObject({ bagType: '2_GIFT_BAG2', giftId: '77' })

  lapsing.is_get = 1
  goBack()
  await says(/距离过期还有40天/)
  await expect.poll(() => practice.sent(goods).at(-1)).toMatchObject({ bagType: '3_GIFT_BAG2' })
  await tap('立即领取')
  await isOn(`${pages}/lbIndex/lborder`)
  expect(topPage()?.query).toMatchObject({ bagType: '3_GIFT_BAG2', giftId: '3102' })
})

test('a pack that only the master record tells of waits for that record', async () => {
  const practice = startPractice()
  practice.world.giftPacks.set(idOf(practice, 'shop'), [])
  userByAccount(practice.world, 'shop')!.record.giftMap = { id: 77, gift_type: 4, is_get: 0 }
  practice.lose(master)
  await openApp(`${pages}/lbIndex/qylb?giftType=GIFT_BAG4&type=4`, 'shop', practice)
  await says('领取状态读取失败：网络异常')
  practice.restore()
  await tap('重试')
  await expect.element(button('立即领取')).toBeEnabled()
})

test('a list that can not be read says nothing about what is earned', async () => {
  const practice = startPractice()
  practice.refuse(list, '系统繁忙')
  await openApp(`${pages}/lbIndex/qylb?giftType=GIFT_BAG2&type=2`, 'provider', practice)
  await says('领取状态读取失败：系统繁忙')
  await expect.element(button('立即领取')).not.toBeInTheDocument()
  practice.restore()
  await tap('重试')
  await expect.element(button('立即领取')).toBeEnabled()
})
