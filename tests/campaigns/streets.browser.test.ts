/*
 * Drives the street pages in a browser against a practice backend and checks both what is shown
 * and what is sent. A test either lets openApp supply the practice or prepares one first, by
 * changing its world or its answers, and hands it over. The optional last argument of openApp puts
 * a chosen street in place before the page starts. After the taps, practice.sent returns the
 * recorded request bodies of one service. A refusal or override works only on requests sent after
 * it, so it has to come before the action it is meant for.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { goBack, topPage } from '@/app/stack'
import { statisticsMonth } from '@/common/values/statisticsMonth'
import { startPractice } from '../../practice'
import { sampleStreets } from '../../practice/campaigns/streets'
import { button, choose, isOn, openApp, reloadApp, says, tap } from '../app'

const home = '/activity/shalong'
const counts = 'battery streetDataService/zkslData'
const managed = 'battery streetDataService/queryStreetDataYwjl'
const figures = 'battery streetStastics/getData'
const targets = 'battery streetDataService/queryMBZD'
const own = { streetId: sampleStreets.salon, streetType: '5', isSelf: true }
/**
 * Read once for the whole run, so the button label and the expected request bodies below compare
 * with the same value.
 */
const month = statisticsMonth()

test('the own street opens its steps, another one is there to be read', async () => {
  const practice = startPractice()
  // The name holds & and #, which would split or cut an address if they went in unescaped. The
  // detail page has to get it back whole from the JSON in its query.
  practice.world.streets.find(({ id }) => id === sampleStreets.targets)!.name = '中南路&武珞路#1一条街'
  await openApp(`${home}/selectStreet`, 'provider', practice)
  await page.getByText('中南路&武珞路#1一条街').click()
  await isOn(`${home}/fwsDetail`)
  expect(JSON.parse(topPage()!.query.info!)).toMatchObject({ street_name: '中南路&武珞路#1一条街' })
  await says('共14家')
  await page.getByText('目标终端').click()
  await says('待终端商签署')
  await expect.element(button('添加目标终端')).not.toBeInTheDocument()
  await expect.element(button('编辑')).not.toBeInTheDocument()

  // Two pages back lies the list, where the next street can be clicked.
  goBack(2)
  await page.getByText('常青路汽配一条街').click()
  await isOn(`${home}/index`)
  await says(/^请在.+前完成电子协议签署$/)
  await tap('电子协议签署')
  await expect.element(button('确认签署')).toBeVisible()
  // A phone may drop the tab: the street is still chosen, and still the own one.
  await reloadApp()
  await expect.element(button('确认签署')).toBeVisible()
  // Only the last request is compared, since the page may ask more than once across the reload.
  expect(practice.sent('battery streetDataService/myXY').at(-1)).toEqual({ id: sampleStreets.toSign })
})

test.each([
  ['index', 'provider', 'selectStreet'],
  ['mbZds', 'provider', 'selectStreet'],
  ['statistics', 'manager', 'ywjl'],
  // It shows the street of its address, never the one chosen before.
  ['fwsDetail', 'manager', 'ywjl', own],
])('opened without a street, %s gives way to the list of a %s', async (name, account, list, chosen?: typeof own) => {
  const practice = await openApp(`${home}/${name}`, account, undefined, chosen)
  await isOn(`${home}/${list}`)
  // Landing on the list is not enough: none of these services may have been asked on the way, as
  // there was no valid street to ask about.
  for (const asked of [counts, figures, targets]) expect(practice.sent(asked)).toEqual([])
})

test('a salon is not offered while the number of active targets is unknown', async () => {
  const practice = startPractice()
  // Has to be set before openApp, because the page reads the counts while it opens.
  practice.refuse(counts, '统计中，请稍后再试')
  await openApp(`${home}/index`, 'largeProvider', practice, own)
  await says('目标终端数量读取失败：统计中，请稍后再试')
  await expect.element(button('设置目标终端')).toBeVisible()
  await expect.element(button('沙龙活动申请')).not.toBeInTheDocument()
  practice.restore()
  await tap('重试')
  // With the number known to be 13, the salon is offered. While it was unknown the page had to
  // hold it back, yet still let targets be set.
  await says('共13家，已激活13家')
  await expect.element(button('沙龙活动申请')).toBeVisible()
})

test('a manager finds streets by radius, progress and words', async () => {
  const practice = await openApp(`${home}/ywjl`, 'manager')
  await says('常青路汽配一条街')
  await choose('区域范围', '5km')
  await choose('当前进度', '待召开沙龙')
  await says('友谊大道汽修一条街')
  await expect.element(page.getByText('常青路汽配一条街')).not.toBeInTheDocument()
  // choose takes the label shown at the moment and then the wanted one, so clearing a filter
  // starts from its chosen value and ends at its heading.
  await choose('5km', '区域范围')
  await choose('待召开沙龙', '当前进度')
  await page.getByRole('searchbox').fill('雄楚')
  await tap('搜索')
  await says('雄楚大道汽配一条街')
  await expect.element(page.getByText('常青路汽配一条街')).not.toBeInTheDocument()
  // Every change of a filter sends one request with the full state of all three. The fifth row is
  // empty throughout because both filters were cleared before the search, and the sixth shows that
  // typing alone sends nothing until 搜索 is tapped.
  const asked = practice.sent(managed).map(({ street_km, status, recordInfo }) => [street_km, status, recordInfo])
  expect(asked).toEqual([
    ['', '', ''],
    ['5', '', ''],
    ['5', '2', ''],
    ['', '2', ''],
    ['', '', ''],
    ['', '', '雄楚'],
  ])
})

test('the figures of the shops begin with the month of the street, which a refusal leaves', async () => {
  const practice = await openApp(`${home}/statistics`, 'largeProvider', undefined, {
    ...own,
    streetId: sampleStreets.targets,
  })
  await says('启停电池销量统计')
  // Set after the first figures have arrived, so that the page has a month to fall back on.
  practice.refuse(figures, '本月数据未生成')
  await page.getByRole('button', { name: month }).click()
  // Picks a month that differs from the current one: 6 in May, otherwise 5. Both have one digit,
  // which the "-0" in the expected request relies on.
  const other = month.endsWith('05') ? 6 : 5
  ;(page.getByRole('dialog').getByText(`${other}月`, { exact: true }).element() as HTMLElement).click()
  await tap('确定')
  await says('本月数据未生成')
  // The refused month must not stay on the button, or the old figures would stand under the wrong
  // month.
  await expect.element(page.getByRole('button', { name: month })).toBeVisible()
  expect(practice.sent(figures)).toEqual([
    { streetId: sampleStreets.targets, month },
    { streetId: sampleStreets.targets, month: `${month.slice(0, 4)}-0${other}` },
  ])
  await tap('签约门店明细')
  await expect.element(page.getByText('月销量预警').first()).toBeVisible()
  // The details are asked for the month that is shown, not for the one that was refused.
  expect(practice.sent('battery streetStastics/getDetail')).toEqual([{ streetId: sampleStreets.targets, month }])
})

test('a list of figures that is missing leaves the others', async () => {
  const practice = startPractice()
  // One list has a row with a null count, one comes as an empty string, and nothing else is in the
  // answer.
  practice.override(figures, () => ({
    status: 200,
    data: {
      signStreetBOList: [{ typeName: '钻石门店', targetCount: '1', actualCount: null }],
      startStopBatteryBOList: '',
    },
  }))
  await openApp(`${home}/statistics`, 'largeProvider', practice, own)
  await says('钻石门店')
  // elements() does not wait, so this count is right only after says has seen the filled list.
  expect(page.getByText('暂无数据~').elements()).toHaveLength(2)
})
