import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import { choosePopUps } from '../../practice/network/popUps'
import { userByAccount } from '../../practice/users'
import { button, choose, isOn, openApp, openBox, pullDown, says, tap } from '../app'

const bill = 'order dealer.wallet.service/queryDeductionTotalInfo'
const confirmation = 'order dealer.wallet.service/updateDealerWalletDeductionTotalStatus'
const months = 'order settleAccount.dealer.service/queryYearMonthList'
const orders = 'order settleAccount.dealer.service/queryYearMonthOrderList'

const home = '/home/pages/newHome'

test.each([
  [
    'topdealer',
    ['还货结算', '还货配送单', '奖罚明细', '配送结算', '财务对账单', '考核奖罚', '冲账账单'],
    '/cloud/pages/wallet/index',
  ],
  ['provider', ['还货结算', '奖罚明细', '财务对账单', '配送结算'], '/cloud/pages/psH5/distributionSettlement'],
])('%s finds its money pages', async (account, titles, settlement) => {
  const practice = startPractice()
  choosePopUps(practice.world, userByAccount(practice.world, account)!, { first: 'none', second: 'none' })
  await openApp(home, account, practice)
  await openBox('网单', '结算对账')
  await isOn('/cloud/pages/psH5/index')
  await expect.element(button('还货结算')).toBeVisible()
  const tiles = document.querySelectorAll<HTMLElement>('.page.top button.card')
  expect([...tiles].map(tile => tile.innerText.trim())).toEqual(titles)
  await tap('配送结算')
  await isOn(settlement)
})

/** The bill that waits for the dealer. */
function waiting() {
  const practice = startPractice()
  const found = [...practice.world.bills.values()].find(({ dtStatus }) => dtStatus === '2')!
  return { practice, found, address: `/cloud/pages/wallet/monthDetail?dedId=${found.dedId}` }
}

async function confirm(way?: string) {
  await tap('确认月结账单')
  if (way) await page.getByRole('radio', { name: way }).click()
  await page.getByRole('dialog').getByRole('button', { name: '确定', exact: true }).click()
}

test('a dealer confirms its bill, once', async () => {
  const { practice, found } = waiting()
  await openApp('/cloud/pages/wallet/index', 'topdealer', practice)
  await page.getByText(`${found.dedTime}结算账单`).click()
  await isOn('/cloud/pages/wallet/monthDetail')

  await tap('确认月结账单')
  await expect.element(page.getByRole('radio', { name: '现金结算' })).toBeChecked()
  await says(`${found.dedTime}结算账单 ￥907.75`)
  await tap('取消')
  expect(practice.sent(confirmation)).toEqual([])

  practice.refuse(confirmation, '结算金额有误，请联系客服')
  await confirm()
  await says('结算金额有误，请联系客服')
  await expect.element(button('确认月结账单')).toBeEnabled()

  practice.lose(confirmation)
  await confirm()
  await says('网络异常，提交结果未知')
  await expect.element(button('确认月结账单')).toBeEnabled()
  expect(found.dtStatus).toBe('2')

  practice.loseAnswer(confirmation)
  await confirm('抵扣货款')
  await says('待结算')
  await says('抵扣货款')
  await expect.element(button('确认月结账单')).not.toBeInTheDocument()
  await expect.element(button('下载结算单')).toBeEnabled()
  expect(practice.sent(confirmation)).toHaveLength(3)
  const { dedId, dtId, dealerId } = found
  expect(practice.sent(confirmation).at(-1)).toMatchObject({
    type: 3,
    payType: '1',
    dealerId,
    dedId,
    dtIdArray: [dtId],
  })

  // The lists tell it too.
  const row = () => page.getByRole('button', { name: found.dedTime })
  await tap('返回')
  await expect.element(row()).toHaveTextContent('待结算')
  await tap('全部')
  await isOn('/cloud/pages/wallet/monthList')
  await expect.element(row()).toHaveTextContent('待结算')
})

test('a bill that was confirmed elsewhere keeps its way of payment', async () => {
  const { practice, found, address } = waiting()
  await openApp(address, 'topdealer', practice)
  await expect.element(button('确认月结账单')).toBeVisible()
  Object.assign(found, { dtStatus: '3', payType: '1' })
  await confirm('现金结算')
  await says('记录已有变化，请核对')
  await says('待结算')
  await says('抵扣货款')
  expect(practice.sent(confirmation)).toEqual([])
})

test('a dealer agrees to the amount that it has seen', async () => {
  const { practice, found, address } = waiting()
  await openApp(address, 'topdealer', practice)
  await expect.element(button('确认月结账单')).toBeVisible()
  const order = [...practice.world.settlements.values()].find(({ dedId }) => dedId === found.dedId)!
  order.amount -= 1000
  await confirm()
  await says('记录已有变化，请核对')
  expect(practice.sent(confirmation)).toEqual([])
  await confirm()
  await says('待结算')
})

test('a bill that cannot be read again after its confirmation takes no second one', async () => {
  const { practice, address } = waiting()
  await openApp(address, 'topdealer', practice)
  await expect.element(button('确认月结账单')).toBeVisible()
  practice.override(confirmation, (_, next) => {
    practice.lose(bill)
    return next()
  })
  await confirm()
  await expect.element(button('确认月结账单')).not.toBeInTheDocument()
  await says('待结算')
  await says('现金支付')
  expect(practice.sent(confirmation)).toHaveLength(1)
})

test('the total follows its months when the list is refreshed', async () => {
  const practice = await openApp('/cloud/pages/wallet/orderList', 'topdealer')
  const total = () => document.querySelector('.page.top footer')?.textContent
  await expect.poll(total).toMatch(/^总计/)
  const order = practice.world.settlements.get('710101')!
  const before = total()
  order.amount += 1000
  pullDown()
  await expect.poll(total).not.toBe(before)
})

test('months follow the filters, and lead to their orders', async () => {
  const practice = await openApp('/cloud/pages/wallet/index', 'topdealer')
  await page.getByRole('button', { name: '配送完成未结算' }).click()
  await isOn('/cloud/pages/wallet/orderList')
  await expect.element(page.getByText('总计')).toBeVisible()
  const unfiltered = { noFinish: '', orderType: '', payType: '', hasSettlement: 'pswcwjs' }
  expect(practice.sent(months)).toMatchObject([{ ...unfiltered, finishNoSettlement: '3' }])

  await choose('配送完成未结算', '已结算')
  for (const type of ['全部', '订单']) await choose('单据类型', type)
  const paid = [...practice.world.bills.values()].find(({ dtStatus }) => dtStatus === '4')!
  // The mark of the settled ones reaches the orders alone.
  await expect
    .poll(() => practice.sent(months).at(-1))
    .toMatchObject({ ...unfiltered, finishNoSettlement: '', orderType: '1' })

  practice.refuse(orders, '结算系统维护中')
  await tap(paid.dedTime)
  await says('结算系统维护中')
  practice.restore()
  await page.getByRole('button', { name: /重试/ }).click()
  const row = page.getByRole('article').filter({ hasText: '订单号' }).first()
  await expect.element(row).toHaveTextContent('已结算')
  expect(practice.sent(orders).at(-1)).toMatchObject({ hasSettlement: '4', orderType: '1', pageNo: 1, pageSize: 10 })
  await row.click()
  await isOn('/cloud/pages/wallet/orderDetail')
  await says('配送成功')
})
