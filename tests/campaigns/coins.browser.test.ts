/*
 * Plays the coin wallet and the lottery as a shop against a practice backend, and checks both what
 * the pages say and which draw requests went out. A tapped card leads to a question about the
 * cost, then to the draw, and from there to a prize, a refusal or an unknown outcome. The purse
 * lives in the practice world, so a draw on one page shows in the figures of the other after going
 * back. The requests are counted per practice, which lets one test open the app twice.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import { done } from '../../practice/practice'
import { userByAccount } from '../../practice/users'
import { goBack, openPage, topPage } from '@/app/stack'
import { button, isOn, openApp, says, tap } from '../app'

const wallet = '/activity/ZAV/krb'
const lottery = '/activity/ZAV/lottery'
const balance = 'battery userService/queryKrb'
const info = 'order dealer.frame.dealer/queryDrawActing1'
const draw = 'order dealer.frame.dealer/doDrawForPartner1'

/** A shop with this many coins and free draws. */
function practiceWith(coins: number, freeDraws = 0) {
  const practice = startPractice()
  const { record } = userByAccount(practice.world, 'shop')!
  // Must happen before the app opens, because the pages read the purse on their way in. The purse
  // is found by the userId of the shop's record.
  practice.world.coins.set(record.userId, { earned: coins, spent: 0 })
  record.userFreeCj = freeDraws
  return practice
}

/**
 * The figures belong together: 3 coins earned and 1 drawn read as 2 available, 3 awarded and 1
 * used.
 */
async function figures(available: number, awarded: number, used: number) {
  await says(`${available}可用`)
  await says(`${awarded}已奖励`)
  await says(`${used}已使用`)
}

test('a coin wins a prize, which waits for its confirmation', async () => {
  const practice = await openApp(wallet, 'shop', practiceWith(3))
  await figures(3, 3, 0)
  await tap('抽100元油卡')
  await isOn(lottery)
  await tap('第2张牌')
  await says('当前已有Karsto币3，本次抽奖将消耗Karsto币1')
  await tap('确定')
  await says('恭喜您，抽中100元加油卡!')
  await expect.element(page.getByAltText('奖品')).toBeVisible()
  await tap('去领奖')
  await isOn('/partner/pages/jsIndex/confirmDraw')
  // The page for confirming gets the order that stands first in the practice world after the draw.
  expect(topPage()?.query.orderId).toBe(practice.world.pointsOrders[0].orderId)
  goBack()
  await isOn(lottery)
  // Going back must show the cards again without the dialog of the prize already claimed.
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  goBack()
  await figures(2, 3, 1)
  await tap('兑专属礼品')
  await isOn('/jsIndex/pages/pointReward')
  // The wallet hands on what is left, 3 - 1 = 2, and the query holds it as text.
  expect(topPage()?.query).toEqual({ ky: '2' })
})

// With the kind "2" the dialog has a button that closes it. With an empty kind it has no button at
// all, and a tap on its text closes it.
test.each([
  ['2', '知道了'],
  ['', undefined],
])('a prize of the kind "%s" has nothing to confirm', async (intRuleId, closes) => {
  const practice = practiceWith(1)
  practice.override(draw, () => done({ prizeLvl: '二等奖', prizeText: '10个Karsto币', prizePic: '', intRuleId }))
  await openApp(lottery, 'shop', practice)
  await tap('第1张牌')
  await tap('确定')
  await says('恭喜您，抽中10个Karsto币!')
  await expect.element(button('去领奖')).not.toBeInTheDocument()
  if (closes) await tap(closes)
  else {
    await expect.element(button('知道了')).not.toBeInTheDocument()
    await page.getByText('恭喜您，抽中10个Karsto币!').click()
  }
  await expect.element(button('第1张牌')).toBeEnabled()
  await isOn(lottery)
})

// The first three are texts of refusals, the last two are failures of the network. They differ in
// the purse: a lost request leaves 5 coins, while a lost answer means that the draw was counted.
test.each(['未中奖', 'Karsto币不足', '每人仅可抽奖1次', 'lost', 'answer lost'])(
  'one coin at most: %s',
  async weather => {
    const practice = practiceWith(5)
    if (weather === 'lost') practice.lose(draw)
    else if (weather === 'answer lost') practice.loseAnswer(draw)
    else practice.refuse(draw, weather)
    await openApp(lottery, 'shop', practice)
    await tap('第6张牌')
    await tap('确定')
    const isLost = weather.endsWith('lost')
    const texts: Record<string, string> = {
      未中奖: '很抱歉您未抽中奖品！',
      Karsto币不足: '您的Karsto币不够哦，快去赚取Karsto币吧！',
    }
    // The refusal without an entry in texts is shown in the backend's own words, and has no dialog
    // to close.
    await says(isLost ? '网络异常，本次抽奖可能已计入，如有中奖请在抽奖订单中查看' : (texts[weather] ?? weather))
    if (texts[weather]) await tap('知道了')
    await expect.element(button('第1张牌')).toBeEnabled()
    // A request that got lost counts as sent as well, so this shows that the page did not repeat
    // the draw by itself.
    expect(practice.sent(draw)).toHaveLength(1)
    await tap('第1张牌')
    // With the answer lost the coin is gone, 5 - 1 = 4, and the page must show the new figure
    // before it asks again.
    const question = `当前已有Karsto币${weather === 'answer lost' ? 4 : 5}，本次抽奖将消耗Karsto币1`
    // After an unknown outcome a warning stands before the usual question, since a second draw
    // could cost a second coin.
    await says(isLost ? `上次提交的结果未知，再次提交可能重复或被其覆盖，仍要提交吗？ ${question}` : question)
    if (weather !== 'lost') return

    // No prize is an answer too: nothing is open any more.
    practice.refuse(draw, '未中奖')
    await tap('确定')
    await says('很抱歉您未抽中奖品！')
    await tap('知道了')
    await tap('第2张牌')
    await says(question)
  },
)

test('whoever leaves while the card turns keeps the coin', async () => {
  const practice = await openApp(wallet, 'shop', practiceWith(5))
  openPage(lottery)
  await tap('第1张牌')
  await tap('确定')
  // The other cards are shut while the chosen one turns. Waiting for this makes sure that goBack
  // falls into that time.
  await expect.element(button('第2张牌')).toBeDisabled()
  goBack()
  await isOn(wallet)
  // A request that must not come cannot be awaited, so the test lets 2.5 seconds pass before it
  // counts.
  await new Promise(resolve => setTimeout(resolve, 2500))
  expect(practice.sent(draw)).toEqual([])
})

test('without coins only a free draw goes out', async () => {
  // With neither coins nor free draws the refusal comes straight after the tap, without a
  // question.
  const poor = await openApp(lottery, 'shop', practiceWith(0))
  await tap('第3张牌')
  await says('您的Karsto币不够哦，快去赚取Karsto币吧！')
  expect(poor.sent(draw)).toEqual([])

  const lucky = await openApp(lottery, 'shop', practiceWith(0, 1))
  await tap('第3张牌')
  // The question names the cost of 1 even though a free draw pays for it, so 0 coins do not stop
  // the draw.
  await says('当前已有Karsto币0，本次抽奖将消耗Karsto币1')
  await tap('确定')
  await says('恭喜您，抽中100元加油卡!')
  expect(lucky.sent(draw)).toHaveLength(1)
})

test('coins and prizes count under any code, and a cost that is missing stops nobody', async () => {
  // The purse holds 3 coins but the answer below says 2, which shows that the lottery takes its
  // figure from that answer. The answer names no cost, hence the dashes in the question.
  const practice = practiceWith(3)
  const data = { prizeList: [{ prizeLvl: '一等奖', prizeText: '100元加油卡' }], intgralVal: '2' }
  practice.override(info, () => ({ biz: { returnCode: '0', data } }))
  await openApp(lottery, 'shop', practice)
  await says('一等奖：100元加油卡')
  await tap('第3张牌')
  await says('当前已有Karsto币2，本次抽奖将消耗Karsto币--')
})

test('a refused balance leaves the figures as they were', async () => {
  const practice = practiceWith(7)
  practice.refuse(balance, '系统繁忙')
  await openApp(wallet, 'shop', practice)
  await says('Karsto币读取失败：系统繁忙')
  // Nothing has been read yet, so the figures are still at their start of 0, and that 0 is also
  // what the link to the gifts carries.
  await figures(0, 0, 0)
  await tap('兑专属礼品')
  await isOn('/jsIndex/pages/pointReward')
  expect(topPage()?.query).toEqual({ ky: '0' })
  practice.restore()
  goBack()
  await figures(7, 7, 0)
  practice.refuse(balance, '系统繁忙')
  openPage('/jsIndex/pages/pointReward', { ky: 7 })
  await isOn('/jsIndex/pages/pointReward')
  goBack()
  await isOn(wallet)
  // The figures read 7 before the answer arrives too, so the test first waits for the third
  // request: the refused one at the start, the good one after the first return, and this one.
  await expect.poll(() => practice.sent(balance).length).toBe(3)
  await figures(7, 7, 0)
})

test('nothing is asked for without a membership', async () => {
  const practice = startPractice()
  delete userByAccount(practice.world, 'shop')!.accounts.partner
  await openApp(lottery, 'shop', practice)
  await says('您还未注册Velmora会员，注册成功即可获得大额积分~')
  expect(practice.sent(info)).toEqual([])
})
