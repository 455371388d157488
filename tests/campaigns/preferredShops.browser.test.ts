import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import { ok } from '../../practice/practice'
import { statisticsMonth } from '@/common/values/statisticsMonth'
import { button, choose, isOn, openApp, says, tap } from '../app'

const figures = 'battery userService/queryFwsZavAct'
const rows = 'battery userService/queryZdsZavActList'
const search = page.getByRole('searchbox')

test('a provider reads its figures, which are unknown until they come', async () => {
  const practice = startPractice()
  practice.refuse(figures, '统计中')
  await openApp('/activity/ZAV/FWS-YWJL', 'provider', practice)
  await says('活动数据读取失败：统计中')
  const cells = () => [...document.querySelectorAll('dd')].map(cell => cell.textContent)
  expect(cells()).toEqual(['', '', '', ''])

  practice.override(figures, () =>
    ok({ jp_num: '12', xk_num: null, month_zbk: 8, year_zbk: '31', xk_month_money: '20', hy_month_money: '50' }),
  )
  await tap('重试')
  await says('70/0')
  expect(cells()).toEqual(['12', '0', '8/31', '70/0'])
  await tap('查看明细')
  await isOn('/activity/ZAV/detail')
})

test('month and kind stay with the shops shown when others do not come', async () => {
  const practice = startPractice()
  practice.override(rows, () => ok([{ user_record_name: '宏顺维修店', month_zbk: '3', year_zbk: 9, xk_money: '' }]))
  await openApp('/activity/ZAV/detail', 'provider', practice)
  await says('宏顺维修店')

  practice.refuse(rows, '统计中')
  await choose('客户类型', '新开金牌终端')
  await says('统计中')
  await expect.element(button('客户类型')).toBeVisible()

  practice.lose(rows)
  const month = statisticsMonth()
  const other = month.endsWith('05') ? 6 : 5
  await tap(month)
  ;(page.getByRole('dialog').getByText(`${other}月`, { exact: true }).element() as HTMLElement).click()
  await tap('确定')
  await says('网络异常')
  await expect.element(button(month)).toBeVisible()

  practice.refuse(rows, '请稍后再查')
  await search.fill('江')
  await tap('搜索')
  await says('请稍后再查')
  await expect.element(search).toHaveValue('')
  await says('宏顺维修店')

  practice.override(rows, () => ok([]))
  await tap('请稍后再查，点此重试')
  await says('暂无数据~')
  await expect.element(search).toHaveValue('江')
  await choose('客户类型', '新开金牌终端')
  await says('暂无数据~')
  await choose('新开金牌终端', '客户类型')
  await expect.element(button('客户类型')).toBeVisible()
  const userId = '100101'
  await expect
    .poll(() => practice.sent(rows))
    .toEqual([
      { userId, nowMonth: month, recordName: '', userType: '' },
      { userId, nowMonth: month, recordName: '', userType: '1' },
      { userId, nowMonth: `${month.slice(0, 4)}-0${other}`, recordName: '', userType: '' },
      { userId, nowMonth: month, recordName: '江', userType: '' },
      { userId, nowMonth: month, recordName: '江', userType: '' },
      { userId, nowMonth: month, recordName: '江', userType: '1' },
      { userId, nowMonth: month, recordName: '江', userType: '' },
    ])
})
