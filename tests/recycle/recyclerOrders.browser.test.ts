/*
 * Drives the order lists and the order detail in a browser, as dealer and as recycler, against a
 * practice world with sample orders. Each test acts through the page, then checks three things:
 * what the user is told, which requests went out, and what the world now holds. Faults are set on
 * the practice object before the tap that should meet them. Handing the same practice object to
 * openApp again keeps the world while the user changes, which is how one side sees what the other
 * has done.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { openPage, stack, topPage } from '@/app/stack'
import { files } from '@/platform/files'
import { NetworkError } from '@/platform/http'
import { startPractice } from '../../practice'
import { ok, type Practice } from '../../practice/practice'
import { recyclerCompanies, recyclerIds } from '../../practice/recyclers/parties'
import { sampleRecyclerOrders as samples } from '../../practice/recyclers/samples'
import { button, correctAfterLostAnswer, isOn, openApp, reloadApp, says, tap } from '../app'

const pages = '/recycle/pages/tabBar/recycleOrder'
const [home, dealerHome, detail] = [
  `${pages}/recycleOrder`,
  `${pages}/recycleOrderJxs`,
  `${pages}/orderDetail`,
] as const
const orders = 'sale couponService/querySaleDealerBatteryRecyclerOrderList'
const oneOrder = 'sale couponService/querySaleDealerBatteryRecyclerOrderDetail'
const update = 'sale couponService/updateSaleDealerBatteryRecyclerOrderInfo'
const credit = 'sale couponService/querySaleDealerRecyclerCenterInfo'
const sendCode = 'battery loginService/getVerifyCode'

const cards = page.getByRole('article')
const countsCards = (count: number) => expect.poll(() => cards.elements().length).toBe(count)
const toTab = (name: string) => page.getByRole('tab', { name, exact: true }).click()
const reason = page.getByPlaceholder('请最多输入255个字符')
const code = page.getByPlaceholder('请输入验证码')
const sheetCloses = () => expect.element(page.getByRole('dialog'), { timeout: 5000 }).not.toBeInTheDocument()
/**
 * Succeeds at once when the text is missing, even on a page that is still loading. Call it after a
 * check that proves the content has arrived.
 */
const lacks = (text: string) => expect.element(page.getByText(text)).not.toBeInTheDocument()
/**
 * Hands out the world's own record, not a copy: a test can assign to it to change the order behind
 * the page's back.
 */
const orderOf = ({ world }: Practice, id: string) => world.recyclerOrders.get(id)!.order
const creditLeft = ({ world }: Practice) => world.authorisations.get(recyclerIds.recycler)!.credit
const reviewer = { dealerId: recyclerCompanies.dealer, userTrueName: '黎楚天' }

afterEach(() => void vi.restoreAllMocks())

test('the dealer passes an order with an SMS code, the factory pays, and the recycler saves the voucher', async () => {
  const practice = await openApp(dealerHome, 'dealer')
  await countsCards(10)
  expect(practice.sent(orders)[0]).toMatchObject({ dealerId: reviewer.dealerId, brStatus: '2123', contactInfo: '' })
  await toTab('待审核')
  await countsCards(3)
  await toTab('全部')
  await countsCards(10)
  await button('审核').first().click()
  await says('订单审核')
  await says('订单已提交，等待您的审核!')
  await says('可用额度为：￥20000.00')
  await says('4.50元/片极')

  await tap('审核通过')
  // The refusal stays in force until restore is called, so the second request for a code would
  // fail too without it.
  practice.refuse(sendCode, '发送过于频繁')
  await tap('获取验证码')
  await says('发送过于频繁')
  practice.restore()
  await tap('获取验证码')
  // After a successful request the button turns into a countdown, a number followed by s, and
  // cannot be pressed meanwhile.
  await expect.element(page.getByRole('button', { name: /^\d+s$/ })).toBeDisabled()
  expect(practice.sent(sendCode).at(-1)).toEqual({ type: 'battery_verifyCode_review', mobile: '13800000102' })
  // No code has been typed yet. The failed attempt must leave the sheet open and the code that was
  // sent valid, since both are used next.
  await tap('确定')
  await says('验证码错误')
  const verifyCode = practice.world.codes.get('13800000102')!
  await code.fill(verifyCode)
  await tap('确定')
  await says('操作成功')
  await isOn(dealerHome)
  // What is left to review, whatever the list has shown before.
  await countsCards(2)
  // The whole request is compared. A pass carries operationType and verifyCode, which the request
  // for a refusal further down does not have.
  expect(practice.sent(update).at(-1)).toEqual({
    type: 'pass',
    orderId: samples.toReview,
    ...reviewer,
    reason: '',
    operationType: 'xcx',
    verifyCode,
  })
  // The detail page must be gone from the stack after the review, not left beneath or above the
  // list.
  expect(stack).toHaveLength(1)
  openPage(detail, { type: 'jxs', orderId: samples.toReview })
  await says('待工厂支付中')
  await lacks('审核通过')

  await openApp(`${detail}?orderId=${samples.toReview}`, 'recycler', practice)
  await says('待工厂支付中，支付后会给您和终端商发送短信通知')
  await says('自付：￥1005.50')
  await lacks('查看凭证图片')
  // The factory's payment happens outside the app, so the open detail is reloaded to read the
  // order again.
  await practice.answer(new Request(`${location.origin}/practice/factoryPays?orderId=${samples.toReview}`))
  await reloadApp()
  await says('订单已完成')
  await says('完成时间：')
  await lacks('取消订单')
  await tap('查看凭证图片')
  await isOn(`${pages}/sharePhoto`)

  // The three answers are used up in this order by the three rounds of the loop: a lost
  // connection, a JSON body where a picture was expected, and a real picture. The second arrives
  // without an error, so the page has to look at the type of the content. Saving is replaced so
  // that no file is written, and it must be reached in the third round alone.
  const load = vi.spyOn(files, 'load').mockRejectedValueOnce(new NetworkError('voucher'))
  const save = vi.spyOn(files, 'save').mockImplementation(() => {})
  load.mockResolvedValueOnce(new Blob(['{}'], { type: 'application/json' }))
  load.mockResolvedValueOnce(new Blob(['picture'], { type: 'image/png' }))
  for (const outcome of ['网络异常', '保存失败', '保存成功']) {
    await tap('保存图片')
    await says('确定保存到相册吗')
    await tap('确定')
    await says(outcome)
  }
  expect(load.mock.lastCall?.[0]).toMatch(/\/battery\/upload\/pay\/voucher\.svg$/)
  expect(save).toHaveBeenCalledOnce()
})

test('a refusal keeps its reason through a lost request and a reload, and the recycler reads it', async () => {
  const practice = await openApp(`${detail}?type=jxs&orderId=${samples.toReview}`, 'dealer')
  // Eight characters seven times make 56, enough to bring up the hint about 50. The text is still
  // sent and shown in full.
  const long = '重量与磅单不符。'.repeat(7)
  await tap('审核不通过')
  await reason.fill(long)
  await says('最多输入50个字符')
  // Here the request itself is lost, so the order stays in state 1. The later loseAnswer differs:
  // the review takes effect and just the answer is missing, which the page must find out and
  // report as success.
  practice.lose(update)
  await tap('确定')
  await says('网络异常，提交结果未知')
  expect(orderOf(practice, samples.toReview).brStatus).toBe(1)

  await reloadApp()
  await tap('审核不通过')
  await expect.element(reason).toHaveValue(long)
  practice.loseAnswer(update)
  await tap('确定')
  await says('操作成功')
  await isOn(dealerHome)
  expect(topPage()?.query).toEqual({ fromAudit: 'true' })
  expect(practice.sent(update).at(-1)).toEqual({ type: 'nopass', orderId: samples.toReview, ...reviewer, reason: long })
  // The dealer sees 20000.00 of credit for this sample order in the first test; refusing it
  // releases the 5000 of its factory part.
  expect(creditLeft(practice)).toBe(25000)
  openPage(detail, { type: 'jxs', orderId: samples.toReview })
  await says(`审核不通过原因：${long}`)

  await openApp(home, 'recycler', practice)
  await toTab('不通过/取消')
  await countsCards(3)
  await cards.first().getByRole('heading').click()
  await says(`抱歉审核未通过，原因：${long}`)
})

test('nothing is passed that the recycler has cancelled meanwhile', async () => {
  const practice = await openApp(`${detail}?type=jxs&orderId=${samples.toReview}`, 'dealer')
  await tap('审核通过')
  await code.fill('888888')
  // Changes the order after the page has loaded it, so the page still offers the review.
  // Confirming must notice the new state before anything is sent, hence the empty list of update
  // requests at the end.
  orderOf(practice, samples.toReview).brStatus = -1
  await tap('确定')
  await says('记录已有变化，请核对')
  await sheetCloses()
  await says('已取消')
  await lacks('审核通过')
  expect(practice.sent(update)).toEqual([])
})

test('an order without a factory part is passed once, with a reason that was typed before', async () => {
  const practice = await openApp(`${detail}?type=jxs&orderId=${samples.selfPaid}`, 'dealer')
  await says('武汉硚口支行-古田分理处')
  await lacks('代付(')
  await tap('审核不通过')
  await reason.fill('再核对一下')
  await tap('取消')
  await sheetCloses()
  await tap('审核通过')
  await code.fill('888888')
  practice.loseAnswer(update)
  await tap('确定')
  // The confirm button may still be there when success is reported. If so it is clicked again, and
  // this must not send a second review. The semicolon in front keeps the bracket from being read
  // as a call on the line before.
  await says('操作成功')
  ;(button('确定').query() as HTMLElement | null)?.click()
  await isOn(dealerHome)
  // Matching against an array also fixes its length, so this proves a single request. The reason
  // typed for the abandoned refusal goes along with the pass.
  expect(practice.sent(update)).toMatchObject([{ type: 'pass', reason: '再核对一下' }])
  // With nothing for a factory to pay, the order skips state 2 and is complete at once.
  expect(orderOf(practice, samples.selfPaid).brStatus).toBe(3)
})

test('the recycler cancels from the list; a reason belongs to its order', async () => {
  const practice = await openApp(home, 'recycler')
  await countsCards(10)
  expect(practice.sent(orders)).toEqual([
    { batteryUserId: recyclerIds.recycler, brStatus: '0', supplierInfo: '', page: '1', limit: '10' },
  ])
  expect(button('取消订单').elements()).toHaveLength(3)
  const cancel = (at: number) => button('取消订单').nth(at).click()
  async function dismiss() {
    await tap('取消')
    await sheetCloses()
  }

  await cancel(0)
  await countsCards(3)
  await reason.fill('终端不卖了')
  await dismiss()
  await countsCards(10)
  // Opening the same order again brings its reason back, while the third one starts empty. A
  // reason shared between orders would end up on the wrong one.
  await cancel(0)
  await expect.element(reason).toHaveValue('终端不卖了')
  await dismiss()
  await cancel(2)
  await expect.element(reason).toHaveValue('')

  // A refused cancel leaves the sheet open, so after the restore the same button can simply be
  // tapped again.
  practice.refuse(update, '工厂正在付款')
  await tap('确定')
  await says('工厂正在付款')
  practice.restore()
  await tap('确定')
  await says('订单取消成功')
  await sheetCloses()
  await expect.element(cards.nth(2)).toHaveTextContent('已取消')
  // The type is spelled this way in the request itself, so the spelling must be kept.
  expect(practice.sent(update).at(-1)).toEqual({
    type: 'cancle',
    orderId: samples.toPay,
    batteryUserId: recyclerIds.recycler,
    reason: '',
  })
  // The 4175 above 20000 are the factory part of the cancelled order.
  expect(creditLeft(practice)).toBe(24175)
})

// The first cancel takes effect but its answer is lost, and the user then confirms again with the
// second column as the reason. If it equals the stored reason, the cancel counts as done; if not,
// the page shows the order with the reason that was stored. The last column holds functions
// because no page is open yet when the table is built.
test.each([
  ['the same reason', '下错了', '订单取消成功', () => isOn(home)],
  ['another reason', '下错单了', '记录已有变化，请核对', () => says('您已取消订单，取消原因：下错了')],
])('a cancel from the detail that has arrived is not sent again: with %s', async (_which, typed, told, follows) => {
  const practice = await openApp(`${detail}?orderId=${samples.toPay}`, 'recycler')
  await tap('取消订单')
  await reason.fill('下错了')
  await correctAfterLostAnswer(
    practice,
    [update, oneOrder],
    () => tap('确定'),
    () => reason.fill(typed),
  )
  await says(told)
  await follows()
  expect(practice.sent(update)).toHaveLength(1)
})

test('leaving the search field searches, and does not swallow the tap that left it', async () => {
  const practice = await openApp(home, 'recycler')
  await countsCards(10)
  await toTab('已完成')
  await reloadApp()
  await expect.element(page.getByRole('tab', { name: '已完成' })).toHaveAttribute('aria-selected', 'true')
  await toTab('全部')
  await countsCards(10)
  // Marks how many list requests have gone out so far; the final check looks just at the ones
  // after it.
  const asked = practice.sent(orders).length
  const search = page.getByRole('searchbox')
  await search.fill(samples.paid)
  expect(practice.sent(orders)).toHaveLength(asked)
  await userEvent.keyboard('{Enter}')
  await countsCards(1)
  // No Enter this time: the tap on the card takes the focus away, which must start the search and
  // still open the detail. The two expected search texts also show that neither search is sent
  // twice.
  await search.fill('硚口')
  await says('已完成')
  await cards.first().getByRole('heading').click()
  await isOn(detail)
  expect(
    practice
      .sent(orders)
      .slice(asked)
      .map(fields => fields.supplierInfo),
  ).toEqual([samples.paid, '硚口'])
})

test('a credit that could not be read is not shown as 0; an order may come without its payment', async () => {
  // Created before the app opens, because the faults must be in place for the page's very first
  // requests.
  const practice = startPractice()
  practice.lose(credit)
  practice.override(oneOrder, () => ok({ order: orderOf(practice, samples.toReview), goodsList: '', payInfo: null }))
  await openApp(`${detail}?type=jxs&orderId=${samples.toReview}`, 'dealer', practice)
  await says('可用额度为：--')
  await says('待支付')
  await lacks('银行账号')
  // An empty credit is an answer and reads as 0.00, whereas a failed request shows dashes. The
  // override also replaces the loss set above, so the retry gets through.
  practice.override(credit, () => ok({ creditCanUse: '' }))
  await tap('重试')
  await says('可用额度为：￥0.00')
})
