/*
 * Plays whole orders through the real pages in a browser, against a practice world that stands in
 * for the server. One phone serves both sides: the recycler drafts and sends, logs out, the dealer
 * reviews, logs out, and the recycler reads the result. The helpers below are the legs of that
 * journey, and each relies on the page on which the one before it ended. At the end the tests
 * compare the requests sent and the credit left in the world with what a single order should
 * cause.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { openPage, stack } from '@/app/stack'
import { pressBack } from '@/app/wayOut'
import { dropAccount, keptForm } from '@/recycle/login/session'
import { types } from '../../practice/oldBatteries/catalogue'
import type { Practice } from '../../practice/practice'
import { payingFactories, recyclerIds } from '../../practice/recyclers/parties'
import { practicePassword, recyclingUserByAccount } from '../../practice/users'
import { button, openApp, reloadApp, says, tap } from '../app'
import { afterPause, arrives, field, fillTerminal, pick, row, submitOrder } from './recyclerSteps'

const login = '/recycle/pages/login/login'
const at = (name: string) => `/recycle/pages/tabBar/recycleOrder/${name}`
const submit = 'sale couponService/saveSaleDealerBatteryRecyclerOrderInfo'
const update = 'sale couponService/updateSaleDealerBatteryRecyclerOrderInfo'

/**
 * A locator is looked up anew at each use, so this one constant serves the recycler's list and the
 * dealer's list alike.
 */
const newest = page.getByRole('article').first()
const mobileOf = ({ world }: Practice, account: string) => recyclingUserByAccount(world, account)!.battery.userMobile!
const creditOf = ({ world }: Practice) => world.authorisations.get(recyclerIds.recycler)!.credit

/**
 * The old code is deleted before a new one is requested. The recycler logs in twice in one
 * journey, and a code left from the first time would end the poll at once, before the new one
 * exists.
 */
async function enterSmsCode(practice: Practice, account: string) {
  const { codes } = practice.world
  const mobile = mobileOf(practice, account)
  codes.delete(mobile)
  await tap('获取验证码')
  await expect.poll(() => codes.get(mobile)).toBeDefined()
  await field('请输入验证码').fill(codes.get(mobile)!)
}

async function recyclerLogsIn(practice: Practice) {
  await field('请输入手机号').fill(mobileOf(practice, 'recycler'))
  await enterSmsCode(practice, 'recycler')
  await tap('登录')
  await arrives(at('recycleOrder'))
}

async function logOut() {
  await page.getByText('我的', { exact: true }).last().click()
  await arrives('/recycle/pages/myCenter/myCenter')
  await tap('退出登录')
  await arrives(login)
}

/**
 * Starts and ends on the order page, so calls can follow one another. The amount is typed last and
 * on its own, as it need not equal price times weight.
 */
async function addLine(type: string, price: string, weight: string, amount: string) {
  await tap('+增加回收信息')
  await arrives(at('battertyInfo'))
  await pick('电池类型', type)
  await field('请输入单价').fill(price)
  await field('请输入重量').fill(weight)
  await field('请输入金额').fill(amount)
  await tap('保存')
  await afterPause(1000, at('submitOrder'))
}

/** From the log-in to an order of 5425.30 yuan, 5000 of them a factory's, that is ready to be sent. */
async function draftOrder(practice: Practice) {
  await recyclerLogsIn(practice)
  await tap('新增回收订单')
  await arrives(at('selectEndUser'))
  await row('如未查询到相关终端').click()
  await arrives(at('addEndUser'))
  await fillTerminal()
  await tap('江城银行-武汉江岸支行')
  await arrives(at('addEndUser'))
  await tap('保存')
  await says('保存成功')
  await afterPause(2000, at('selectEndUser'))
  await row('汉阳区小李电瓶行').click()
  await arrives(at('submitOrder'))

  // 8350 × 0.5 is 4175, but 4175.1 is typed. With 1250.2 from the second line the order comes to
  // 5425.30, which shows that the typed amounts are added up. Of that, 5000 go to the factory and
  // 425.30 stay with the recycler.
  await addLine(types.above80, '8350', '0.5', '4175.1')
  await addLine(types.eBike, '6251', '0.2', '1250.2')
  await row('支付方式').click()
  await arrives(at('selPayWay'))
  await pick('代付工厂', payingFactories(practice.world)[0].userName)
  await page.getByLabelText('代付金额').fill('5000')
  await tap('确定')
  await afterPause(1000, at('submitOrder'))
}

/** The recycler sees its order waiting, and hands the phone to the dealer, who opens it. */
async function handToDealer(practice: Practice) {
  await arrives(at('recycleOrder'))
  await expect.element(newest).toHaveTextContent(/汉阳区小李电瓶行\s*待审核.*￥5425.30.*￥5000.00/)
  await logOut()
  await tap('切换密码登录')
  await field('请输入账号').fill(mobileOf(practice, 'dealer'))
  await field('请输入登录密码').fill(practicePassword)
  await tap('登录')
  await arrives(at('recycleOrderJxs'))
  await page.getByRole('tab', { name: '待审核' }).click()
  await newest.getByRole('button', { name: '审核' }).click()
  await arrives(at('orderDetail'))
  await says('汉阳区小李电瓶行')
  await says('武汉江岸支行')
  await says('工厂需代付金额：￥5000.00')
}

/** After the review the recycler takes the phone back, and opens its order. */
async function handBack(practice: Practice, state: string) {
  // Must be called straight after the dealer confirms, while the success message is still on show.
  // The state goes into a regular expression unescaped, so it has to be plain text.
  await says('操作成功')
  await afterPause(1000, at('recycleOrderJxs'))
  await logOut()
  await recyclerLogsIn(practice)
  await expect.element(newest).toHaveTextContent(new RegExp(`汉阳区小李电瓶行\\s*${state}`))
  await newest.getByRole('heading').click()
  await arrives(at('orderDetail'))
}

// Just the two timeout functions are faked; intervals and dates stay real. With shouldAdvanceTime
// the fake clock moves along with the real one, so pending timeouts still fire without being
// pushed.
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true }))
// Real timers return first, so that the wait for the kept form does not run on faked ones. The
// form is removed so that a draft from one test does not turn up in the next.
afterEach(async () => {
  vi.useRealTimers()
  keptForm.remove()
  await keptForm.get()
})

test('recycler and dealer take an order from the log-in to the voucher, on one phone', async () => {
  const practice = await openApp(login)
  const credit = creditOf(practice)
  await draftOrder(practice)
  await submitOrder()
  await arrives(at('submitSuccess'))
  await tap('返回首页')

  await handToDealer(practice)
  await tap('审核通过')
  await enterSmsCode(practice, 'dealer')
  await tap('确定')
  await handBack(practice, '待支付')
  await says('自付：￥425.30')
  await expect.element(button('查看凭证图片')).not.toBeInTheDocument()

  // The order's id is taken from the dealer's review request. The payment is then made directly in
  // the practice world, behind the back of the open page, which is why the test goes back to the
  // list to see the new state.
  const [{ orderId }] = practice.sent(update)
  await practice.answer(new Request(`${location.origin}/practice/factoryPays?orderId=${orderId}`))
  pressBack()
  await arrives(at('recycleOrder'))
  await expect.element(newest).toHaveTextContent('已完成')
  await newest.getByRole('heading').click()
  await tap('查看凭证图片')
  await arrives(at('sharePhoto'))
  const voucher = page.getByRole('img', { name: '支付凭证' }).element() as HTMLImageElement
  expect(voucher.src).toMatch(/\/battery\/upload\/pay\/voucher\.svg$/)
  expect([practice.sent(submit).length, practice.sent(update).length]).toEqual([1, 1])
  // Just the factory's 5000 are taken from the credit, not the full 5425.30.
  expect(creditOf(practice)).toBe(credit - 5000)
})

test('with a reload and lost answers the order is placed once, refused once, and the credit comes back', async () => {
  const practice = await openApp(login)
  const credit = creditOf(practice)
  await draftOrder(practice)
  // The draft has to survive this reload: the order is submitted afterwards without entering
  // anything again.
  await reloadApp()
  // Has to be set before the submit. The order is created although its answer does not arrive, so
  // the recycler is sent to the list to look instead of submitting a second time.
  practice.loseAnswer(submit)
  await submitOrder()
  await says('网络异常，请先查看订单是否已生成')
  await tap('查看回收订单')

  await handToDealer(practice)
  await tap('审核不通过')
  await field('请最多输入255个字符').fill('重量与磅单不符')
  practice.loseAnswer(update)
  await tap('确定')
  await handBack(practice, '审核不通过')
  await says('抱歉审核未通过，原因：重量与磅单不符')
  expect([practice.sent(submit).length, practice.sent(update).length]).toEqual([1, 1])
  // The refusal gives back the 5000 held for the factory's part, so the credit is where it was
  // before the draft.
  expect(creditOf(practice)).toBe(credit)
})

// The voucher page lies under the order detail when the account is dropped, and it must leave the
// stack although it is not the page in view. Paths in the stack have no leading slash, so one is
// added for the comparison.
test('a voucher beneath another page is gone with its account', async () => {
  await openApp(`${at('sharePhoto')}?url=pay/voucher.svg`, 'recycler')
  await says('保存图片')
  openPage('/recycle/pages/tabBar/recycleOrder/orderDetail')
  await arrives(at('orderDetail'))
  dropAccount()
  expect(stack.map(({ path }) => `/${path}`)).toEqual([at('orderDetail')])
})
