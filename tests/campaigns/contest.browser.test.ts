/*
 * Plays the service contest as a provider: the rankings, the quiz in the halls and the challenge
 * for the next tier. Two clocks steer it: the weekday and hour come from the faked date, the
 * number of the week from an answer of the practice backend, and a test that depends on both has
 * to set both before the app opens. Many tests let a request fail in different ways and then
 * compare the page with the practice world, where points and challenges are really kept. The
 * recurring rule is that an unknown outcome is looked up before anything is promised or sent
 * again.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { goBack } from '@/app/stack'
import { tapPause } from '@/app/tapGuard'
import { startPractice } from '../../practice'
import { done } from '../../practice/practice'
import { balanceOf } from '../../practice/points/purses'
import { idsOf, userByAccount } from '../../practice/users'
import { button, isOn, openApp, reloadApp, says, tap } from '../app'

const pages = '/citypk/pages'
const service = 'order dealer.frame.dealer'
const award = `${service}/addQuestionJF`
const challenge = `${service}/upDealerLj`

/** 2024-03-04 is a Monday. */
const setClock = (day: number, hour: number) =>
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2024, 2, day, hour, 0, 0) })
// setClock replaces Date alone, so timers keep running and the waits for the page still work. The
// real clock has to return even after a failed test, or the next one would start in March 2024.
afterEach(() => void vi.useRealTimers())

/**
 * The week is answered as text and does not follow from the faked date, so a test can combine any
 * week with any weekday.
 */
function practiceIn(week: number) {
  const practice = startPractice()
  practice.override(`${service}/queryDayWeek`, () => done(String(week)))
  return practice
}

/**
 * Reads the balance from the practice world and not from the page, so that points granted twice
 * would show.
 */
const pointsOf = ({ world }: ReturnType<typeof startPractice>) =>
  balanceOf(world, idsOf(userByAccount(world, 'provider')!.record.userId).points)

/** Taps the option with this letter and text. */
const choose = (option: string) => page.getByRole('button', { name: option, exact: true }).click()

/**
 * Gives the three right answers, starting from the first question, and hands them in. The result
 * is left to the caller, because it differs with the weather of the award request.
 */
async function answerAll() {
  await choose('B 10:00-17:00')
  await tap('下一题')
  await says('第二题')
  await choose('A 40分钟')
  await tap('下一题')
  await says('第三题')
  await expect.element(button('完成答题')).toBeDisabled()
  await choose('C 90分钟')
  await tap('完成答题')
}

test('a Monday leads from the role home through the rankings to the points of the quiz', async () => {
  // Noon on a Monday is the first moment at which the halls are open, and on a Monday the rankings
  // show the week before.
  setClock(4, 12)
  const practice = await openApp('/home/pages/newHome', 'provider')
  await tap('我知道了')
  await page.getByRole('button', { name: 'Karsto集团网单时效PK' }).click()
  await isOn(`${pages}/index`)
  await says('上周共服务完成26单，周均时效38.5分钟')
  await says('恭喜获奖了，奖励4000积分')
  // Asked on Monday 2024-03-04, the request covers the seven days up to Sunday 2024-03-03, and
  // time_type 2 goes with such a range.
  expect(practice.sent(`${service}/queryDealerPM`)).toMatchObject([
    { weekNum: 3, add_day: '2024-02-26 - 2024-03-03', time_type: 2 },
  ])

  await tap('历史排名')
  await isOn(`${pages}/personRank`)
  await says('4000积分')
  await page.getByRole('tab', { name: '赛段榜单' }).click()
  await says('W1周赛榜单')
  // The home had read the statistics already.
  expect(practice.sent(`${service}/queryStatisticsPM`)).toHaveLength(1)
  goBack()
  await isOn(`${pages}/index`)

  await tap('积分轰趴馆')
  await isOn(`${pages}/pkUnitHome`)
  await tap('进入银Veyl馆')
  await says('是否确认开始答题')
  await tap('确定')
  await isOn(`${pages}/answer`)
  // Nothing has been chosen yet, so the page must hold the question back and say so.
  await tap('下一题')
  await says('此题还未作答')
  await tap('确定')
  // Taken after entering the hall and before the award, so that the difference is made by the quiz
  // alone.
  const before = pointsOf(practice)
  await answerAll()
  await says('恭喜您，答题成功，获得200积分！')
  expect(pointsOf(practice)).toBe(before + 200)
  await tap('确定')
  await isOn(`${pages}/pkUnitHome`)
  await says('已答题')
  expect(button('进入银Veyl馆').query()).toBeNull()
})

test.each(['refused', 'lost', 'answer lost', 'late'])('three right answers are rewarded once: %s', async weather => {
  const practice = await openApp(`${pages}/pkUnitHome`, 'provider')
  const { openPage } = await import('@/app/stack')
  // Opened on top of the hall page, so that confirming the result has a page to return to.
  openPage(`${pages}/answer`, { endTime: '3', ruleId: '101' })
  const before = pointsOf(practice)
  if (weather === 'refused') practice.refuse(award, '本周活动已结束')
  if (weather === 'lost') practice.lose(award)
  // The points are granted but the page does not hear of it. No second tap follows for this case
  // below: the page has to find the success by itself.
  if (weather === 'answer lost') practice.loseAnswer(award)
  // A late request seems lost to the page, but reaches the backend when arrive is called.
  const arrive = weather === 'late' ? practice.late(award) : undefined
  await answerAll()
  if (weather === 'lost') {
    await says('网络异常，提交结果未知')
    practice.restore()
    await tap('完成答题')
  }
  if (arrive) {
    await says('网络异常，提交结果未知')
    practice.restore()
    await tap('完成答题')
    // The first request may still be under way, so handing in again needs consent, which is
    // declined here.
    await says('上次提交的结果未知，再次提交可能重复或被其覆盖，仍要提交吗？')
    await tap('取消')
    // Now the first request lands and grants the points. The next tap must find them and report
    // success without granting another 200.
    await arrive()
    await tap('完成答题')
  }
  await says(weather === 'refused' ? '本周活动已结束' : '恭喜您，答题成功，获得200积分！')
  // A refusal adds nothing. The other cases add 200 and not 400, although some of them hand in
  // twice.
  expect(pointsOf(practice)).toBe(before + (weather === 'refused' ? 0 : 200))
  await tap('确定')
  await isOn(`${pages}/pkUnitHome`)
})

test('a look-up that tells nothing is no proof of points', async () => {
  const practice = await openApp(`${pages}/answer?endTime=3&ruleId=101`, 'provider')
  // The look-up works until the award is sent, and from then on answers with an empty text. The
  // page therefore has an earlier balance but nothing to compare it with.
  practice.override(award, () => {
    practice.override(`${service}/queryDealerXX`, () => done(''))
    throw new Error('lost')
  })
  await answerAll()
  await says('网络异常，提交结果未知')
})

test('points are promised by a grown balance alone, not by a hall that has shut', async () => {
  const practice = await openApp(`${pages}/answer?endTime=3&ruleId=101`, 'provider')
  // The week is marked as answered but no points are added, as if a colleague had used the hall.
  // The look-up then shows a used hall and an unchanged balance, which is not enough for a
  // success.
  practice.override(award, () => {
    practice.world.cityContest.answered.add(idsOf(userByAccount(practice.world, 'provider')!.record.userId).points)
    throw new Error('lost')
  })
  await answerAll()
  await says('网络异常，提交结果未知')
  practice.restore()
  // With the backend answering again, the second attempt gets a plain refusal in place of the
  // unknown outcome.
  await tap('完成答题')
  await says('本周已答题，请勿重复提交')
})

test('a wrong answer ends a hall quiz, and practice goes on without answers', async () => {
  const practice = await openApp(`${pages}/pkUnitHome`, 'provider')
  const { openPage } = await import('@/app/stack')
  openPage(`${pages}/answer`, { endTime: '3', ruleId: '102' })
  // The wrong option for the first question, where answerAll takes B.
  await choose('A 8:00-12:00')
  // It is answered once, also by whoever loads the app anew.
  await reloadApp()
  // This is the right option, but it comes after the first choice and must not replace it, so the
  // quiz still ends as wrong.
  await page.getByRole('button', { name: /10:00-17:00/ }).click()
  await tap('下一题')
  await says('非常遗憾，答题错误，敬请关注下次活动！')
  await tap('确定')
  await isOn(`${pages}/pkUnitHome`)

  // The bank holds fewer questions than announced.
  practice.override(`${service}/queryQuestionLibrary`, () =>
    done([
      { q_data: '一', q_select: 'A:是;B:否', q_answer: 'A' },
      { q_data: '二', q_select: 'A:是', q_answer: 'A' },
    ]),
  )
  await page.getByRole('button', { name: /答题库/ }).click()
  await isOn(`${pages}/answer`)
  // The total follows the two questions that came, not a fixed number.
  await says('1/2')
  // Unlike in a hall quiz, the next question opens without a choice.
  await tap('下一题')
  await says('第二题')
  await tap('完成答题')
  await isOn(`${pages}/pkUnitHome`)
  // Covers both rounds: neither the wrong answer nor the practice may ask for points.
  expect(practice.sent(award)).toEqual([])
})

test('two quick taps on the next question skip none', async () => {
  await openApp(`${pages}/answer`, 'provider')
  // Within these 400 ms the second tap of the double click is dropped. If both counted, the page
  // would stand at the third question.
  tapPause.ms = 400
  await button('下一题').dblClick()
  await says('第二题')
})

test.each(['refused', 'lost', 'answer lost', 'asked by a colleague', 'done'])(
  'a provider asks for the next tier: %s',
  async weather => {
    setClock(5, 9)
    const practice = practiceIn(1)
    // The answer carries two remarks. The outer one is shown, not the "x" inside biz.
    if (weather === 'refused')
      practice.override(challenge, () => ({ rmk: '不在挑战时间内', biz: { returnCode: '-1', rmk: 'x' } }))
    if (weather === 'lost') practice.lose(challenge)
    if (weather === 'answer lost') practice.loseAnswer(challenge)
    await openApp(`${pages}/index`, 'provider', practice)
    async function ask() {
      // The button can be disabled while the page is busy, so each attempt looks it up afresh
      // until it can be tapped.
      await vi.waitFor(() => expect(button('量级挑战').element()).toBeEnabled())
      await tap('量级挑战')
      await says('现在第二量级，已发起第一量级挑战，挑战成功后，有机会获得五菱mini奖励')
      await tap('确定')
    }
    if (weather === 'asked by a colleague') {
      // The button shows that the figures have been read. The colleague's challenge is entered
      // after that, so the page holds an outdated state, and the id can be taken from its own
      // request.
      await expect.element(button('量级挑战')).toBeVisible()
      practice.world.cityContest.challenged.add(String(practice.sent(`${service}/queryDealerPM`)[0].id))
    }
    await ask()
    if (weather === 'refused') {
      await says('不在挑战时间内')
      await expect.element(button('量级挑战')).toBeDisabled()
      return
    }
    if (weather === 'asked by a colleague') {
      await says('记录已有变化，请核对')
      await says('您已发起挑战，请等待审核结果')
      // The page reads the figures again before it sends, sees the change and stops there.
      expect(practice.sent(challenge)).toEqual([])
      return
    }
    if (weather === 'lost') {
      await says('网络异常，提交结果未知')
      // restore without a name drops the answer for the week as well, so that one is set again.
      practice.restore()
      practice.override(`${service}/queryDayWeek`, () => done('1'))
      await ask()
    }
    await says('您已发起挑战，请等待审核结果')
    expect(button('量级挑战').query()).toBeNull()
    // A lost request counts too, so the repeated challenge makes 2. With only the answer lost it
    // stays at 1, because the page finds the challenge already entered.
    expect(practice.sent(challenge)).toHaveLength(weather === 'lost' ? 2 : 1)
  },
)

test('a provider whose tier has moved since may challenge the next one', async () => {
  setClock(5, 9)
  const practice = practiceIn(1)
  // The override reads this variable at each request, so changing it later moves the tier behind
  // the back of the open page.
  let dLj = '3'
  practice.override(`${service}/queryDealerPM`, () => done({ dealerDto: { dLj, dLjAudit: 0 } }))
  await openApp(`${pages}/index`, 'provider', practice)
  await expect.element(button('量级挑战')).toBeVisible()
  // The page still shows tier 3 while the next reading says 2. A challenge sent now would rest on
  // an outdated tier.
  dLj = '2'
  await tap('量级挑战')
  await tap('确定')
  await says('记录已有变化，请核对')
  expect(practice.sent(challenge)).toEqual([])
  await expect.element(button('量级挑战')).toBeEnabled()
})

test('figures that could not be read are no missing tier, which may be challenged', async () => {
  setClock(5, 9)
  const practice = practiceIn(1)
  // A refused reading leaves the tier unknown, so neither "未上榜" nor the challenge may appear.
  practice.refuse(`${service}/queryDealerPM`, '系统繁忙')
  await openApp(`${pages}/index`, 'provider', practice)
  await says('系统繁忙')
  await expect.element(page.getByText('未上榜')).not.toBeInTheDocument()
  expect(button('量级挑战').query()).toBeNull()
  // This answer succeeds and holds no figures. That is a real missing tier, and the challenge is
  // offered.
  practice.override(`${service}/queryDealerPM`, () => done({ dealerDto: null, dealerMap: '', cityMap: null }))
  await tap('重试')
  await expect.element(button('量级挑战')).toBeVisible()
})

test('the gold hall shows itself in its weeks, and asks for 30 points', async () => {
  setClock(4, 23)
  const practice = practiceIn(8)
  const points = vi.fn(() => '29')
  // One point short of the 30 that the hall asks for. The hall itself is open, as is_answer is 1,
  // so the points alone keep the provider out.
  practice.override(`${service}/queryDealerXX`, () => done({ jf: points(), is_answer: 1 }))
  userByAccount(practice.world, 'provider')!.accounts.qorda = {
    ...(userByAccount(practice.world, 'provider')!.accounts.qorda as object),
    d_level: '14',
  } as never
  await openApp(`${pages}/pkUnitHome`, 'provider', practice)
  await tap('进入金Veyl馆')
  await says('积分不足')
  await tap('确定')
  await isOn(`${pages}/pkUnitHome`)
})
