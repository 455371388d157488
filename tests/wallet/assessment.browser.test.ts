import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import { reportOf } from '../../practice/wallet/assessments'
import { isOn, openApp, says, tap } from '../app'

const bills = 'order dealer.wallet.service/findSettlementByDealerId'
const report = 'order dealer.wallet.service/findDealerWalletReportDataList'

test('a dealer follows an assessment bill to its items and the merchants behind them', async () => {
  const practice = startPractice()
  const bill = practice.world.assessments.find(({ settlementState }) => settlementState === 1)!
  const { checkAmount, bxsCount } = reportOf(practice.world, bill)
  await openApp('/cloud/pages/psH5/index', 'topdealer', practice)
  await tap('考核奖罚')
  await isOn('/cloud/pages/assess/index')
  const row = (text: string) => page.getByRole('article').filter({ hasText: text }).first()
  await expect.element(row('未生成账单')).toHaveTextContent('奖罚金额：--')
  await expect.element(row('待结算')).toHaveTextContent(`奖罚金额：${checkAmount}`)

  await row('待结算').click()
  await isOn('/cloud/pages/assess/detail')
  await says(`￥${checkAmount}`)
  await says('30-100名')
  await says(new RegExp(`^30分钟内完成安装，共${bxsCount}单，.*奖励[\\d.]+元；$`))
  await says(/^退单率为.*罚款-\d+元；$/)

  await tap('查看二批商考核数据')
  await isOn('/cloud/pages/assess/secondaryMerchant')
  const table = page.getByRole('table').first()
  await expect.element(table).toHaveTextContent(/时效10-30分钟.*襄阳高新区电瓶救援与回收综合服务中心/)
  const counts = [...table.element().querySelectorAll('td:nth-child(2)')].map(cell => Number(cell.textContent))
  expect(counts.reduce((total, count) => total + count, 0)).toBe(bxsCount)

  await tap('返回')
  await tap('返回')
  expect(practice.sent(bills)).toHaveLength(1)
  await tap('查看考核规范')
  await isOn('/cloud/pages/assess/rule')
  await says('占比60%以上 奖励2元/单;占比60%以下 不奖不罚')
  await page.getByRole('tab', { name: 'KA订单考核规则' }).click()
  await says('每单 罚款10元/单')
})

test('a report that was refused is no report of zeros', async () => {
  const practice = startPractice()
  practice.refuse(report, '考核数据生成中')
  await openApp('/cloud/pages/assess/detail?id=3104&settlementState=1', 'topdealer', practice)
  await says('考核数据生成中')
  await expect.element(page.getByText(/奖励--元/).first()).not.toBeInTheDocument()
})
