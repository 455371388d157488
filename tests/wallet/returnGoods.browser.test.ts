import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { monthOf } from '@/common/values/dates'
import { startPractice } from '../../practice'
import { topDealerId } from '../../practice/wallet/records'
import { idsOf } from '../../practice/users'
import { button, isOn, openApp, says, tap } from '../app'

const pages = '/cloud/pages/psH5'
const notes = 'order order.base.service/queryXCXTradeOrderHhdPSD'
const giveBack = 'order order.base.service/xcxAffirmHh'
const rewards = 'order order.base.service/queryXCXTradeOrderJFBT'
const [month, before] = [monthOf(Date.now()), monthOf(Date.now(), -1)]

/** Three deliveries of this month wait for their goods; all others lie further back. */
function threeNotes() {
  const practice = startPractice()
  const { jobs, settlements } = practice.world
  const rows = [...settlements.values()].filter(
    row => row.dealerId === idsOf(topDealerId).dealer && row.dType === 1 && row.dId > '710100',
  )
  for (const [at, row] of rows.entries()) {
    row.hhStatus = '1'
    row.rewards = at < 3 ? { 1: [0.1, '单程 38 公里'], 6: [-20, ''] } : {}
    const { detail } = jobs.get(row.dId)!
    detail.orderInfo.orderStartTime = `${at < 3 ? month : before}-01 08:00:00`
    detail.orderGoodsList = [{ ...detail.orderGoodsList[0], orderNeedSendSumCount: String(at + 1) }]
  }
  return { practice, ids: rows.slice(0, 3).map(({ dId }) => dId) }
}

const tick = (at: number) => page.getByRole('checkbox').nth(at).click()
const tab = (name: string) => page.getByRole('tab', { name, exact: true }).click()
const foot = () => button('还货').last()
async function confirm(what: string) {
  await foot().click()
  await says(new RegExp(`${what}\\s确定还货吗？$`))
  await tap('确定')
}

test.each(['answered', 'refused', 'lost', 'answer lost'])('two ticked notes are given back: %s', async weather => {
  const { practice, ids } = threeNotes()
  await openApp(`${pages}/returnDeliver`, 'topdealer', practice)
  await says('共3家，6只')
  await foot().click()
  await says('请选择还货配送单')
  await tick(0)
  await tick(2)
  await says('合计：4只')
  const all = page.getByRole('checkbox', { name: '全选' })
  await expect.element(all).not.toBeChecked()
  await tick(1)
  await expect.element(all).toBeChecked()
  await tick(1)

  if (weather === 'refused') practice.refuse(giveBack, '还货单已锁定')
  if (weather === 'lost') practice.lose(giveBack)
  if (weather === 'answer lost') practice.loseAnswer(giveBack)
  await confirm('2家，共4只')
  if (weather === 'refused' || weather === 'lost') {
    await says(weather === 'lost' ? '网络异常，提交结果未知' : '还货单已锁定')
    await says('合计：4只')
    practice.restore()
    await confirm('2家，共4只')
  }
  await says('还货成功')
  await says('共1家，2只')
  expect(practice.sent(giveBack).at(-1)).toMatchObject({ dIds: `${ids[0]},${ids[2]}`, addTime: month })
  expect(practice.sent(giveBack)).toHaveLength(weather === 'refused' || weather === 'lost' ? 2 : 1)

  await tab('已还货')
  await says('共2家，4只')
  await expect.element(foot()).not.toBeInTheDocument()
  await openApp(`${pages}/returnSettlement`, 'topdealer', practice)
  await tab('已完成已还货')
  await says('共2单，4只')
  await page.getByText('订单号：').first().click()
  await isOn('/cloud/pages/DistributionList/Distrlidet')
  await says('订单详情')
})

test('what a batch without an answer has given back drops out of the next one', async () => {
  const { practice, ids } = threeNotes()
  await openApp(`${pages}/returnDeliver`, 'topdealer', practice)
  await tick(0)
  await tick(1)
  practice.loseAnswer(giveBack, notes)
  await confirm('2家，共3只')
  await says('网络异常，提交结果未知')
  practice.restore()

  await tick(0)
  await tick(2)
  await foot().click()
  await says('记录已有变化，请核对')
  await says('共1家，3只')
  await confirm('，共3只')
  await says('还货成功')
  expect(practice.sent(giveBack).map(({ dIds }) => dIds)).toEqual([`${ids[0]},${ids[1]}`, ids[2]])
})

test('a note that has grown is looked at again, and a unit can give back twice in a month', async () => {
  const { practice, ids } = threeNotes()
  practice.override(notes, async (request, next) => {
    const reply = await next<{ biz: { data: object[] } }>()
    if (request.call!.status === '3') reply.biz.data.push({ d_id: ids[0], goodsList: [] })
    return reply
  })
  await openApp(`${pages}/returnDeliver`, 'topdealer', practice)
  await says('共3家，6只')
  practice.world.jobs.get(ids[0])!.detail.orderGoodsList[0].orderNeedSendSumCount = '5'
  await tick(0)
  await confirm('，共1只')
  await says('记录已有变化，请核对')
  expect(practice.sent(giveBack)).toEqual([])
  await confirm('，共5只')
  await says('还货成功')
})

test('notes never stand under a month or tab that could not be read', async () => {
  const { practice } = threeNotes()
  await openApp(`${pages}/returnDeliver`, 'topdealer', practice)
  await says('共3家，6只')
  await tick(0)
  practice.refuse(notes, '统计中，请稍后')
  await tap('上个月')
  await says('统计中，请稍后')
  await expect.element(button(month)).toBeVisible()
  practice.lose(notes)
  await tab('已还货')
  await says('网络异常')
  await expect.element(page.getByRole('tab', { name: '未还货' })).toHaveAttribute('aria-selected', 'true')

  // Nothing can be given back while another month is awaited.
  let answer = () => {}
  practice.override(notes, async (_request, next) => {
    await new Promise<void>(resolve => (answer = resolve))
    return next()
  })
  await tap('上个月')
  await expect.element(foot()).not.toBeInTheDocument()
  answer()
  await expect.element(button(before)).toBeVisible()
  await says('合计：0只')
})

test('a success is no failure when the list does not come afterwards, and is not sent again', async () => {
  const { practice } = threeNotes()
  await openApp(`${pages}/returnDeliver`, 'topdealer', practice)
  await tick(0)
  practice.override(giveBack, (_request, next) => {
    practice.lose(notes)
    return next()
  })
  await confirm('，共1只')
  await says('还货成功')
  await says('共2家，5只')
})

test('the rewards of a month add up, and one order shows its kinds in order', async () => {
  const { practice } = threeNotes()
  await openApp(`${pages}/rewardPunish`, 'topdealer', practice)
  await says('共3单，-59.7元')
  await page.getByText('奖罚合计').first().click()
  await isOn(`${pages}/rewardDetail`)
  await says('单程 38 公里')
  expect([...document.querySelectorAll('.page.top h2')].map(title => title.textContent)).toEqual([
    '路程补贴',
    '时效奖罚',
  ])
  practice.refuse(rewards, '统计中，请稍后')
  await openApp(`${pages}/rewardPunish`, 'topdealer', practice)
  await says('统计中，请稍后')
  await expect.element(page.getByText(/^共/)).not.toBeInTheDocument()
})
