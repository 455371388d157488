/*
 * Follows old batteries from a repair shop to the stock of the factory, and the new battery that
 * the shop gets in return. Shop, provider, driver and factory act in turn on one practice object,
 * each picking up the order or load that the previous step created. Their numbers are read from
 * the practice world, because the later accounts find their work by them. At the end the
 * provider's ledger must show the same weight coming in and going out.
 */
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { startPractice } from '../../practice'
import { labelAddress } from '../../practice/cloud/goods'
import { types } from '../../practice/oldBatteries/catalogue'
import { codeOf, skus } from '../../practice/sales/goods'
import { choose, leaveOutPauses, openBox, says, tap } from '../app'
import { closeScanner, enterCode, withoutCamera } from '../sfa/scanner'
import { answer, enter, roleHome, useCamera } from './road'

leaveOutPauses()

useCamera()
// Codes are typed in with enterCode instead of being scanned.
beforeEach(withoutCamera)

const region = (name: string) => page.getByRole('region', { name, exact: true })
/**
 * Narrows the cards by one text after another, so a card has to contain them all. If several do,
 * the first is taken.
 */
const card = (...texts: string[]) =>
  texts.reduce((found, hasText) => found.filter({ hasText }), page.getByRole('article')).first()
const tapIn = (text: string, name: string) => card(text).getByRole('button', { name, exact: true }).click()

test(
  'old batteries are traded in for a new one, and end in the stock of the factory',
  { timeout: 240000 },
  async () => {
    const practice = startPractice()
    await enter('shop', practice, roleHome)
    await openBox('旧电回收', '以旧换新')
    await choose('电池类型', types.above80)
    await region('第1条').getByLabelText('电池只数').fill('2')
    // The weight is in kilograms here and in tonnes later on: these 60 return as 0.06吨 in the
    // stock, the transfer and the ledger.
    await region('第1条').getByLabelText('电池重量').fill('60')
    await tap('创建换新订单')
    await page.getByRole('group', { name: 'AGM60-L2 数量' }).getByRole('button', { name: '增加' }).click()
    await says('已选1件')
    await tap('去提交')
    await tap('提交订单')
    await says('商品清单')
    await tap('提交')
    await answer(/合计￥501.00，/)
    await says('订单创建成功')
    // A Map keeps the order of insertion, so the last value is the newest order. It is read after
    // the success message, when the order surely exists.
    const purchase = [...practice.world.salesOrders.values()].at(-1)!.orderNo
    const sale = [...practice.world.outOrders.values()].at(-1)!.outNo

    await enter('provider', practice, roleHome)
    await openBox('新电池', '配送订单')
    await page.getByText(purchase).click()
    await tap('确认接单')
    await tap('扫码送货')
    await tap('电池扫码')
    await enterCode(labelAddress(codeOf(skus.agm60, 1)))
    await closeScanner()
    await tap('确认送达')
    await answer('是否确认扫码这1只电池')
    await says('1只电池配送成功！')

    await enter('provider', practice, roleHome)
    await openBox('旧电回收', '收旧订单')
    await page.getByText(sale).click()
    // The provider delivered under the purchase number, and the sale shows it: the two orders
    // belong together.
    await says('已配送:1')
    await page.getByLabelText('本次额度回款金额').fill('100')
    await tap('确认入库')
    await tap('打卡签到')
    await says('已打卡')
    for (const kind of ['旧电摆放照片', '终端转账照片']) {
      await region(kind).getByRole('button', { name: '添加照片' }).click()
      await expect.element(region(kind).getByText(/^1\//)).toBeVisible()
    }
    // The same button was tapped before. The clock-in and a photo of each kind come between that
    // tap and this one, which completes the storing.
    await tap('确认入库')
    await says('入库成功')

    await enter('shop', practice, roleHome)
    await openBox('旧电回收', '卖旧订单')
    await page.getByText(sale).click()
    await tap('确认')
    await answer('是否确认出库')
    await says('确认成功')

    await enter('provider', practice, roleHome)
    await openBox('旧电回收', '卖旧电')
    await page.getByRole('button', { name: '绿循' }).click()
    await page.getByRole('button', { name: '报备日期' }).click()
    await tap('确定')
    await tap('+增加废旧电池')
    await tap(types.above80)
    // Shop and weight together pick out the batteries taken in above, among whatever else is in
    // stock.
    const received = card('宏顺', '库存:0.06吨')
    await received.getByRole('checkbox').click()
    await received.getByLabelText('电池数量').fill('2')
    await tap('确定')
    await page.getByPlaceholder('请输入运输车牌号').fill('鄂A·12345')
    await tap('确认提交')
    await tap('确定')
    await says('转运单创建成功！')
    const load = [...practice.world.transfers.values()].at(-1)!.toNo

    await enter('driver', practice)
    await tapIn(load, '开始运输')
    await tap('确认开始运输')
    await tapIn(load, '完成运输')
    await tap('确认完成运输')
    // The load has to be waiting for storage before the factory can confirm it.
    await expect.element(card(load)).toHaveTextContent('待入库')

    await enter('plant', practice)
    await tap('查看全部转运单')
    await tapIn(load, '确认入库')
    await page.getByPlaceholder('请输入毛重').fill('3.1')
    // The net weight is what enters the factory's stock: 0.06 tonnes are found there below, not
    // the gross 3.1.
    await page.getByPlaceholder('请输入净重').fill('0.06')
    await page.getByPlaceholder('请输入结算金额').fill('555')
    await tap('确认入库并结算')
    await answer('是否确认入库并结算？')
    await says('实际结算：￥555元')
    await tap('返回首页')
    await page.getByText('旧电库', { exact: true }).last().click()
    await expect.element(page.getByRole('button', { name: types.above80 })).toHaveTextContent('0.06吨')

    await enter('provider', practice, roleHome)
    await openBox('旧电回收', '转运单')
    await tapIn(load, '查看详情')
    // The amount that the factory typed as 555 comes back to the provider as 555.00.
    await says('需付转运点金额￥555.00')
    await page.getByRole('tab', { name: '台账明细' }).click()
    await says(/江岸区宏顺汽车维修店/)
    await tap('返回')
    await tap('返回')
    await openBox('旧电回收', '旧电库')
    await tap('查询出入库明细')
    // What went to the factory and what came from the shop cancel out: -0.06 and +0.06.
    await expect.element(card(types.above80, '绿循')).toHaveTextContent('-0.06吨')
    await expect.element(card(types.above80, '以旧换新', '宏顺')).toHaveTextContent('+0.06吨')
  },
)
