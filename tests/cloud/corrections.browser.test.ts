import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { goBack } from '@/app/stack'
import { startPractice } from '../../practice'
import { openApp, says, tap } from '../app'

const jobs = 'order distribute.frame.service/'
const inspections = 'order order.base.service/'
const wallet = 'order dealer.wallet.service/'
const waiting = [...startPractice().world.bills.values()].find(({ dtStatus }) => dtStatus === '2')!
const choose = (name: string) => page.getByRole('radio', { name }).click()

/** The first try has arrived, and nobody knows it: what is corrected then must not pass for done. */
test.each([
  {
    what: 'the reason of a refused delivery',
    on: 'DistributionList/Distrlidet?dId=700151',
    as: 'employee',
    change: jobs + 'deliverRefusedOrder',
    read: jobs + 'queryDistributeOrderDetailMini',
    begin: () => tap('拒单'),
    correct: () => choose('人手不足'),
    send: () => tap('确定'),
  },
  {
    what: 'the vehicle of a rescue',
    on: 'rescueList/rescueStart?dId=800150',
    change: jobs + 'deliverStartRescueOrder',
    read: jobs + 'queryDistributeOrderDetailMini',
    begin: () => page.getByPlaceholder('请输入救援车辆车牌号').fill('鄂A·JY119'),
    correct: () => page.getByPlaceholder('请输入救援车辆车牌号').fill('鄂A·JY120'),
    async send() {
      await tap('立即出发')
      await tap('确定')
    },
    sendAgain: () => tap('立即出发'),
    stands: '鄂A·JY119',
  },
  {
    what: 'the reason of a refused inspection',
    on: 'QualityISheet/QISlist',
    change: inspections + 'refuseTradeQuality',
    read: inspections + 'queryTradeQualityDetail',
    begin: () =>
      page.getByRole('article').filter({ hasText: 'ZJ600101' }).getByRole('button', { name: '拒单' }).click(),
    correct: () => choose('服务地无产品质检服务'),
    send: () => tap('确定'),
  },
  {
    what: 'how a month’s bill is paid',
    on: `wallet/monthDetail?dedId=${waiting.dedId}`,
    as: 'topdealer',
    change: wallet + 'updateDealerWalletDeductionTotalStatus',
    read: wallet + 'queryDeductionTotalInfo',
    begin: () => tap('确认月结账单'),
    async correct() {
      await tap('确认月结账单')
      await choose('抵扣货款')
    },
    send: () => tap('确定'),
    stands: '现金支付',
  },
])('$what is corrected after a lost answer', async row => {
  const { on, as = 'provider', change, read, begin, correct, send, sendAgain = send, stands } = row
  const practice = await openApp(`/cloud/pages/${on}`, as)
  await begin()
  practice.loseAnswer(change, read)
  await send()
  await says('网络异常，提交结果未知')
  practice.restore()
  await correct()
  await sendAgain()
  await says('记录已有变化，请核对')
  if (stands) await says(stands)
  expect(practice.sent(change)).toHaveLength(1)
})

test('a rescue that was cancelled on the road, unnoticed, is cancelled for the same reason in the list', async () => {
  const practice = await openApp('/cloud/pages/rescueList/rescueList?mini=1', 'provider')
  await page.getByRole('tab', { name: '救援中' }).click()
  const card = page.getByRole('article').filter({ hasText: '3025800160' })
  const cancel = async () => {
    await page.getByText('道路封闭，无法到达').click()
    await tap('确定')
  }
  await card.getByRole('button', { name: '已达到' }).click()
  await tap('取消救援')
  const reads = ['queryDistributeOrderDetailMini', 'queryTradeDistributeListForCPICMini'].map(name => jobs + name)
  practice.loseAnswer(jobs + 'dealerRefusedOrder', ...reads)
  await cancel()
  await says('网络异常，提交结果未知')
  goBack()
  await card.getByRole('button', { name: '取消救援' }).click()
  practice.restore()
  await cancel()
  await says('上次提交已成功，请核对')
  expect(practice.sent(jobs + 'dealerRefusedOrder')).toHaveLength(1)
})
