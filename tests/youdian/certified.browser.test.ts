import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { topPage } from '@/app/stack'
import { startPractice } from '../../practice'
import { ok } from '../../practice/replies'
import { isOn, openApp, reloadApp, says, tap } from '../app'

const pages = '/sfa/pages/myCenter'
const gather = `${pages}/dgdGather`
const call = (name: string) => `battery zbkController/${name}`
const [shopFigures, lithium, own, shops, rewards] = [
  'queryDGDdata',
  'queryLDdata',
  'queryZDSRZdata',
  'queryFWSRZdata',
  'queryZDSLDlist',
].map(call) as [string, string, string, string, string]
const tabs = () =>
  page
    .getByRole('tab')
    .elements()
    .map(tab => tab.textContent?.trim())
const has = (text: string) => page.getByText(text, { exact: true }).elements().length > 0

test('a manager goes from its providers down to one shop', async () => {
  const practice = await openApp(`${pages}/rzdYWJL`, 'manager')
  await page.getByRole('button', { name: '地市公司' }).click()
  // The wheel begins at the manager's own area.
  await page.getByRole('dialog').getByText('宜昌市公司').click()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await expect.element(page.getByText('武汉骏途蓄电池服务有限公司')).not.toBeInTheDocument()
  await page.getByText(/^宜昌众联汽配服务部/).click()
  await isOn(gather)
  const { userId, date } = topPage()!.query
  await says(`宜昌众联汽配服务部（${date}）`)
  await says('服务商销量预警')
  expect(practice.sent(shopFigures)).toEqual([{ userId, nowMonth: date }])
  await page.getByText('查看明细').first().click()
  await isOn(`${pages}/rzdDetail`)
  await says(/^西陵区宜昌东站汽车救援/)

  await tap('认证店类型')
  await tap('2024年认证店')
  await tap('本月是否有礼包')
  await tap('否')
  const filtered = { userId, nowMonth: date, recordInfo: '', isDb: '', warrantyAuthType: '4', isGift: '0' }
  await expect.poll(() => practice.sent(shops).at(-1)).toEqual(filtered)
})

test('the providers stand under their own company when those of another can’t be read', async () => {
  const practice = await openApp(`${pages}/rzdYWJL`, 'manager')
  await says(/^武汉骏途蓄电池服务有限公司/)
  practice.refuse(call('queryYWJLRZdata'), '系统繁忙')
  await tap('地市公司')
  await page.getByRole('dialog').getByText('宜昌市公司').click()
  await tap('确定')
  await says('系统繁忙')
  await expect.element(page.getByRole('button', { name: '地市公司' })).toBeVisible()
  await says(/^武汉骏途蓄电池服务有限公司/)
})

test("a manager's own figures are asked for by its id", async () => {
  const practice = await openApp(gather, 'manager')
  await says('累计')
  expect(practice.sent(shopFigures)).toEqual([{ ywjlId: '100301', nowMonth: '' }])
  expect(has('服务商销量预警')).toBe(false)
  expect(has('当月新开电工积分奖励')).toBe(false)
})

test.each([
  [1, 30, ['联保认证店', '锂电特约终端', '字段说明']],
  [1, 0, ['联保认证店', '字段说明']],
  [0, 30, ['锂电特约终端', '字段说明']],
])('the tabs of a provider (dgdShow %s, %s signed for lithium)', async (dgdShow, ldYearQYnum, expected) => {
  const practice = startPractice()
  practice.world.users.get('100101')!.reply!.dgdShow = dgdShow
  practice.override(lithium, () => ok({ ldYearQYnum }))
  await openApp(gather, 'provider', practice)
  await expect.poll(tabs).toEqual(expected)
})

test('lost lithium figures are no sign that nothing was signed', async () => {
  const practice = startPractice()
  practice.world.users.get('100101')!.reply!.dgdShow = 0
  practice.lose(lithium)
  await openApp(gather, 'provider', practice)
  await says('网络异常')
  expect(has('暂无数据~')).toBe(false)
  practice.override(lithium, () => ok({ ldYearQYnum: 0 }))
  await reloadApp()
  await expect.element(page.getByRole('alertdialog')).toHaveTextContent('暂无数据~')
  await tap('确定')
  await expect.poll(() => topPage()?.path).not.toBe(gather.slice(1))
})

test('rates are cut, not rounded, and need a total', async () => {
  const practice = startPractice()
  practice.override(shopFigures, () =>
    ok({
      dgdZdsNum: 3,
      newDgdHYZds: 2,
      rzd2024: { rzNum: 50, dbNum: 29, yearQYnum: 6000 },
      rzd2023: { rzNum: 0, yearQYnum: 12 },
    }),
  )
  await openApp(gather, 'provider', practice)
  for (const text of ['66.66%', '29/58%', '0/0%', '当前销量进展正常。']) await says(new RegExp(`^${text}`))
})

test.each([
  [20, '距离销量达标还需生成3张质保卡。'],
  [21, '您可能面临资格取消，距离销量达标还需生成3张质保卡。'],
])('a shop is warned more strongly late in the month (day %s)', async (day, text) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 4, day, 12) })
  try {
    const practice = startPractice()
    practice.override(own, () => ok({ yearQYnum: 18, xs_status: 2, qsZBKnum: 3 }))
    await openApp(gather, 'shop', practice)
    await expect.element(page.getByText('距离销量达标还需生成')).toHaveTextContent(text)
    await expect.element(page.getByRole('row').filter({ hasText: '签约量' })).toHaveTextContent('签约量218')
  } finally {
    vi.useRealTimers()
  }
})

test('rewards stand with the latest sale first', async () => {
  const practice = startPractice()
  practice.override(rewards, () => ok([5, 9, 7].map(px => ({ goods_sku: `LFP${px}`, px }))))
  await openApp(`${pages}/ldDetail?userId=100101&date=2025-03`, 'manager', practice)
  await page.getByRole('button', { name: '查看奖励明细' }).first().click()
  await says('2025年03月奖励3只')
  const rows = page.getByRole('dialog').getByRole('row').elements()
  expect(rows.map(row => row.textContent)).toEqual(['型号销售顺序', 'LFP99', 'LFP77', 'LFP55'])
})
