/*
 * Sells batteries by instalments from start to finish: signing up, guide, scan, price, order,
 * payment code and payment. Most tests begin either at the home page with a typed code or, through
 * openSale, directly on the sale page with a scan already stored. They then disturb one endpoint
 * and check the message, the page that is reached and the orders that exist in the practice world.
 * The rule behind many of them is that one battery gets at most one order, whatever was refused,
 * lost or reloaded.
 */
import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { closeTopLayer } from '@/app/layers'
import { settings } from '@/app/settings'
import { goBack, openPage, topPage } from '@/app/stack'
import { startPractice } from '../../practice'
import { batchOf, cardCodes, goodsOfCard } from '../../practice/cards/cards'
import { labelAddress } from '../../practice/cloud/goods'
import { soldCodes } from '../../practice/instalments/merchants'
import { ok, type Practice } from '../../practice/practice'
import { codeOf, skus } from '../../practice/sales/goods'
import { button, isOn, openApp, reloadApp, says, tap } from '../app'
import { answer, enterCode, withoutCamera } from '../sfa/scanner'

const home = '/partner/pages/jdbt/index'
const guide = '/partner/pages/jdbt/guide'
const sale = '/partner/pages/jdbt/installment'
const success = '/partner/pages/jdbt/paymentSuccess'
const detail = '/partner/pages/jdbt/detail'
const list = '/partner/pages/jdbt/orderList'

const create = 'battery appBtService/createOrder'
const check = 'battery appBtService/checkGoodsBarCode'
const merchant = 'battery appBtService/findBaseUserBtInfoByUserId'
const rates = 'battery appBtService/findBtOrderInterestRate'
const payState = 'battery appBtService/findPayState'

/**
 * The practice world starts with sample orders. Their number is taken from a fresh practice before
 * any test adds to it.
 */
const sampleCount = startPractice().world.instalments.orders.size
/**
 * A Map keeps the order of insertion, so what follows the samples was made by the test.
 */
const newOrders = ({ world }: Practice) => [...world.instalments.orders.values()].slice(sampleCount)
const sheet = () => page.getByRole('dialog', { name: '商户收款二维码' })

/** The car owner pays before the next question. */
const payNow = (practice: Practice) =>
  newOrders(practice).forEach(({ orderId }) => practice.world.instalments.questions.set(orderId, 2))

/** The sale of a battery that was just scanned. */
async function openSale(account = 'provider', practice = startPractice()) {
  const code = cardCodes.plain
  const { fgk_goods_sku, ...goods } = goodsOfCard(code)
  // The page takes the SKU from its address and the rest of the battery from the stored scan, so
  // both are supplied as a real scan would leave them.
  await openApp(`${sale}?sku=${fgk_goods_sku}`, account, practice, {
    barCodeInfo: { ...goods, fgk_goods_sku, batteryQuality: '1', batteryBatchNumber: batchOf(code) },
    scannedCode: code,
  })
  return practice
}

/** Merchants sign up on a web page of the partner's. */
function openSignUp() {
  const { instalmentSignUpUrl, instalmentInvitation } = settings
  // settings is shared by the tests in this file. The old values are copied first and put back
  // even when the test fails.
  onTestFinished(() => void Object.assign(settings, { instalmentSignUpUrl, instalmentInvitation }))
  Object.assign(settings, { instalmentSignUpUrl: 'https://credit.example/join', instalmentInvitation: 'INVITE0001' })
}

test('a shop applies by the code of the sign-up page, and not while that is unknown', async () => {
  const apply = 'battery appBtService/applyOpenJdBt'
  const practice = await openApp(home, 'shop')
  await tap('申请开通')
  await says('商家入驻暂未开放')
  // Without an address to sign up at, the application must not reach the backend either.
  expect(practice.sent(apply)).toEqual([])

  openSignUp()
  await tap('申请开通')
  await expect.element(page.getByRole('img', { name: '商家入驻二维码' })).toBeVisible()
  expect(practice.sent(apply)).toHaveLength(1)
})

test('a provider sells a battery: guide, scan, instalments, payment, order', async () => {
  withoutCamera()
  const practice = await openApp(home, 'provider')
  await tap('去使用')
  await isOn(guide)
  await tap('我知道了')
  await enterCode(labelAddress(cardCodes.plain))
  await isOn(sale)
  // Three instalments are chosen at first: 1.8% of 980.00 is 17.64. Six cost 3.6%, which makes
  // 1015.28.
  await says('利息：￥17.64')
  await page.getByRole('radio', { name: '分6期' }).click()
  await says('￥1015.28')
  await tap('二维码收款')
  // The customer's total was 1015.28, yet the code asks for 980.00, the sum that the order below
  // keeps as payAmount.
  await expect.element(sheet().getByText('￥980.00')).toBeVisible()
  await expect.element(sheet().getByRole('img', { name: '收款二维码' })).toBeVisible()
  payNow(practice)
  await isOn(success)
  await says('￥980.00')
  await tap('订单详情')
  await isOn(detail)
  await says('已完成')
  // toMatchObject also compares the length of an array, so exactly one order may have been made.
  expect(newOrders(practice)).toMatchObject([{ periodizationCount: '6', payAmount: '980.00', userId: '100101' }])

  // The guide is shown once, also after a reload.
  await openApp(home, 'provider', practice)
  await tap('交易管理')
  await isOn(list)
  await says(newOrders(practice)[0].orderNo)
  goBack()
  await isOn(home)
  await reloadApp()
  await tap('去使用')
  // The same battery is scanned a second time. As its order belongs to this provider, the question
  // leads to that order instead of a new sale.
  await enterCode(labelAddress(cardCodes.plain))
  await answer('白条订单')
  await isOn(detail)
})

test('the guide is not shown again in the same log-in', async () => {
  withoutCamera()
  await openApp(home, 'provider')
  await tap('去使用')
  await isOn(guide)
  await expect.element(button('我知道了')).toBeVisible()
  // The mark must be in the stored session before the reload, or the guide would come up again.
  // Going back without 我知道了 shows that having seen the guide is enough.
  await expect.poll(() => sessionStorage.getItem('session')).toContain('jdbtFlag')
  goBack()
  await isOn(home)
  await reloadApp()
  await tap('去使用')
  await expect.element(page.getByPlaceholder('请输入编码')).toBeVisible()
})

test.for([
  ['随便什么', '二维码格式不正确'],
  ['http://label.example.com/b?p=M', '二维码格式不正确'],
  [labelAddress('NONE-1'), '您输入的批次号(NONE-1)在系统未查询到对应的电池型号!'],
  [labelAddress(cardCodes.foreign), `您输入的批次号(${cardCodes.foreign})在系统未查询到对应的电池型号!`],
  [labelAddress(soldCodes.refused), '抱歉，该产品不支持白条分期！'],
  [labelAddress(soldCodes.ofOthers), '该电池已生成白条订单，不可重复创建订单'],
])('scanning %s says %s', async ([text, message]) => {
  withoutCamera()
  const practice = startPractice()
  // Marks the provider as having seen the guide, so that 去使用 goes straight to the scan.
  practice.world.instalments.guided.add('100101')
  await openApp(home, 'provider', practice)
  await tap('去使用')
  await enterCode(text)
  await says(message)
  // topPage gives the path without the leading slash. A code that was turned down must leave the
  // user on the home page.
  expect(topPage()?.path).toBe(home.slice(1))
})

test('a refused look-up and a refused check say so in their own words', async () => {
  withoutCamera()
  const practice = startPractice()
  practice.world.instalments.guided.add('100101')
  await openApp(home, 'provider', practice)
  practice.refuse(check, '白条服务维护中')
  await tap('去使用')
  await enterCode(labelAddress(cardCodes.plain))
  await says('白条服务维护中')
  practice.refuse('order electronicWarranty.service/queryBaseElectronicWarrantyCardByBatteryBatchNumber', '系统繁忙')
  // The first attempt has to be over before the button can start another.
  await expect.element(button('去使用')).toBeEnabled()
  await new Promise(resolve => setTimeout(resolve, 1000))
  await tap('去使用')
  await enterCode(labelAddress(cardCodes.plain))
  await says(`获取数据(${cardCodes.plain})失败，请重试！`)
})

test('a battery is checked by the code on its label, also after a reload, and ordered by its batch number', async () => {
  withoutCamera()
  const practice = startPractice()
  practice.world.instalments.guided.add('100101')
  await openApp(home, 'provider', practice)
  await tap('去使用')
  await enterCode(labelAddress(cardCodes.plain))
  await isOn(sale)
  await reloadApp()
  await tap('二维码收款')
  await expect.element(sheet()).toBeVisible()
  // One check belongs to the scan and one to the tap that sells. Both send the code of the label,
  // so it has to survive the reload in between.
  expect(practice.sent(check).map(({ goodsBarCode }) => goodsBarCode)).toEqual([cardCodes.plain, cardCodes.plain])
  // The order names the battery by its batch number, which batchOf derives from the label's code.
  // Sending the label's code here would fail.
  expect(practice.sent(create)).toMatchObject([{ goodsBarCode: batchOf(cardCodes.plain) }])
})

test.for([
  ['1', '抱歉，该产品不支持白条分期！'],
  ['2', '该电池已生成白条订单，不可重复创建订单'],
  ['4', '该用户未开通京东白条'],
  ['9', '服务异常，请稍后再试'],
])('a battery whose check says %s is not sold, and the shop reads why', async ([type, reason]) => {
  const practice = startPractice()
  // The request itself succeeds; the refusal lies in type. The codes 1, 2 and 4 have texts of
  // their own, and 9 gets the general one.
  practice.override(check, () => ok({ type }))
  await openSale('provider', practice)
  await tap('二维码收款')
  await says(reason)
  expect(practice.sent(create)).toEqual([])
})

test('a refused order leaves the page as it was', async () => {
  const practice = await openSale()
  practice.refuse(create, '该商家已停用')
  await tap('二维码收款')
  await says('该商家已停用')
  practice.restore()
  await tap('二维码收款')
  await expect.element(sheet()).toBeVisible()
  // The refused attempt must leave no order behind, so the second tap makes the first one.
  expect(newOrders(practice)).toHaveLength(1)
})

test('an order that was lost on its way is made once, by the next tap', async () => {
  const practice = await openSale()
  // The request does not arrive, so no order exists and the next tap may send it again without
  // making a double.
  practice.lose(create)
  await tap('二维码收款')
  await says('网络异常，提交结果未知')
  practice.restore()
  await tap('二维码收款')
  await expect.element(sheet()).toBeVisible()
  expect(newOrders(practice)).toHaveLength(1)
})

test('an order whose answer was lost is found, and its page shows the payment code', async () => {
  const practice = await openSale()
  // Here the order is made and just the reply is missing. The same tap must find it and open its
  // page, since sending again would risk a second order.
  practice.loseAnswer(create)
  await tap('二维码收款')
  await isOn(detail)
  await tap('付款二维码')
  await expect.element(sheet().getByText('￥980.00')).toBeVisible()
  expect(newOrders(practice)).toHaveLength(1)
})

test('a reload while the payment code is shown leads to the order, not to a second one', async () => {
  const practice = await openSale()
  await tap('二维码收款')
  await expect.element(sheet()).toBeVisible()
  // The reload takes the payment code off the screen but not the order out of the backend. The
  // next tap has to discover that order before it creates anything.
  await reloadApp()
  await tap('二维码收款')
  await isOn(detail)
  await says('待支付')
  expect(practice.sent(create)).toHaveLength(1)
})

test('while nobody knows whether the order was made, no second one goes out, whatever is chosen', async () => {
  const practice = await openSale()
  // next() makes the order, then check is cut off and the answer is thrown away. The page can
  // therefore neither see the result nor look it up, and has to hold back.
  practice.override(create, async (_, next) => {
    await next()
    practice.lose(check)
    throw new Error('lost')
  })
  await tap('二维码收款')
  await says('网络异常，提交结果未知')
  // A different number of instalments must not pass for a new sale while the first order is in
  // doubt.
  await page.getByRole('radio', { name: '分12期' }).click()
  await tap('二维码收款')
  await says('网络异常')
  practice.restore()
  await reloadApp()
  await tap('二维码收款')
  await says('记录已有变化，请核对')
  await isOn(detail)
  // The order has 3 instalments, as at the first tap, although 12 were chosen later. That is why
  // the user is asked to compare.
  await says('3期')
  expect(practice.sent(create)).toHaveLength(1)
})

test.for([
  [rates, '价格维护中'],
  [merchant, '商家信息维护中'],
])('without %s nothing is sold', async ([endpoint, message]) => {
  const practice = startPractice()
  // The shop sells on the provider's account, so the request below names 100101 as userId and the
  // shop 100201 as ckUserId.
  practice.world.instalments.authorisations.push({ id: '1', providerId: '100101', shopId: '100201' })
  practice.refuse(endpoint, message)
  await openSale('shop', practice)
  await tap('二维码收款')
  await says(message)
  expect(practice.sent(create)).toEqual([])
  practice.restore()
  await tap('二维码收款')
  await expect.element(sheet().getByText('￥980.00')).toBeVisible()
  expect(practice.sent(create)).toMatchObject([{ userId: '100101', ckUserId: '100201', amount: '980.00' }])
})

test('a price that has changed since is shown before anything is sold for it', async () => {
  const practice = await openSale()
  await says('￥980.00')
  // Keeps the real reply and replaces skuPrice alone. The old price must be on the page before
  // this, or there would be nothing to compare with.
  practice.override(rates, async (_request, next) => {
    const reply = await next<{ data: object }>()
    return { ...reply, data: { ...reply.data, skuPrice: '1080.00' } }
  })
  await tap('二维码收款')
  await says('分期价格已有变化，请核对')
  await says('￥1080.00')
  expect(practice.sent(create)).toEqual([])
  // The new price has now been shown, so the second tap accepts it and the order goes out at
  // 1080.00.
  await tap('二维码收款')
  await expect.poll(() => practice.sent(create)).toMatchObject([{ amount: '1080.00' }])
})

test('a price that the backend does not have is no price', async () => {
  const practice = startPractice()
  // The request succeeds but brings no rates. Without this case a successful empty reply could
  // pass for a price.
  practice.override(rates, () => ok(''))
  await openSale('provider', practice)
  await tap('二维码收款')
  await says('未查询到该电池的分期价格，请稍后再试')
  expect(practice.sent(create)).toEqual([])
})

test('a payment that is told after its page was left moves nothing; closing the code leads to the order', async () => {
  const practice = await openSale()
  await tap('二维码收款')
  await expect.element(sheet()).toBeVisible()
  let tell = () => {}
  const told = new Promise<void>(resolve => (tell = resolve))
  // Holds the question about the payment open until tell() is called, so the page can be left
  // while it is under way.
  practice.override(payState, async (_request, next) => {
    await told
    return next()
  })
  await expect.poll(() => practice.sent(payState).length, { timeout: 9000 }).toBe(1)
  // The payment is entered before the answer is let go, so the held question reports an order that
  // is paid.
  payNow(practice)
  openPage(list)
  await isOn(list)
  tell()
  // Still the list: an answer that belongs to a page underneath must not open the success page
  // over it.
  await says('订单状态')
  goBack()
  await isOn(sale)
  // Long enough to show that coming back neither moves the page nor sends another question while
  // the code is open.
  await new Promise(resolve => setTimeout(resolve, 4500))
  expect(topPage()?.path).toBe(sale.slice(1))
  expect(practice.sent(payState)).toHaveLength(1)
  closeTopLayer()
  await isOn(detail)
  await says('已完成')
})

test('a provider authorises a shop, which sells on its account', async () => {
  withoutCamera()
  const practice = await openApp(home, 'provider')
  await page.getByRole('button', { name: '授权白条终端商' }).click()
  await page.getByRole('tab', { name: '未授权终端商' }).click()
  await page.getByRole('searchbox').fill('宏顺')
  await tap('搜索')
  await expect.element(page.getByText('江岸区宏顺汽车维修店')).toBeVisible()
  await expect.poll(() => page.getByRole('button', { name: '授权白条权限' }).elements().length).toBe(1)
  // The authorisation is stored but its answer is lost. The page must still report success, and
  // the shop must disappear from the unauthorised ones.
  practice.loseAnswer('battery appBtService/addBtSqUser')
  await tap('授权白条权限')
  await answer()
  await says('授权成功')
  await says('暂无数据~')
  practice.restore()

  practice.world.instalments.guided.add('100201')
  await openApp(home, 'shop', practice)
  await says('服务商授权')
  await tap('去使用')
  const code = codeOf(skus.agm80, 9201)
  await enterCode(labelAddress(code))
  await isOn(sale)
  await says('江岸区宏顺汽车维修店(V100201)')
  // The check already goes out under the provider's number, although the shop is logged in.
  expect(practice.sent(check)).toMatchObject([{ userId: '100101', goodsBarCode: code }])
  await tap('二维码收款')
  await expect.element(sheet()).toBeVisible()
  closeTopLayer()
  await isOn(detail)
  expect(newOrders(practice)).toMatchObject([{ userId: '100101', ckUserId: '100201' }])

  await openApp(home, 'shop', practice)
  await tap('交易管理')
  await says('武汉骏途蓄电池服务有限公司(V100101)')
  // For a shop the list filters by ckUserId, so it gets the orders that it sold on the provider's
  // account.
  expect(practice.sent('battery appBtService/findBtOrderPage').at(-1)).toMatchObject({ ckUserId: '100201' })

  await openApp('/partner/pages/jdbt/authList', 'provider', practice)
  await page.getByRole('searchbox').fill('宏顺')
  await tap('搜索')
  await expect.poll(() => page.getByRole('button', { name: '取消授权' }).elements().length).toBe(1)
  await tap('取消授权')
  await answer()
  await says('取消成功')
  expect(practice.world.instalments.authorisations.map(({ shopId }) => shopId)).not.toContain('100201')
})

test('the sign-up code carries the number of the user, however late it comes', async () => {
  openSignUp()
  const practice = startPractice()
  const master = 'battery appUserService/queryBaseUserInfoById'
  practice.lose(master)
  await openApp(home, 'shop', practice)
  await tap('申请开通')
  await says('网络异常')
  practice.restore()
  await page.getByRole('button', { name: '重试' }).click()
  await expect.element(page.getByRole('img', { name: '商家入驻二维码' })).toBeVisible()
  await tap('保存二维码')
  await says('保存成功')
  expect(practice.world.instalments.merchants.get('100201')).toBe(2)
  // The failed look-up and the retry must not turn into a second application.
  expect(practice.sent('battery appBtService/applyOpenJdBt')).toHaveLength(1)
})
