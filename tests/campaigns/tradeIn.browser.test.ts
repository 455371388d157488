/*
 * Plays the trade-in campaign through in a browser, from the list of goods over the cart to the
 * submitted order, as a shop, as a provider ordering for a shop, and over a shared link. Stock,
 * carts and orders live in practice.world, which the tests change beforehand and read afterwards
 * to see what the backend really holds. The page keeps its counts in step with that cart, so each
 * failure of a request is followed by a check of the counts. Calls to restore end a failure before
 * the next step.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { goBack, topPage } from '@/app/stack'
import { buyingShopId } from '@/common/trade/purchase'
import { emptySession } from '@/common/session/current'
import { start } from '@/common/session/start'
import { startPractice } from '../../practice'
import { ok, type Practice } from '../../practice/practice'
import { cartOf } from '../../practice/sales/carts'
import { dealers } from '../../practice/sales/dealers'
import { skus } from '../../practice/sales/goods'
import { userByAccount } from '../../practice/users'
import { button, isOn, openApp, reloadApp, says, tap } from '../app'
import { control, enterCount, field, first, overQuota, placeOrder, plus, shows, updateCart } from '../sfa/cart'

const orderPage = '/activity/oldForNew/zds'
const confirm = '/sfa/pages/placeOrder/orderDetail'
const cartList = 'sfa actOrder/querySfaGoodsCartList'
const goodsList = 'sfa actOtnApp/zdsList'
const cityCheck = 'battery appOrderService/kCityCheck'
const submit = 'sfa order/submitOrders'

const counts = (count: number) => expect.element(page.getByText(/^已选/)).toHaveTextContent(`已选${count}件`)
const title = (text: string) => expect.poll(() => topPage()?.title).toBe(text)

async function openCampaign(account: string, name: string, practice = startPractice()) {
  // Another shop's id is put in beforehand, yet the orders of the tests that start here must go to
  // dealers.shop.
  await openApp('/home/pages/newHome', account, practice, { zdsuserRecordId: dealers.smallShop })
  await tap('我知道了')
  await page.getByRole('button', { name }).click()
  return practice
}

beforeEach(() => page.viewport(375, 812))

test('a provider follows the campaign and orders for a shop', async () => {
  const practice = await openCampaign('provider', 'ZV以旧换新券奖励')
  await title('ZV以旧换新券奖励')
  await says('14/260')
  await page.getByRole('tab', { name: '按品型统计' }).click()
  await says('ZV商用车蓄电池 6-QW-200')
  await tap('代客下单')
  await page.getByText('江岸区宏顺汽车维修店').click()
  await isOn(orderPage)
  await title('ZV以旧换新券奖励')
  // The shop chosen in the list travels in the query, both as user and as dealer, so the order
  // page knows for whom the provider buys.
  expect(topPage()?.query).toEqual({ id: '7108', userId: '100201', dealerId: dealers.shop, act: '5', dkxd: '1' })
  await first('6-QW-200')
  await enterCount('6-QW-200', 3)
  await tap('立即抢购')
  await isOn(confirm)
  expect(topPage()?.query).toEqual({ type: '5', id: '7108', dkxd: '1', dealerId: dealers.shop })
  expect(await placeOrder(practice)).toMatchObject({
    actId: 5,
    campaignId: '7108',
    buyerId: dealers.shop,
    supplierId: dealers.provider,
    lines: [{ sku: skus.truck, count: 3 }],
  })
  expect(practice.sent('sfa actOrder/getDistName')).toEqual([{ userId: dealers.shop }])
  goBack()
  // The order of 3 has come off the stock of 10 and off what the shop may still buy, and the cart
  // is empty again.
  await says('剩余数量：7')
  await says('您还可采购27只')
  await counts(0)
})

test('a shop orders for itself, within the quota of each reward', async () => {
  const practice = startPractice()
  const [agm60, , agm80] = practice.world.salesCampaigns.get('7102')!.offers
  // Of the first, 16 are sold already.
  Object.assign(agm60, { limit: 19 })
  // Now 3 of the first offer and 2 of the third are left, shown as one quota of 5. That is why 4
  // of AGM60-L2 are accepted, and why the plus after 4 + 1 is refused.
  Object.assign(agm80, { limit: 2 })
  // An old cart with 9 pieces. The page must not count them, so ordering right after opening asks
  // for goods to be chosen.
  cartOf(practice.world, dealers.shop, 5).set('71022', 9)
  await openCampaign('shop', 'Karsto以旧换新券奖励', practice)
  await says('剩余数量：5')
  await tap('立即抢购')
  await says('请选择商品')

  await first('AGM60-L2')
  await enterCount('AGM60-L2', 4)
  await counts(4)
  await first('AGM80-L4')
  await counts(5)
  await plus('AGM80-L4')
  await says(overQuota)
  // The tap that ends the typing must not order the old count.
  await field('AGM80-L4').fill('9')
  await tap('立即抢购')
  // The 9 exceeds the shared quota, so the field returns to 1 and the page stays where it is.
  await shows('AGM80-L4', 1)
  expect(topPage()?.path).toBe(orderPage.slice(1))
  await plus('V7')
  await expect.element(field('V7')).not.toBeInTheDocument()

  // Unlike a fresh opening, a reload has to keep the cart.
  await reloadApp()
  await title('Karsto以旧换新券奖励')
  await shows('AGM80-L4', 1)
  await tap('立即抢购')
  await isOn(confirm)
  // A shop that orders for itself must leave no buying shop behind; the order still names it as
  // buyer.
  expect(buyingShopId.get()).toBe('')
  expect(await placeOrder(practice)).toMatchObject({
    buyerId: dealers.shop,
    lines: [
      { sku: skus.agm60, count: 4 },
      { sku: skus.agm80, count: 1 },
    ],
  })
})

test('counts follow the cart, whatever is refused or lost', async () => {
  const practice = startPractice()
  // Left over from the other brand's campaign.
  cartOf(practice.world, dealers.shop, 5).set('71021', 1)
  // The page empties an old cart when it opens, and here that request gets lost. Ordering stays
  // disabled until a retry succeeds, since the old goods could otherwise slip into the order.
  practice.lose(updateCart)
  await openApp(`${orderPage}?id=7108`, 'shop', practice)
  await says(/购物车未能清空/)
  await expect.element(button('立即抢购')).toBeDisabled()
  practice.restore(updateCart)
  await tap('重试')
  await expect.element(page.getByText(/购物车未能清空/)).not.toBeInTheDocument()
  // On another phone.
  cartOf(practice.world, dealers.shop, 5).set('71081', 2)
  await first('6-QW-200')
  await shows('6-QW-60', 2)
  // One piece added here and two from the other phone make 3: the page takes over the cart of the
  // backend instead of adding up its own taps.
  await counts(3)

  // Refused and lost changes leave the count at 2. With loseAnswer the change does reach the cart,
  // so the total must rise from 3 to 4 although no answer came.
  practice.refuse(updateCart, '库存不足')
  await enterCount('6-QW-60', 6)
  await says('库存不足')
  await shows('6-QW-60', 2)
  practice.lose(updateCart)
  await plus('6-QW-60')
  await says('网络异常')
  await counts(3)
  practice.loseAnswer(updateCart)
  await plus('6-QW-60')
  await counts(4)
  practice.restore()

  // Ordering needs both the supplier and a fresh cart list. Either failure keeps the user on the
  // page with a message, and a later tap starts again.
  practice.refuse('sfa actOrder/getDistName', '暂无配送商')
  await tap('立即抢购')
  await says('暂无配送商')
  practice.lose(cartList)
  practice.restore('sfa actOrder/getDistName')
  await tap('立即抢购')
  await says('网络异常')
  practice.restore()
  await tap('立即抢购')
  await isOn(confirm)

  practice.refuse(submit, '活动已结束')
  await tap('提交订单')
  await says('活动已结束')
  goBack()
  // A refused order leaves the cart as it was.
  await counts(4)
  await tap('立即抢购')
  await isOn(confirm)
  practice.loseAnswer(submit)
  // Taken before the tap, so that the last line can prove that exactly one order was made even
  // though its answer never came.
  const { size } = practice.world.salesOrders
  await tap('提交订单')
  // The page has to leave the confirmation by itself, or the user could submit the same order
  // twice. The wait is long because the page first has to notice the missing answer.
  await expect.poll(() => topPage()?.path, { timeout: 15000 }).not.toBe(confirm.slice(1))
  expect(practice.world.salesOrders.size).toBe(size + 1)
})

test('nothing is left of a campaign that has sold out or is not there', async () => {
  const practice = startPractice()
  // An answer at its limits: no reward, nothing left, a negative total and an end date gone by.
  // The page shows --, 0 and a countdown at zero instead of negative or broken values.
  practice.override(goodsList, () =>
    ok({ list: [{ id: 1, goodsName: 'A', amount: '', countLeft: 0 }], countLeftTotal: -2, endTime: '2024-05-01' }),
  )
  await openApp(`${orderPage}?id=7108`, 'shop', practice)
  await says('您还可采购0只')
  await says('已抢完')
  await says('以旧换新券奖励：--/只')
  await says('00天 00:00:00')
  await expect.element(control('A')).not.toBeInTheDocument()
  // Here the answer holds no campaign object at all, which must read as no goods rather than as an
  // error.
  practice.override(goodsList, () => ok(''))
  await reloadApp()
  await says('暂无活动商品')
})

/** Opens an address that somebody was sent, as a user who has logged in on this phone before. */
async function follow(url: string, account: string, practice: Practice) {
  // The old session goes first, then the stored log-in and the address are set, and start comes
  // last because it works from both.
  emptySession()
  localStorage.setItem('loginTokenPartner', `login-${userByAccount(practice.world, account)!.record.userId}`)
  history.replaceState(null, '', url)
  await start()
}

test('a provider shares the campaign, which serves the shops of its city', async () => {
  const share = vi.fn<(card: ShareData) => Promise<void>>().mockResolvedValue()
  // Configurable, so that the property can be deleted after the test and does not leak into the
  // next one.
  Object.defineProperty(navigator, 'share', { value: share, configurable: true })
  onTestFinished(() => void Reflect.deleteProperty(navigator, 'share'))
  const practice = await openApp('/activity/oldForNew/fws?yjhxType=ZV&id=7108', 'provider')
  await tap('活动分享')
  const [{ title: text, url }] = share.mock.lastCall!
  expect(text).toBe('武汉骏途蓄电池服务有限公司给你分享“以旧代金券”活动')

  await follow(url!, 'shop', practice)
  await isOn(orderPage)
  await title('ZV以旧换新券奖励')
  // The check names the provider from the link as userId and the shop that opened it as userId1.
  await expect.poll(() => practice.sent(cityCheck)).toEqual([{ userId: '100101', userId1: '100201', id: '7108' }])
  await first('6-QW-200')
  await tap('立即抢购')
  await isOn(confirm)
  expect(topPage()?.query).toEqual({ type: '5', id: '7108', dkxd: '', dealerId: dealers.shop, yjhxType: 'ZV' })

  // While it is unknown whether the shop may take part, ordering is withheld. After the retry the
  // answer is no: the goods can be seen, but without controls.
  practice.lose(cityCheck)
  await follow(url!, 'severalShop', practice)
  await says(/参与资格读取失败/)
  await expect.element(button('立即抢购')).not.toBeInTheDocument()
  practice.restore()
  await tap('重试')
  await says('抱歉，您所在的城市不能参加该服务商分享的活动')
  await says('剩余数量：10')
  await expect.element(control('6-QW-200')).not.toBeInTheDocument()
  await expect.element(button('立即抢购')).not.toBeInTheDocument()

  // The provider who follows the link lands on the campaign page and not on an order page.
  await follow(url!, 'provider', practice)
  await isOn('/activity/oldForNew/fws')
  await title('ZV以旧换新券奖励')
})
