import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { ok } from '../../practice/practice'
import { topPage } from '@/app/stack'
import { isOn, openApp, says, tap } from '../app'

const root = '/sfa/pages/youdian/yd'
const figures = 'battery zbkController/queryQMZZdata'
const ranking = 'battery zbkController/queryPHListdata'

test('the hub leads to the boards, and an empty one says what that means', async () => {
  const practice = await openApp(`${root}/yd-admin`, 'provider')
  const stars = 'battery ydReportService/getSalesStartByFwsUserId'
  practice.override(stars, () =>
    ok([
      { ydUserName: '后湖优店', monthStr: '11月', salesStart: 1 },
      { ydUserName: '堤角优店', monthStr: '11月' },
      { ydUserName: '常青优店', monthStr: null },
    ]),
  )
  await page.getByText('月度榜单').click()
  await says('11月销量之星')
  await says('11月活跃之星')
  await says('活跃之星')
  expect(practice.sent(stars)).toEqual([{ fwsUserId: '100101' }])

  practice.override('battery ydReportService/getStoreOutByFwsUserId', () => ok())
  await openApp(`${root}/bd?type=4`, 'manager', practice)
  await says('门店管理不错哦，暂无淘汰触发的优店')
  expect(topPage()?.title).toBe('淘汰预警')
  expect(practice.sent('battery ydReportService/getStoreOutByFwsUserId')).toEqual([{ managerId: expect.any(String) }])
})

test('a plan shows its month, and another ranking leaves the figures alone', async () => {
  const practice = await openApp('/cloud/pages/psH5/rzd-admin', 'provider')
  practice.override(figures, () => ok({ zbk_num1: 2, s1: '3', rzd_num: 10, user_id: 7 }))
  await page.getByText('服务商茁壮计划').click()
  await says('66.66%')
  await says('可申请开展沙龙活动')
  await says(/^您的排名是：1，/)
  practice.override(ranking, () => ok({ list: '', user: '' }))
  await page.getByRole('tab', { name: '月度签约之星' }).click()
  await says('您的排名是：-，月签约数：-')
  expect(practice.sent(ranking).map(({ type }) => type)).toEqual(['9', '10'])
  expect(practice.sent(figures)).toHaveLength(1)

  // The present month lies behind the last one that the wheels hold.
  practice.refuse(figures, '数据统计中')
  await page.getByRole('button', { name: /^\d{4}-\d\d$/ }).click()
  await tap('确定')
  await says('数据统计中')
  await expect.element(page.getByText('66.66%')).not.toBeInTheDocument()
  expect(practice.sent(figures).at(-1)).toEqual({ month: '2024-12', userId: '100101', type: '2' })
  await tap('查看明细数据')
  await isOn('/sfa/pages/myCenter/rzdDetail')
  expect(topPage()?.query).toEqual({ userId: '100101', date: '2024-12', type: 'plan' })
})
