import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { ok } from '../../practice/practice'
import { monthOf } from '@/common/values/dates'
import { statisticsMonth } from '@/common/values/statisticsMonth'
import { isOn, openApp, reloadApp, says, tap } from '../app'

const board = 'battery zbkController/queryPHListdata'
const tab = (name: string) => page.getByRole('tab', { name })
const cells = () =>
  [...document.querySelectorAll('tbody tr')].map(row => [...row.children].map(cell => cell.textContent))

test('a board that does not come leaves tab, month and rules with the rows shown', async () => {
  const practice = await openApp('/cloud/pages/psH5/rzd-admin', 'provider')
  practice.override(board, () =>
    ok({
      list: [{ user_record_name: '汉江电源', data1: '', data2: 12.5, ph: 1 }, { user_record_name: '江城电源' }],
      user: { user_record_name: '自家', data1: '3', data2: '0', ph: '' },
    }),
  )
  await page.getByText('月度榜单').click()
  await says('汉江电源')
  expect(cells()).toEqual([
    ['汉江电源', '0', '12.5%', '1'],
    ['江城电源', '0', '-', ''],
    ['自家(我)', '3', '-', '-'],
  ])

  practice.refuse(board, '榜单统计中')
  await tab('服务商销量榜').click()
  await says('榜单统计中')
  await expect.element(tab('新开电工店榜')).toHaveAttribute('aria-selected', 'true')
  await says(/^每月上半月按新开电工店数排名/)
  await says('汉江电源')

  practice.lose(board)
  const month = statisticsMonth()
  const other = month.endsWith('05') ? 6 : 5
  await page.getByRole('button', { name: month }).click()
  ;(page.getByRole('dialog').getByText(`${other}月`, { exact: true }).element() as HTMLElement).click()
  await tap('确定')
  await says('网络异常')
  await expect.element(page.getByRole('button', { name: month })).toBeVisible()
  expect(practice.sent(board).at(-1)).toMatchObject({ nowMonth: `${month.slice(0, 4)}-0${other}`, type: '3' })

  practice.override(board, () => ok({ list: '', user: null }))
  await tab('最佳认证店榜').click()
  await says('暂无数据')
  expect(practice.sent(board).map(({ type }) => type)).toEqual(['3', '5', '3', '4'])
  expect(practice.sent(board).at(-1)).toEqual({ nowMonth: month, userId: '100101', type: '4' })
})

test('a page of boards can begin at any of them, and a reload finds the chosen one', async () => {
  const practice = await openApp('/activity/monthlyRanking/fws?current=2', 'provider')
  await expect.element(tab('服务商销量榜')).toHaveAttribute('aria-selected', 'true')
  await says('月质保卡量')
  await openApp('/activity/monthlyRanking/rzd?current=7', 'shop', practice)
  await says('驻车电池销量榜')
  expect(practice.sent(board).map(({ type }) => type)).toEqual(['5', '1'])
  await tab('驻车电池销量榜').click()
  await reloadApp()
  await expect.element(tab('驻车电池销量榜')).toHaveAttribute('aria-selected', 'true')
})

test('the sales warning lists the shops of the user, or of the provider that a manager looks at', async () => {
  const rows = 'battery zbkController/queryFWSYgList'
  const practice = await openApp('/sfa/pages/myCenter/dgdGather', 'provider')
  await page.getByText(/^详情/).first().click()
  await isOn('/activity/monthlyRanking/warning')
  await says(`月份：${statisticsMonth()}`)
  await says('江岸区宏顺汽车维修店')

  const month = monthOf(Date.now(), -5)
  practice.override(rows, () => ok([{ user_record_name: '无签约店' }]))
  await openApp(`/activity/monthlyRanking/warning?userId=100102&date=${month}`, 'manager', practice)
  await says(`月份：${month}`)
  await says('0')
  await says('-')
  expect(practice.sent(rows)).toEqual([{ userId: '100101' }, { userId: '100102' }])
})
