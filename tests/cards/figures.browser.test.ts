import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { closeTopLayer } from '@/app/layers'
import { goBack, topPage } from '@/app/stack'
import { monthOf } from '@/common/values/dates'
import { startPractice } from '../../practice'
import { batchOf, cardBattery, cardCodes } from '../../practice/cards/cards'
import { labelAddress } from '../../practice/cloud/goods'
import { ok } from '../../practice/replies'
import { button, isOn, openApp, reloadApp, says, tap } from '../app'
import { enterCode, withoutCamera } from '../sfa/scanner'

const figures = '/zbk/pages/statistics/index'
const managerFigures = '/zbk/pages/statistics/indexYWJL'
const providerRanking = '/zbk/pages/statistics/ranking-list-FWS'
const shopRanking = '/zbk/pages/statistics/ranking-list-ZDS'
const list = '/zbk/pages/statistics/zbk-list'
const ownCounts = 'battery zbkController/queryUserZbkCount'
const shopCounts = 'battery zbkController/queryFWSZbkData'
const ranking = 'battery zbkController/queryYWJLZbkFWSData'
const cards = 'battery zbkController/queryUserZbkMonthList'

const [now, before] = [monthOf(Date.now()), monthOf(Date.now(), -1)]
const provider = '武汉骏途蓄电池服务有限公司'
const shop = '江岸区宏顺汽车维修店'

const tab = (name: string) => page.getByRole('tab', { name, exact: true }).click()
const row = (name: string) => page.getByRole('button', { name })

let jumps = 0
/** The scan button takes one tap a second: the clock jumps instead. */
async function scan(text: string) {
  const time = performance.now() + ++jumps * 1000
  const clock = vi.spyOn(performance, 'now').mockReturnValue(time)
  await tap('扫码')
  clock.mockRestore()
  await enterCode(text)
}

test.each([
  ['shop', figures, [], before, list, { startDay: before, dealer_id: '400201' }],
  ['provider', figures, [], before, list, { startDay: before, dealer_id: '400101' }],
  ['provider', figures, ['下级终端商'], before, list, { startDay: before, userId: '100101' }],
  ['provider', figures, ['下级终端商', '按终端商统计'], shop, list, { startDay: now, dealer_id: '400201' }],
  [
    'provider',
    figures,
    ['下级终端商', '按终端商统计', '服务商'],
    before,
    list,
    { startDay: before, dealer_id: '400101' },
  ],
  ['manager', managerFigures, [], before, providerRanking, { current: '0', startDay: before, area: '1' }],
  [
    'manager',
    managerFigures,
    ['按区域'],
    '武汉市',
    providerRanking,
    { current: '1', cityId: '420100', startDay: now, address: '武汉市' },
  ],
  ['manager', managerFigures, ['服务商排行'], provider, list, { userId: '100101', dealerId1: '400101', startDay: now }],
  ['manager', managerFigures, ['服务商排行'], '查看全部', providerRanking, { startDay: now, area: '1' }],
  ['manager', managerFigures, ['终端商排行'], shop, list, { dealer_id: '400201', startDay: now }],
  ['manager', managerFigures, ['终端商排行'], '查看全部', shopRanking, { startDay: now, area: '1' }],
  ['manager', providerRanking, [], provider, list, { userId: '100101', dealerId1: '400101', startDay: now }],
  ['manager', shopRanking, [], shop, list, { dealer_id: '400201', startDay: now }],
])('%s on %s %j: "%s" opens %s', async (account, address, tabs, name, target, query) => {
  await openApp(address, account)
  for (const each of tabs) await tab(each)
  await row(name).click()
  await isOn(target)
  expect(topPage()!.query).toEqual(query)
})

test('a shop is spared its months without cards, a provider is not', async () => {
  const practice = startPractice()
  const zbkList = [7, 0, '', '0'].map((zbkcount, at) => ({ month: `2026-0${4 - at}`, zbkcount }))
  practice.override(ownCounts, () => ok({ zbkData: { nowCount: null, allCount: '12345678' }, zbkList }))
  for (const [account, months] of [
    ['shop', 1],
    ['provider', 4],
  ] as const) {
    await openApp(figures, account, practice)
    await says('12345678')
    await expect.poll(() => row('张').elements().length).toBe(months)
  }
})

test('late figures of the provider itself are not shown as those of its shops', async () => {
  const practice = startPractice()
  let answer = () => {}
  practice.override(ownCounts, async () => {
    await new Promise<void>(done => (answer = done))
    return ok({ zbkData: { allCount: 777 }, zbkList: [{ month: '2020-01', zbkcount: 777 }] })
  })
  practice.override(shopCounts, () => ok({ zbkData: { allCount: 888 }, zbkList: [] }))
  await openApp(figures, 'provider', practice)
  await tab('下级终端商')
  await says('888')
  await says('暂无数据~')
  answer()
  await tab('按终端商统计')
  await row(shop).click()
  await isOn(list)
  // This tab reads no totals of its own.
  await reloadApp()
  goBack()
  await says('888')
  await expect.element(page.getByText('777')).not.toBeInTheDocument()
})

test('a shop finds cards in its month by search, filter and scan', async () => {
  withoutCamera()
  const practice = await openApp('/sfa/pages/myCenter/myCenter', 'shop')
  await page.getByText('质保卡统计', { exact: true }).click()
  await says('终端商生成质保卡数量统计')
  // Issued today or, on the first of a month, the day before.
  const month = monthOf(cardBattery(practice.world, cardCodes.withCard)!.card!.time)
  await row(month).click()
  await isOn(list)
  const asked = () => practice.sent(cards).at(-1)
  const card = row(batchOf(cardCodes.withCard))
  await expect.element(card).toBeVisible()
  expect(asked()).toEqual({
    page: '1',
    limit: '10',
    searchKey: '',
    dealerId: '400201',
    userId: '',
    dealerId1: '',
    startDay: `${month}-01`,
    userClass: '',
    fgkField: '',
    goodsBrand: '',
    barcode: '',
  })

  await page.getByRole('searchbox').fill('13700000001')
  await tap('搜索')
  await says('合计：1')

  // What is ticked and not confirmed is forgotten.
  await tap('筛选')
  await tap('Karsto')
  closeTopLayer()
  await tap('筛选')
  await expect.element(button('Karsto')).toHaveAttribute('aria-pressed', 'false')
  await tap('Brenlo')
  await tap('确定')
  await says('没有更多了~')
  expect(asked()).toMatchObject({ searchKey: '13700000001', goodsBrand: 'Brenlo' })
  await tap('筛选')
  await tap('重置')
  await tap('确定')
  await says('合计：1')

  await scan('https://example.com/?code=1')
  await says('二维码格式不正确')
  const before = practice.sent(cards).length
  await scan(labelAddress(cardCodes.plain))
  await says('抱歉，您的电池库未查询到此条码')
  await says('合计：0')
  await expect.element(card).not.toBeInTheDocument()
  expect(practice.sent(cards).slice(before)).toMatchObject([{ barcode: cardCodes.plain, searchKey: '13700000001' }])

  await tap('搜索')
  await scan(labelAddress(cardCodes.withCard))
  await isOn('/zbk/pages/statistics/webView')
  expect(topPage()!.query).toEqual({ s: batchOf(cardCodes.withCard) })
  await goBack()
  await card.click()
  await isOn('/home/pages/warranty_info')
  expect(topPage()!.query).toEqual({ s: batchOf(cardCodes.withCard) })
})

test('a manager ranks the providers of a city and month', async () => {
  const practice = await openApp('/sfa/pages/myCenter/myCenter', 'manager')
  await page.getByText('质保卡统计', { exact: true }).click()
  await says('业务经理生成质保卡数量统计')
  await tab('按区域')
  await page.getByRole('button', { name: now, exact: true }).click()
  const month = Number(now.slice(5)) - 1 || 2
  await page.getByRole('dialog').getByText(`${month}月`, { exact: true }).click()
  await tap('确定')
  const startDay = `${now.slice(0, 4)}-${String(month).padStart(2, '0')}-01`
  await expect
    .poll(() => practice.sent('battery zbkController/queryYWJLZbkCityData').at(-1))
    .toMatchObject({ startDay })
  await row('武汉市').click()

  await isOn(providerRanking)
  const asked = () => expect.poll(() => practice.sent(ranking).at(-1))
  await asked().toEqual({ ywjlId: '100301', startDay, recordInfo: '', cityId: '420100' })
  await expect.element(row(provider)).toBeVisible()
  await tap('区域:武汉市')
  await says('当前城市:武汉市')
  await expect.element(button('武汉市')).toHaveAttribute('aria-pressed', 'true')
  await tap('宜昌市')
  await expect.element(button('区域:宜昌市')).toBeVisible()
  await expect.element(row(provider)).not.toBeInTheDocument()
  await tap('下个月')
  await page.getByRole('searchbox').fill('众联')
  await tap('搜索')
  const next = `${monthOf(startDay, 1)}-01`
  await asked().toEqual({ ywjlId: '100301', startDay: next, recordInfo: '众联', cityId: '420500' })
  await row('众联').click()
  await isOn(list)

  await openApp(`${providerRanking}?area=1`, 'manager')
  await expect.element(row(provider)).toBeVisible()
  await expect.element(row('区域')).not.toBeInTheDocument()
})
