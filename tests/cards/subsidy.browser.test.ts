import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { goBack, topPage } from '@/app/stack'
import { sampleOrders } from '../../practice/oldBatteries/samples'
import { isOn, openApp, says, tap } from '../app'

const call = (operation: string) => `battery outOrderAppController/${operation}`
const orders = call('queryZDSWarrantyActList')
const rows = () => page.getByRole('button', { name: /^订单号/ })
const detail = '/recycle/pages/batterySale/saleOrderDetail'

test('a shop finds the order that waits for it, and opens it without the confirmation', async () => {
  const practice = await openApp('/zbkhd/pages/indexZDS', 'shop')
  await expect.element(page.getByText('您还有')).toHaveTextContent(/^您还有\d+张质保卡可参与此活动哦！$/)
  await page.getByRole('tab', { name: '待确认' }).click()
  await expect.poll(() => rows().elements().length).toBe(1)
  await expect.element(rows()).toHaveTextContent(sampleOrders.received)
  expect(practice.sent(orders).at(-1)).toEqual({ userId: '100201', page: '1', limit: '10', outStatus: '15' })

  await rows().click()
  await isOn(detail)
  expect(topPage()!.query).toEqual({ outId: sampleOrders.received, nochange: '1' })
  goBack()
  await expect.poll(() => practice.sent(orders).length).toBe(3)

  // A tab that could not be read gives way to that of the rows on the screen.
  practice.refuse(orders, '订单服务维护中')
  await page.getByRole('tab', { name: '待入库' }).click()
  await says('订单服务维护中，点此重试')
  await expect.element(page.getByRole('tab', { name: '待确认' })).toHaveAttribute('aria-selected', 'true')
  await expect.element(rows()).toHaveTextContent(sampleOrders.received)
  practice.restore()
  await page.getByRole('tab', { name: '已完成' }).click()
  await expect.element(rows().first()).toHaveTextContent('已完成')
  await rows().first().click()
  await isOn(detail)
  expect(topPage()!.query).not.toHaveProperty('nochange')
})

test('a provider follows the batteries of an order to the factory', async () => {
  await openApp('/zbkhd/pages/indexFWS', 'provider')
  await rows()
    .filter({ hasNotText: /3\s*已出库/ })
    .first()
    .click()
  await isOn('/zbkhd/pages/listFWS')
  await says('已入库订单明细')
  goBack()

  await rows()
    .filter({ hasText: /3\s*已出库/ })
    .click()
  await says('出库中订单明细')
  await rows().filter({ hasText: '绿循再生' }).first().click()
  await isOn('/recycle/pages/transAcc/transAccDet')
})

test("a city's providers never stand under the name of another", async () => {
  const practice = await openApp('/zbkhd/pages/listYWJL?cityId=420100', 'manager')
  const shown = page.getByRole('main')
  await says('武汉骏途蓄电池服务有限公司')
  practice.refuse(call('queryYWLJWarrantyActFWS'), '统计中，请稍后')
  await tap('切换')
  await page.getByRole('dialog').getByRole('button', { name: '宜昌市' }).click()
  await says('统计中，请稍后，点此重试')
  await expect.element(shown).toHaveTextContent(/武汉市.*武汉骏途蓄电池服务有限公司/)

  practice.restore()
  await tap('统计中，请稍后，点此重试')
  await expect.element(shown).toHaveTextContent(/^宜昌市/)
  await expect.element(shown).not.toHaveTextContent('武汉骏途蓄电池服务有限公司')
})
