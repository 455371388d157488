import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import type { World } from '../../practice/practice'
import { button, openApp, reloadApp, says, tap } from '../app'

const jobs = 'order distribute.frame.service/'
const move = (dId: string, to: object) => (world: World) =>
  void Object.assign(world.jobs.get(dId)!.detail.tradeDistributeInfo, to)
const assigned = { dStatus: '50', dTransferStatus: '2', dDistributeUserId: '600102' }
const inspection = page.getByRole('article').filter({ hasText: 'ZJ600101' })

test.each([
  {
    on: 'DistributionList/staffList?dealerid=500101&dId=700101&dStatus=0',
    step: page.getByRole('button', { name: /^陈建波/ }),
    change: jobs + 'dealerDistributeOrder',
    meanwhile: move('700101', assigned),
  },
  {
    on: 'DistributionList/selectZDS?dealerId=500101&orderId=1700103&dId=700103&dStatus=0',
    step: page.getByRole('button', { name: /^宜昌众联/ }),
    change: 'order order.base.service/doTradeDistribute',
    meanwhile: move('700103', assigned),
  },
  {
    on: 'rescueList/rescueDet?dId=800150',
    step: button('拒绝救援'),
    change: jobs + 'dealerRefusedOrder',
    meanwhile: move('800150', { dStatus: '60' }),
  },
  {
    on: 'afterSale/index',
    step: page.getByRole('article').filter({ hasText: 'TH900101' }).getByRole('button', { name: '退货成功' }),
    change: jobs + 'deliverFinishDistributeRefundOrder',
    meanwhile: move('900101', { dStatus: '80' }),
  },
  {
    on: 'QualityISheet/QISlist',
    step: inspection.getByRole('button', { name: '拒单' }),
    change: 'order order.base.service/refuseTradeQuality',
    meanwhile: ({ inspections }: World) => void (inspections.get('600101')!.qualityStatus = '3'),
  },
])(
  'a colleague was quicker on $on: nothing goes out, and the page follows',
  async ({ on, step, change, meanwhile }) => {
    const practice = await openApp(`/cloud/pages/${on}`, 'provider')
    await expect.element(step).toBeVisible()
    meanwhile(practice.world)
    await step.click()
    await tap('确定')
    await says('记录已有变化，请核对')
    await expect.element(step).not.toBeInTheDocument()
    expect(practice.sent(change)).toEqual([])
  },
)

test('an assignment by a colleague stands, though the job could not be read and the page was loaded anew', async () => {
  const practice = startPractice()
  practice.lose(jobs + 'queryDistributeOrderDetailMini')
  await openApp('/cloud/pages/DistributionList/staffList?dealerid=500101&dId=700101&dStatus=0', 'provider', practice)
  const person = page.getByRole('button', { name: /^陈建波/ })
  await expect.element(person).toBeVisible()
  move('700101', assigned)(practice.world)
  practice.restore()
  await reloadApp()
  await person.click()
  await tap('确定')
  await says('记录已有变化，请核对')
  expect(practice.sent(jobs + 'dealerDistributeOrder')).toEqual([])
})
