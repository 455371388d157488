import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { settings } from '@/app/settings'
import { topPage } from '@/app/stack'
import { webAddress } from '@/common/requests/webPage'
import { posterEntries } from '@/campaigns/posters/entries'
import type { Poster } from '@/components/content/PosterPicture.vue'
import { startPractice } from '../../practice'
import { userByAccount } from '../../practice/users'
import { button, isOn, openApp, says, tap } from '../app'

function set(values: Partial<typeof settings>) {
  const before = { ...settings }
  Object.assign(settings, values)
  return () => void Object.assign(settings, before)
}

test('a questionnaire knows who answers it, whatever signs the name holds', async ({ onTestFinished }) => {
  onTestFinished(set({ prizeQuestionnaire: '4711' }))
  const practice = startPractice()
  userByAccount(practice.world, 'shop')!.record.userRecordName = '刘氏&兄弟#1店'
  await openApp('/activity/20231220/index', 'shop', practice)
  await page.getByRole('heading', { name: '赢豪华大奖' }).last().click()
  await isOn('/activity/20231220/index')
  await tap('立即参与')
  await isOn('/home/pages/webView')
  const { searchParams, hash, pathname } = new URL(webAddress.get()!)
  expect([pathname, hash]).toEqual(['/cap/applet/appletcapform.jsp', ''])
  expect([...searchParams]).toEqual([
    ['c', '4711'],
    ['wxNum', '111'],
    ['openid', ''],
    ['wxphone', userByAccount(practice.world, 'shop')!.record.userContactPhone],
    ['wxname', '刘氏&兄弟#1店'],
  ])
})

test('without a questionnaire no button leads to one', async ({ onTestFinished }) => {
  onTestFinished(set({ recruiterName: '王敏', recruiterPhone: '13800000009' }))
  await openApp('/activity/20231220/index', 'shop')
  await says('问卷暂未开放')
  expect(button('立即参与').query()).toBeNull()
  await openApp('/activity/netBill/index', 'provider')
  await says('王敏 13800000009')
  await says('问卷暂未开放')
  expect(button('我要加入').query()).toBeNull()
  settings.recruitmentQuestionnaire = '4712'
  await openApp('/activity/netBill/index', 'provider')
  await tap('我要加入')
  await isOn('/home/pages/webView')
  expect(new URL(webAddress.get()!).searchParams.get('c')).toBe('4712')
})

test('the first poster and the button on the second open the event, the others nothing', async ({ onTestFinished }) => {
  onTestFinished(set({ videoChannel: 'sph-maker', videoChannelEvent: 'event-1' }))
  await openApp('/activity/kj20240423/index', 'shop')
  await says('请在微信视频号中查看')
  expect(button('立即参与').query()).toBeNull()

  const openChannelsEvent = vi.fn(() => Promise.resolve())
  Object.assign(globalThis, { velmoraShell: { openChannelsEvent } })
  onTestFinished(() => void Reflect.deleteProperty(globalThis, 'velmoraShell'))
  await openApp('/activity/kj20240423/index', 'shop')
  await page.getByRole('heading', { name: '赢千元好礼' }).last().click()
  await page.getByText('千元好礼', { exact: true }).last().click()
  await tap('立即参与')
  const event = { finderUserName: 'sph-maker', eventId: 'event-1' }
  expect(openChannelsEvent.mock.calls).toEqual([[event], [event]])
})

test('a picture that can not be loaded gives way to its words', async ({ onTestFinished }) => {
  const [poster]: Poster[] = posterEntries.r318.posters
  onTestFinished(() => void delete poster.src)
  poster.src = 'data:image/png;base64,AAAA'
  await openApp('/activity/r318/index', 'shop')
  await says('活动型号')
})

test('the rules of a voucher campaign follow its link, and the region the session', async () => {
  await openApp('/activity/karstoTicket/activity?type=4&time=2024.11.01-2024.11.30', 'shop')
  await says('2024.11.01-2024.11.30')
  await says(/第1-40只每只奖励45元/)
  await says('活动区域：湖北省')
  await openApp('/activity/karstoTicket/activity?prov=云南省', 'shop')
  await says('活动区域：云南省')
  expect(page.getByText('Karsto券有效期').query()).toBeNull()
})

test('each prize has a draw of its own', async () => {
  for (const [at, type] of ['5', '6', '7'].entries()) {
    await openApp('/activity/lottery/index', 'shop')
    await button('抽奖').nth(at).click()
    await isOn('/jsIndex/pages/cj')
    expect(topPage()?.query.type).toBe(type)
  }
})
