/*
 * Checks that a second submission is not sent blindly while the fate of the first is unknown. Each
 * case names an account, a page, an endpoint and a way to fill the form; the one test at the end
 * runs them all. It holds the first request back, corrects the form, declines the question and
 * then lets the first request arrive.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { companies } from '../../practice/oldBatteries/units'
import { openApp, says, tap } from '../app'

interface SlowChange {
  account: string
  address: string
  handOver?: Record<string, unknown>
  endpoint: string
  /** Fills the form with one of two values. */
  enter(value: 'first' | 'corrected'): Promise<unknown>
  button: string
}

const changes: Record<string, SlowChange> = {
  'a credit line, which would end at the first amount': {
    account: 'provider',
    address: '/recycle/pages/JZZYDhsed/setLimit?type=1',
    handOver: { authInfoZDS: { record_id: companies.outlet } },
    endpoint: 'battery userCreditLine/updateUserCreditLine',
    // If the held request came last, the line would stand at 6000 although 600 was meant.
    enter: value => page.getByLabelText('授权额度(元）').fill(value === 'first' ? '6000' : '600'),
    button: '保存',
  },
  'a price, which the late first one would overwrite': {
    account: 'plant',
    address: '/recycle/pages/tabBar/batteryRecycle/batteryRecycleFactory',
    endpoint: 'battery BaseRecordInfoService/udpateRecordPrice',
    async enter(value) {
      // The form is still open after the failed try, so it is opened for the first value alone.
      if (value === 'first') await tap('修改单价')
      await page.getByPlaceholder('请输入单价').fill(value === 'first' ? '9300' : '9100')
    },
    button: '确认修改',
  },
  'a staff member, who would stand in the list twice': {
    account: 'topdealer',
    address: '/cloud/pages/personalList/storeStaff?type=add',
    endpoint: 'order dealer.frame.dealer/addNetworkUser',
    async enter(value) {
      await page.getByPlaceholder('请输入姓名').fill('程小东')
      await page.getByPlaceholder('请输入手机号').fill(value === 'first' ? '13800000159' : '13800000195')
    },
    button: '保存',
  },
}

test.each(Object.entries(changes))('%s: a backend slower than the app waits is asked about', async (_what, change) => {
  const { account, address, handOver, endpoint, enter, button } = change
  const practice = await openApp(address, account, undefined, handOver)
  await enter('first')
  // Set before the tap, so that the request is caught. It reaches the backend when arrive is
  // called.
  const arrive = practice.late(endpoint)
  await tap(button)
  await says('网络异常，提交结果未知')
  // From here on requests get through again, so it is the question that stops the second one.
  practice.restore()
  await enter('corrected')
  await tap(button)
  await says(/^上次提交的结果未知，再次提交可能重复或被其覆盖/)
  await page.getByRole('alertdialog').getByRole('button', { name: '取消' }).click()
  await arrive()
  expect(practice.sent(endpoint)).toHaveLength(1)
})
