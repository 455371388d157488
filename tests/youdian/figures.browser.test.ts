import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { monthOf } from '@/common/values/dates'
import { statisticsMonth } from '@/common/values/statisticsMonth'
import { ok } from '../../practice/practice'
import { button, choose, isOn, openApp, says, tap } from '../app'

const [month, now] = [statisticsMonth(), monthOf(Date.now())]
const lastSent = (practice: Awaited<ReturnType<typeof openApp>>, endpoint: string) =>
  practice.sent(`battery ${endpoint}`).at(-1)
const hides = (text: string | RegExp) => expect.element(page.getByText(text)).not.toBeInTheDocument()

test("a manager follows a city company's provider down to its shops", async () => {
  const practice = await openApp('/sfa/pages/youdian/yd/yd-admin', 'manager')
  await page.getByText('优店数据统计').click()
  await says('武汉骏途蓄电池服务有限公司')
  expect(lastSent(practice, 'ydReportService/getFwsByManagerId')).toMatchObject({ month: now })

  await tap('地市公司')
  await page.getByRole('dialog').getByText('宜昌市公司').click()
  await tap('确定')
  await page.getByRole('button', { name: '宜昌众联汽配服务部' }).click()
  await isOn('sfa/pages/youdian/yd/statistics')
  await says('宜昌众联汽配服务部')
  await expect.element(button(now)).toBeVisible()
  const { managerId } = lastSent(practice, 'ydReportService/getFwsByManagerId')!
  expect(managerId).toBe('100382')
  const asked = () => lastSent(practice, 'ydReportService/getYdReportByFwsUserId')
  await expect.poll(asked).toMatchObject({ month: now })
  expect(practice.world.users.get(asked()!.fwsUserId)?.record.userRecordName).toBe('宜昌众联汽配服务部')
})

test('without a month the report is on the user, whatever id the address names', async () => {
  const practice = await openApp('/sfa/pages/youdian/yd/statistics?userId=100102', 'provider')
  await expect.element(button(month.replace('-', '年') + '月')).toBeVisible()
  expect(lastSent(practice, 'ydReportService/getYdReportByFwsUserId')).toMatchObject({ month, fwsUserId: '100101' })
})

test('a shop goes from its score to one customer', async () => {
  const practice = await openApp('/sfa/pages/youdian/yd/statistics3', 'youdian')
  await tap('查看终端统计明细数据')
  await says('江岸区后湖快修店')
  const filters = { month, ydUserId: '100151', userName: '', customerStatus: '', chain: '' }
  const asked = () => lastSent(practice, 'ydReportService/getZdsReportByYdUserId')
  expect(asked()).toMatchObject(filters)

  await choose('是否连锁', '否')
  await choose('客户状态', '当月流失')
  await expect.poll(asked).toMatchObject({ ...filters, chain: '0', customerStatus: 'DYLS' })
  await choose('当月流失', '客户状态')
  await choose('否', '是否连锁')
  await expect.poll(asked).toMatchObject(filters)

  await page.getByRole('button', { name: '江岸区塔子湖商用车维修' }).click()
  await says('年累')
  await hides('合计')
  expect(lastSent(practice, 'ydReportService/getZdsReportByUserId')).toMatchObject({ userId: '100253' })
})

test("a scorecard's hints follow its figures, and a thin one shows zeros", async () => {
  const query = 'battery ydReportService/getYdDetailById'
  const practice = await openApp('/sfa/pages/youdian/yd/statistics3', 'youdian')
  const [weedOut, salon] = ['提示：您已连续2月得分<60,即将触发淘汰机制', /终端门槛已符合要求/]
  await says(weedOut)
  await says(salon)
  await says(/当前得分不满足门头补贴要求/)

  practice.override(query, () =>
    ok({ reportMonth: { weedOut: '1' }, reportYear: { registerCount: '40', visitGreater2User: '39' } }),
  )
  await page.getByText('月度活跃之星排行').click()
  await says('提示：您可申请门头补贴申请。')
  await says('暂无数据')
  await hides(weedOut)
  await hides(salon)

  practice.override(query, () =>
    ok({ reportMonth: '', saleStartList: [{ ydUserName: '后湖优店' }], currentSaleRanking: 0 }),
  )
  await page.getByText('月度销售之星排行').click()
  await says('您的排名是：-，月销量：-')
  await expect.element(page.getByText('0/0').first()).toBeVisible()

  practice.refuse(query, '统计中，请稍后')
  await page.getByText('月度活跃之星排行').click()
  await says('统计中，请稍后')
  await page.getByText('月度销售之星排行').click()
  await says('后湖优店')
})

test('a provider searches the shops behind its assessment', async () => {
  const practice = await openApp('/partner/pages/youdian/examine', 'largeProvider')
  await tap('查看各终端明细数据')
  await isOn('sfa/pages/youdian/zd-detail')
  await page.getByRole('searchbox').fill('（599店）')
  await tap('搜索')
  await says(/（599店）/)
  expect(lastSent(practice, 'userReportService/queryYdZdsList')).toMatchObject({
    monthData: month,
    recordInfo: '（599店）',
    page: '1',
    limit: '999',
  })
})
