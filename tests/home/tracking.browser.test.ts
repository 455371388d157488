/*
 * Runs the manager's job list and refund list in a browser against a practice backend whose
 * replies a test can replace. A test opens the app with the standard data, or first starts a
 * practice and overrides an endpoint in it, and then taps through the page. It checks both sides:
 * the text of the rows and the requests that the practice recorded. An override has to stand
 * before openApp, because the list asks for its first page on opening.
 */
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { globalData } from '@/app/globalData'
import { goBack, topPage } from '@/app/stack'
import { webAddress } from '@/common/requests/webPage'
import { startPractice } from '../../practice'
import { no, ok, timeText } from '../../practice/replies'
import { isOn, openApp, reloadApp, says, tap } from '../app'

const jobs = 'battery dealerService/queryYwjlTraderOrderList'
const refunds = 'battery dealerService/queryYwjlTraderOrderRefundList'

const rows = page.getByRole('article')

async function searchFor(text: string) {
  await page.getByPlaceholder('可按门店/订单号').fill(text)
  await tap('搜索')
}

test('a manager finds a job by state, channel and shop, and reads it', async () => {
  const practice = await openApp('/home/pages/distribution', 'manager')
  await expect.element(rows.first()).toHaveTextContent('待接单')
  await page.getByRole('tab', { name: '待配送' }).click()
  await tap('渠道')
  await tap('KA')
  await searchFor('武汉骏途')
  // Without first() the locator must match exactly one row, so this also shows that state, channel
  // and shop together leave a single job.
  await expect.element(rows).toHaveTextContent(/待配送平安好车主3025\d+8871复制下单时间 .+已派单0.78小时/)
  const day = timeText(Date.now() - 90 * 86_400_000).slice(0, 10)
  // The last request must carry all the filters at once, and toEqual fails on an additional field
  // too. addTime is midnight of the day 90 days back.
  expect(practice.sent(jobs).at(-1)).toEqual({
    page: '1',
    limit: '10',
    managerUserId: globalData.loginReply!.user!.userId,
    storeChannel: 'KA',
    orderInfo: '武汉骏途',
    csType: '',
    addTime: `${day} 00:00:00`,
    type: '2',
  })

  // Nothing is chosen again after the reload, so the single row shows that the filters were kept.
  await reloadApp()
  await expect.element(rows).toHaveTextContent('平安好车主')

  const copied = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  await tap('复制')
  await says('复制成功')
  expect(copied.mock.lastCall![0]).toMatch(/^3025/)

  // Whoever holds the job has buttons there; the manager has none.
  await tap('查看详情')
  await isOn('cloud/pages/DistributionList/Distrlidet')
  await expect.element(page.getByText(/^订单：3025/).first()).toBeVisible()
  expect(topPage()!.query.distribution).toBe('2')
  await expect.element(page.getByRole('button', { name: /配送|转单|派单/ })).not.toBeInTheDocument()
  goBack()
  await expect.element(rows).toHaveTextContent('平安好车主')
})

test('what each job says of its state and its hours', async () => {
  const practice = startPractice()
  const job = (d_id: string, more: object) => ({ d_id, d_company_name: d_id, order_no: 'VD' + d_id, ...more })
  // From 08:00:00 to 09:30:58 are 5458 seconds, or 1.516 hours. The row must say 1.51, so the
  // hours are cut off, not rounded.
  const finished = { d_add_time: '2024-05-06 08:00:00', d_install_finish_time: '2024-05-06 09:30:58' }
  practice.override(jobs, () =>
    ok([
      job('done', { d_status: 80, order_status: '0', ...finished }),
      job('held', { d_status: '60', d_process_status: '2', order_status: '20', d_add_time: null }),
      job('closed', { d_status: '60', d_process_status: '2', order_status: '50' }),
      job('none', { d_status: '70', order_status: '20' }),
    ]),
  )
  await openApp('/home/pages/distribution', 'manager', practice)
  await expect.element(rows.nth(0)).toHaveTextContent(/^done服务完成网单VDdone复制下单时间 ?时效1.51小时联系/)
  await expect.element(rows.nth(1)).toHaveTextContent(/^held已挂起网单VDheld复制下单时间 ?联系/)
  // This job has the same d_status and d_process_status as the held one; its order_status of 50
  // takes precedence over them.
  await expect.element(rows.nth(2)).toHaveTextContent(/^closed交易关闭/)
  await expect.element(rows.nth(3)).toHaveTextContent(/^none网单/)
})

test('the answer to the latest question counts, and a refused page can be asked for again', async () => {
  const practice = startPractice()
  let release = () => {}
  // The executor runs at once, so release already resolves this promise when the test calls it.
  const slowly = new Promise<void>(resolve => (release = resolve))
  practice.override(jobs, async (request, next) => {
    if (request.fields.type === '2') await slowly
    if (request.fields.page === '2') return no('系统繁忙')
    return next()
  })
  await openApp('/home/pages/distribution', 'manager', practice)
  await page.getByRole('tab', { name: '待配送' }).click()
  await page.getByRole('tab', { name: '已完成' }).click()
  await expect.element(rows.first()).toHaveTextContent('服务完成')
  release()
  // The late answer for 待配送 needs time to arrive. Checked at once, the row would pass before that
  // answer could overwrite it.
  await new Promise(resolve => setTimeout(resolve, 100))
  await expect.element(rows.first()).toHaveTextContent('服务完成')

  await page.getByRole('tab', { name: '全部' }).click()
  await expect.poll(() => rows.elements().length).toBe(10)
  rows.last().element().scrollIntoView()
  await says('系统繁忙，点此重试')
  practice.restore(jobs)
  await tap('系统繁忙，点此重试')
  await expect.poll(() => rows.elements().length).toBeGreaterThan(10)
})

test('a manager follows the refunds of the dealers', async () => {
  const practice = startPractice()
  const refund = (d_id: string, refund_status: string, refund_type: string) => ({
    d_id,
    d_company_name: '武汉骏途',
    refund_no: 'TH' + d_id,
    refund_status,
    refund_type,
  })
  practice.override(refunds, () =>
    ok([refund('1&2', '10', '1'), refund('3', '10', '2'), refund('3', '20', '2'), refund('5', '30', '1')]),
  )
  await openApp('/home/pages/afterSaleOrder', 'manager', practice)
  const states = ['待退款', '待退货', '待退款', '已完成']
  for (const [at, state] of states.entries()) await expect.element(rows.nth(at)).toHaveTextContent(state)
  // Two of them are refunds of one job.
  await says('没有更多了')
  // Four rows are fewer than a page of ten, so the list must not ask for a second page.
  expect(practice.sent(refunds)).toHaveLength(1)
  expect(rows.elements()).toHaveLength(4)

  practice.refuse(refunds, '系统繁忙')
  await searchFor('TH1')
  await says('系统繁忙')
  expect(rows.elements()).toHaveLength(4)
  practice.override(refunds, () => ok([refund('1&2', '10', '1')]))
  await tap('系统繁忙，点此重试')
  // The retry has to repeat the search that failed, not the plain list.
  expect(practice.sent(refunds).at(-1)).toMatchObject({ orderInfo: 'TH1' })

  await rows.first().getByRole('button', { name: '查看详情' }).click()
  await isOn('home/pages/webView')
  // The & in the id must arrive as %26; unescaped it would end the parameter after dId=1.
  expect(webAddress.get()).toBe(`${location.origin}/order/app/delivery/delivery.c.sh.jxs.detail.jsp?dId=1%262`)
})
