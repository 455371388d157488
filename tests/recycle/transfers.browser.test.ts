import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { goBack, topPage } from '@/app/stack'
import { startPractice } from '../../practice'
import { types } from '../../practice/oldBatteries/catalogue'
import { usableTonnes } from '../../practice/oldBatteries/stock'
import { transferStates } from '../../practice/oldBatteries/transfers'
import { sampleTransfers } from '../../practice/oldBatteries/transferSamples'
import { companies } from '../../practice/oldBatteries/units'
import { button, isOn, openApp, reloadApp, says, tap } from '../app'

const service = 'battery orderAppService/'
const [orders, order, move, store] = ['getOrderList', 'getOrderInfo', 'updateOrderStatus', 'affirmTransferOrder'].map(
  name => service + name,
)
const pages = '/recycle/pages/transAcc/'
const list = pages + 'transAcc'

const card = (toId: string) => page.getByRole('article').filter({ hasText: toId })
const tapIn = (toId: string, name: string) => card(toId).getByRole('button', { name, exact: true }).click()
const reads = (toId: string, words: string | RegExp) => expect.element(card(toId)).toHaveTextContent(words)
const shows = (words: string) => expect.poll(() => document.querySelector('.page.top')?.textContent).toContain(words)
const lacks = (text: string | RegExp) => expect.element(page.getByText(text)).not.toBeInTheDocument()
const tab = (name: string) => page.getByRole('tab', { name })
const field = (name: string) => page.getByPlaceholder(`请输入${name}`)

async function weigh(gross: string, net: string, amount: string) {
  await field('毛重').fill(gross)
  await field('净重').fill(net)
  await field('结算金额').fill(amount)
}

async function settle() {
  await tap('确认入库并结算')
  await says('是否确认入库并结算？')
  await tap('确定')
}

beforeEach(() => page.viewport(375, 812))

test('a load is driven to the factory, taken in whole and settled', async () => {
  const toId = sampleTransfers.toShip
  const practice = await openApp('/home/pages/newHome', 'provider')
  await tap('我知道了')
  await tab('旧电回收').click()
  await page.getByText('转运单', { exact: true }).first().click()
  await reads(toId, '待运输')
  expect(practice.sent(orders)).toEqual([{ page: '1', limit: '999' }])

  await openApp(list, 'driver', practice)
  await expect.element(button('我的')).toBeVisible()
  await tapIn(toId, '开始运输')
  await tap('确认开始运输')
  await reads(toId, '运输中')
  await tapIn(toId, '完成运输')
  await says('0分钟')
  await tap('确认完成运输')
  await reads(toId, '待入库')
  await lacks('预计金额：')
  expect(practice.sent(move)).toEqual(['2', '3'].map(type => ({ toId, type, operationId: '100805' })))
  await tapIn(toId, '二维码')
  await page.getByText('请接收单位扫描此二维码').click()
  await lacks('请接收单位扫描此二维码')

  await openApp(list, 'plant', practice)
  await tab('待入库').click()
  await reloadApp()
  await expect.element(tab('待入库')).toHaveAttribute('aria-selected', 'true')
  await tapIn(toId, '确认入库')
  await shows('旧电数量:2')
  await tap('确认入库并结算')
  await says('请输入毛重')
  await weigh('13.2', '5.00', '46250.5')
  await settle()
  await shows('实际重量：5.00吨')
  await shows(toId)
  expect(practice.sent(store)).toEqual([
    { toId, type: '1', toTotalCarWeight: '13.2', toTotalActualWeight: '5.00', toTotalActualPrice: '46250.5' },
  ])
  await tap('继续接收转运单')
  await isOn(list)
  await tab('全部').click()
  await expect.element(card(toId).last()).toHaveTextContent('已入库')

  await openApp(list, 'provider', practice)
  await reads(toId, /已完成.*实际重量：5吨.*实际结算：46250.5元/)
  await tapIn(toId, '查看详情')
  await shows('需付转运点金额￥46250.50')
  await tab('台账明细').click()
  await says('共3.2吨,总价￥29600.00')
})

test('a driver whose start is refused or lost stays in the sheet, and a lost answer starts the trip once', async () => {
  const toId = sampleTransfers.toShip
  const practice = await openApp(list, 'driver')
  await tapIn(toId, '开始运输')
  practice.refuse(move, '车辆未备案')
  await tap('确认开始运输')
  await says('车辆未备案')
  practice.lose(move)
  await tap('确认开始运输')
  await says('网络异常，提交结果未知')
  practice.loseAnswer(move)
  await tap('确认开始运输')
  await reads(toId, '运输中')
  await lacks('起点：')
  expect(practice.sent(move)).toHaveLength(3)
})

test.each(['list', 'detail'])('a shipper voids a delivered order on the %s and has its stock again', async place => {
  const toId = sampleTransfers.toStore
  const practice = await openApp(place === 'list' ? list : `${pages}transAccDet?toId=${toId}`, 'provider')
  if (place === 'list') await tab('待入库').click()
  const stock = () => usableTonnes(practice.world, companies.provider, types.eBike)
  const before = stock()
  async function annul() {
    await tap('作废')
    await says('确定将该转运单作废？')
    await tap('确定')
  }
  practice.refuse(move, '工厂已开始入库')
  await annul()
  await says('工厂已开始入库')
  practice.loseAnswer(move)
  await annul()
  await reads(toId, '已作废')
  await expect.element(tab('全部')).toHaveAttribute('aria-selected', 'true')
  expect(practice.sent(move).at(-1)).toEqual({ toId, type: '1', operationId: '100101' })
  expect(stock().minus(before).toNumber()).toBe(1.2)
})

test('without a network no weight is lost and nothing is settled twice', async () => {
  const toId = sampleTransfers.toStore
  const practice = await openApp(list, 'plant')
  practice.refuse(service + 'getOrderInfoGoodsType', '清单生成中')
  await tapIn(toId, '确认入库')
  await says('清单生成中')
  practice.restore()

  await tapIn(toId, '确认入库')
  await weigh('20.9', '12.60', '116550')
  await says('= 12600千克')
  goBack()
  await tapIn(toId, '确认入库')
  practice.refuse(store, '地磅单未上传')
  await settle()
  await says('地磅单未上传')
  practice.loseAnswer(store, order)
  await settle()
  await says('网络异常，提交结果未知')

  practice.restore()
  await reloadApp()
  await expect.element(field('净重')).toHaveValue('12.60')
  await tap('确认入库并结算')
  await isOn(pages + 'subTransAcc')
  await says('上次提交已成功，请核对')
  expect(topPage()!.query).toEqual({ ActualWeight: '12.60', Price: '116550' })
  expect(practice.sent(store)).toHaveLength(2)
  expect(JSON.stringify(sessionStorage)).not.toContain('20.9')

  await shows('订单号：')
  await reloadApp()
  await shows('实际结算：￥116550元')
  await shows('订单号：')
  await tap('返回首页')
  await says('暂无待接收的转运单')
})

test.each([
  ['stored by a try that had no answer, with other figures', 'done', 1],
  ['voided by its shipper', 'void', 0],
] as const)('an order %s is not stored again, and its row has no button', async (_how, state, sent) => {
  const toId = sampleTransfers.toStore
  const practice = await openApp(list, 'plant')
  await tapIn(toId, '确认入库')
  await shows('旧电数量:')
  await weigh('20.9', '12.6', '116550')
  if (state === 'void') {
    practice.world.transfers.get(toId)!.status = transferStates.void
    await settle()
  } else {
    practice.loseAnswer(store, order)
    await settle()
    await says('网络异常，提交结果未知')
    practice.restore()
    await field('结算金额').fill('116000')
    await tap('确认入库并结算')
  }
  await says('记录已有变化，请核对')
  await isOn(pages + 'transAccDet')
  await shows(state === 'done' ? '116550' : '已作废')
  await tap('返回')
  await reads(toId, state === 'done' ? '已入库' : '已作废')
  await expect.element(card(toId).getByRole('button', { name: '确认入库' })).not.toBeInTheDocument()
  expect(practice.sent(store)).toHaveLength(sent)
})

test('an empty scan stores nothing', async () => {
  const practice = await openApp(`${pages}confirmStorage?toId=${sampleTransfers.toStore}&num=2&saoma=yes`, 'plant')
  await weigh('2', '1', '9250')
  await tap('确认入库并结算')
  await says('没有已扫码的电池，请继续扫码')
  expect(practice.sent(store)).toEqual([])
})

test('a settlement that is refused has no totals, an empty one has; the rewards come with the order', async () => {
  const lines = service + 'getOrderGoodsInfo2'
  const practice = await openApp(`${pages}transAccDet?toId=${sampleTransfers.couponsCashed}`, 'transferPoint')
  await shows('提现金额￥75')
  practice.refuse(lines, '结算单审核中')
  await reloadApp()
  await shows('结算单审核中')
  await shows('提现券奖励（转运点）：37.50')
  await lacks('合计')
  practice.override(lines, () => ({ status: 200, data: [] }))
  await tap('重试')
  await shows('合计￥0')
  await shows('提现券奖励（转运点）：37.50')
})

test('the detail shows each reader its own parties, coupons and cards', async () => {
  const detail = (toId: string) => `${pages}transAccDet?toId=${toId}`
  const titles = () => [...document.querySelectorAll('.page.top .card h2')].map(title => title.textContent)
  await openApp(detail(sampleTransfers.toStore), 'driver')
  await says('使用质保卡数：3张')
  expect(titles()).toEqual(['销售单位', '接收单位'])
  await lacks('作废')
  await tap('查看明细')
  await says('ZB2603003')

  await openApp(detail(sampleTransfers.couponsHeld), 'transferPoint')
  await shows('电子券预计使用0.200吨')
  await says('电子券')
  expect(titles()).toEqual(['接收单位'])

  await openApp(detail(sampleTransfers.couponsHeld), 'plant')
  await says('电池重量(吨):')
  await lacks('电子券')
  expect(titles()).toEqual(['销售单位'])

  const practice = startPractice()
  practice.world.outOrders.clear()
  await openApp('/recycle/pages/YWJLpage/orderList?zt=1', 'manager', practice)
  await card(sampleTransfers.toShip).getByText('出库网点：').click()
  await shows('运输车牌号：')
  await shows(`${sampleTransfers.toShip}待入库`)
})
