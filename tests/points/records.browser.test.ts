/*
 * Opens the points pages in a browser against a practice backend and checks both what the visitor
 * sees and what was asked of the backend. A test that needs a special situation changes its
 * practice first and hands it to openApp; the others take the practice that openApp returns. What
 * the page did is then read from its texts, from the address it ended on and from the requests
 * that the practice recorded.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import { idsOf, userByAccount } from '../../practice/users'
import { button, isOn, openApp, says, tap } from '../app'

const pages = '/jsIndex/pages'
const wallet = 'order dealer.wallet.service'

/** A user who never joined, and the employee of one. */
function practiceWithoutMember() {
  const practice = startPractice()
  // The account is removed before openApp gets the practice, so the page starts without it. An
  // unknown account name throws here.
  for (const account of ['provider', 'employee']) delete userByAccount(practice.world, account)!.accounts.partner
  return practice
}

test('a refused balance is not zero, and the log stands', async () => {
  const practice = startPractice()
  // Only the balance is refused, so the log beside it still has to load.
  practice.refuse(`${wallet}/queryDealerWalletIntegralByDealerId`, '系统繁忙')
  await openApp(`${pages}/integral/index`, 'provider', practice)
  await says('积分读取失败：系统繁忙')
  await says('--')
  await says('武汉骏途蓄电..')
  // Must come before the tap on 重试, or the second request would be refused as well.
  practice.restore()
  await tap('重试')
  await says('1282970')
})

test('an employee has points of its own', async () => {
  const practice = await openApp(`${pages}/integral/index`, 'employee')
  await says('新会员注册')
  const { userId } = userByAccount(practice.world, 'employee')!.record
  expect(practice.sent(`${wallet}/queryDealerIntegralLogListByDealerId`)[0]).toMatchObject({ dealerId: userId })
})

test.each([
  ['integral/list?platform=SELF', '没有相关订单~'],
  ['integral/index', '暂无积分记录~'],
  ['pointReward?ky=5', '暂无数据'],
  ['home/vitality-product-list', '暂无数据'],
  ['jfsc', '暂无数据'],
])('%s without a membership asks for nothing and offers it', async (path, empty) => {
  const practice = await openApp(`${pages}/${path}`, 'provider', practiceWithoutMember())
  // Waiting for the empty text first lets the page settle; the checks for absent requests and an
  // absent iframe would otherwise pass too early.
  await says(empty)
  await expect.element(button('去注册')).toBeVisible()
  expect(practice.sent(`${wallet}/queryDealerWalletIntegralByDealerId`)).toEqual([])
  expect(practice.sent('order integral.goods.service/searchIntegralGoodsInSolr')).toEqual([])
  expect(document.querySelector('iframe')).toBeNull()
})

test('an employee is not asked to join for its employer', async () => {
  await openApp(`${pages}/pointReward`, 'employee', practiceWithoutMember())
  await says('暂无数据')
  await expect.element(button('去注册')).not.toBeInTheDocument()
})

test('the gifts for coins are the cheap ones, the cheapest first', async () => {
  const practice = await openApp(`${pages}/pointReward?ky=很多`, 'provider')
  await says('很多')
  await says('洗车毛巾五条装')
  // elements() reads the page at once and does not wait, so the goods must have been seen before
  // this line.
  const names = page.getByRole('button').filter({ hasText: '立即兑换' }).elements()
  // Takes the first run of digits in each button, in page order, so both the choice of goods and
  // their sorting are checked.
  expect(names.map(({ textContent }) => textContent!.match(/\d+/)![0])).toEqual(['120', '200', '680'])
  expect(practice.sent('order integral.goods.service/searchIntegralGoodsInSolr')[0]).toMatchObject({
    goodsPlatform: 2,
    key: '',
    price: { lowPrice: '0', higPrice: '1000' },
    shopClassList: [null],
    sort: { sortTypeName: 3, sortTypeValue: 1 },
  })
  await page.getByText('定制钥匙扣').click()
  await isOn(`${pages}/home/goodsDetail`)
})

test('the points shop knows its visitor, and the home button leaves it', async () => {
  const practice = await openApp(`${pages}/jfsc`, 'provider')
  const id = idsOf(userByAccount(practice.world, 'provider')!.record.userId).points
  // The iframe may appear or get its address late, so the whole lookup is repeated until it
  // matches.
  await expect
    .poll(() => document.querySelector('iframe')?.contentWindow?.location.href)
    .toMatch(
      new RegExp(
        `integralshop/dealer/home/integral.dealer.shop.index.jsp\\?dealerlvl=15&businessType=1&unit=krb&app=112&userid=${id}&dealerid=${id}&v=\\d{13}$`,
      ),
    )
  await tap('返回首页')
  await isOn('/home/pages/newHome')
})
