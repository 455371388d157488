import { describe, expect, it, vi } from 'vitest'
import { page } from 'vitest/browser'
import { stack, topPage } from '@/app/stack'
import { allPicked, editedOrderId, finishedSelection, pickedForPallet } from '@/recycle/stock/selection'
import { startPractice } from '../../practice'
import { types } from '../../practice/oldBatteries/catalogue'
import { sampleOrders } from '../../practice/oldBatteries/samples'
import { batteriesOn, holdBatteries } from '../../practice/oldBatteries/stock'
import { companies } from '../../practice/oldBatteries/units'
import { no, type Practice } from '../../practice/practice'
import { button, choose, isOn, openApp, reloadApp, says, tap } from '../app'

const pages = '/recycle/pages/batterySale'
const stockList = `${pages}/addBatterySaleList`
const totals = 'battery goodsAppController/queryGoodsTotalByRecord'
const batteries = 'battery goodsAppController/queryGoodsInfoByRecordAndType'
const addOutOrder = 'battery outOrderAppController/addOutOrder'
const provider = '武汉骏途蓄电池服务有限公司'

const box = (name: string) => page.getByRole('checkbox', { name })
const card = (text: string) => page.getByRole('article').filter({ hasText: text })
const counts = (text: string) => expect.element(page.getByRole('status').filter({ hasText: text })).toBeVisible()
const openGroup = (name: string) => card(name).getByRole('button', { name: '明细' }).click()
const chooseBuyer = (name: string) => page.getByRole('button', { name }).click()
const idsOn = ({ world }: Practice, outId: string) => batteriesOn(world, outId).map(battery => battery.goodsId)

async function toOrderPage() {
  await box('全选').click()
  await expect.element(box('全选')).toBeChecked()
  await tap('完成添加')
  await chooseBuyer(provider)
  await expect.element(button('确认提交')).toBeVisible()
}

async function submit(warning = '') {
  await tap('确认提交')
  await expect.element(page.getByRole('alertdialog')).toHaveTextContent(`${warning}确认提交吗`)
  await tap('确定')
}

describe('a sale from stock', () => {
  it('goes from the ticks to the order and its code', async () => {
    const practice = await openApp(stockList, 'shop')
    await says('待卖出合计:5只')
    await tap('完成添加')
    await says('请选择电池')

    await box(types.above80).click()
    await counts('已选:2只,57.900千克')
    await openGroup(types.below80)
    await tap('确定')
    await says('请选择旧电')
    await box('JD0000950005').click()
    await tap('确定')
    await says('待卖出3只,已选1只')
    await counts('已选:3只,70.200千克')
    await expect.element(box(types.below80)).not.toBeChecked()

    await tap('完成添加')
    await expect.element(card(provider)).toHaveTextContent('预计销售：￥586.17')
    await chooseBuyer('青山区绿源')
    await says(`此单位${types.below80}价格没有维护`)
    await page.getByRole('searchbox').fill('骏途')
    await tap('搜索')
    await expect.element(card('青山区绿源')).not.toBeInTheDocument()
    await tap('单位详情')
    await says('8350元/吨')
    await tap('返回')

    await chooseBuyer(provider)
    await says('共3只，0.070吨，260.00AH')
    await says('预计卖出金额：￥586.17')
    await page.getByRole('button', { name: '￥102.71' }).click()
    await says('JD0000950005')
    await tap('返回')
    await submit()

    await says('销售订单创建成功')
    const [{ goodsInfo, ...sent }] = practice.sent(addOutOrder)
    expect(sent).toEqual({ buyRecordId: companies.provider, yjTotalNum: '3', orderId: '' })
    expect(Object.keys(JSON.parse(String(goodsInfo))[0])).toEqual(['goodsId', 'goodsHsNo', 'brand', 'time'])
    expect(idsOn(practice, topPage()!.query.orderId!)).toEqual(['950001', '950002', '950005'])
    expect(allPicked()).toEqual([])
    await tap('查看销售订单详情')
    await says('请将该二维码出示给接收单位')
  })

  it('keeps the order page when the order is refused or its answer is lost, and sells nothing twice', async () => {
    const practice = await openApp(stockList, 'shop')
    const before = practice.world.outOrders.size
    await toOrderPage()
    practice.refuse(addOutOrder, '对方暂停收购')
    await submit()
    await says('对方暂停收购')

    for (const [weather, made, warning] of [
      [practice.lose, 0, ''],
      [practice.loseAnswer, 1, '上次提交的结果未知，再次提交可能重复或被其覆盖，仍要提交吗？ '],
    ] as const) {
      weather(addOutOrder)
      await submit(warning)
      await expect.poll(() => practice.sent(addOutOrder).length).toBe(2 + made)
      await expect.element(button('确认提交')).toBeEnabled()
      await says('网络异常，请先查看订单是否已生成')
      expect(practice.world.outOrders.size).toBe(before + made)
    }

    await tap('查看卖旧订单')
    await expect.element(page.getByText([...practice.world.outOrders.values()].at(-1)!.outNo)).toBeVisible()
    await tap('返回')

    // The stock list shows that they are sold.
    await tap('编辑已选旧电')
    await says('空')
    await counts('已选:0只')
  })

  it('offers no submission while the prices of the buyer cannot be read', async () => {
    const practice = await openApp(stockList, 'shop')
    practice.refuse('battery BaseRecordInfoService/queryRecordPrice', '价格服务维护中')
    await box(types.above80).click()
    await counts('已选:2只')
    await tap('完成添加')
    await chooseBuyer(provider)
    await says('价格服务维护中')
    await expect.element(button('确认提交')).not.toBeInTheDocument()
  })

  it('replaces the batteries of an edited order, and then edits no more', async () => {
    const outId = sampleOrders.outletBatteries
    const practice = await openApp(`${stockList}?editId=${outId}`, 'outlet')
    await says('待卖出合计:5只')
    await toOrderPage()
    // The same batteries again do no harm, so nothing is asked.
    practice.loseAnswer(addOutOrder)
    await submit()
    await says('网络异常，提交结果未知')
    practice.restore()
    await submit()
    await says('销售订单创建成功')
    expect(idsOn(practice, outId)).toHaveLength(5)
    expect(editedOrderId.get()).toBeUndefined()
    await tap('返回首页')
    await isOn('/recycle/pages/tabBar/batterySale/batterySale')
  })

  it('follows a grouping that was changed on a later stock list, and submits what the order page shows', async () => {
    const practice = await openApp(stockList, 'shop')
    await toOrderPage()
    await tap('编辑已选旧电')
    await box(types.above80).click()
    await choose('按类型展示', '按安时数展示')
    await counts('已选:3只,165AH')
    for (const below of ['addSaleList', 'selctUnit', 'addBatterySaleList']) {
      await tap('返回')
      await isOn(`${pages}/${below}`)
      if (below !== 'addSaleList') continue
      practice.refuse(addOutOrder, '稍后再试')
      await submit()
      await says('稍后再试')
      expect(practice.sent(addOutOrder)).toMatchObject([{ yjTotalNum: '5' }])
    }
    await expect.element(box('60 待卖出')).toBeChecked()
    await counts('已选:3只,165AH')
  })

  it('goes on with the edited batteries from the same choice of a buyer', async () => {
    const practice = await openApp(`${stockList}?editId=${sampleOrders.outletBatteries}`, 'outlet')
    await toOrderPage()
    await tap('编辑已选旧电')
    await reloadApp()
    await box(types.above80).click()
    await tap('完成添加')
    await isOn(`${pages}/selctUnit`)
    expect(stack).toHaveLength(2)
    await chooseBuyer(provider)
    await submit()
    await says('销售订单创建成功')
    expect(practice.sent(addOutOrder)).toMatchObject([{ orderId: sampleOrders.outletBatteries, yjTotalNum: '3' }])
  })

  it('keeps buyer and batteries over a reload, on every page of the way', async () => {
    const practice = await openApp(stockList, 'shop')
    await toOrderPage()
    await reloadApp()
    await tap('返回')
    await chooseBuyer(provider)
    await submit()
    await says('销售订单创建成功')
    expect(practice.sent(addOutOrder)).toMatchObject([{ buyRecordId: companies.provider, yjTotalNum: '5' }])
  })
})

describe('the stock list', () => {
  it('takes nothing over from an edited order that was left', async () => {
    const hsSeledDcObj = { [types.above80]: [{ goodsId: '950001' }] }
    const practice = await openApp(stockList, 'shop', undefined, { hsSeledDcObj, editOrderId: '910018' })
    await says('待卖出合计:5只')
    await counts('已选:0只')
    await toOrderPage()
    await submit()
    await says('销售订单创建成功')
    expect(practice.sent(addOutOrder)).toMatchObject([{ orderId: '' }])
  })

  it('carries the picks to another grouping once, and loses none on a bad network', async () => {
    const practice = await openApp(stockList, 'shop')
    await box(types.below80).click()
    await counts('已选:3只')
    practice.lose(batteries)
    await choose('按类型展示', '按安时数展示')
    await expect.element(button('网络异常，点此重试')).toBeVisible()
    await expect.element(box(types.below80)).toBeChecked()
    practice.restore()
    await tap('网络异常，点此重试')
    await expect.element(box('45 待卖出')).toBeChecked()
    await counts('已选:3只,165AH')

    await box('45 待卖出').click()
    await box('60 待卖出').click()
    await choose('按安时数展示', '按极板数展示')
    await expect.element(box('13 待卖出')).not.toBeChecked()
    await counts('已选:0只,0片')
  })

  it('drops a picked group that has left the stock', async () => {
    const { world } = await openApp(stockList, 'shop')
    await box('全选').click()
    await counts('已选:5只')
    holdBatteries(world.stockBatteries.slice(0, 2), 'elsewhere')
    await reloadApp()
    await counts('已选:3只,47.500千克')
    await tap('完成添加')
    expect(finishedSelection.get()).toMatchObject([{ typeName: types.below80, count: 3, weight: 47.5 }])
  })

  it('picks the groups that answer, and unticks one that has shrunk since the list came', async () => {
    const practice = await openApp(stockList, 'shop')
    await says('待卖出合计:5只')
    holdBatteries(practice.world.stockBatteries.slice(2, 3), 'elsewhere')
    practice.override(batteries, ({ fields }, next) => (fields.typeName === types.above80 ? no('查询失败') : next()))
    await box('全选').click()
    await says('查询失败')
    await counts('已选:2只')
    await expect.element(box('全选')).not.toBeChecked()
    await box(types.below80).click()
    await counts('已选:0只')
  })

  it('gives a tray only as a whole, and counts single batteries without one', async () => {
    await openApp(`${stockList}?type=2`, 'centre')
    await choose('按类型展示', '按托盘码展示')
    await openGroup('托盘码：T2600000001')
    await expect.element(box('JD0000950006')).toBeDisabled()
    await box('全选').click()
    await tap('确定')
    await expect.element(box('T2600000001')).toBeChecked()
    await openGroup('无托盘码')
    await box('JD0000950008').click()
    await tap('确定')
    await says('待卖出4只,已选1只')
    await tap('完成添加')
    expect(finishedSelection.get()?.map(group => group.typeName)).toEqual(['T2600000001', 'wtp'])
  })

  const transfer = 'newTransAcc/nTransAccIndex'
  it.each([
    ['toAdd=1', { type: '2' }, 'batterySale/selctUnit', {}],
    ['', { type: '3' }, transfer, {}],
    ['edit=1&toId=7', { type: '3' }, transfer, { toId: '7', chanarr: 'yes' }],
    ['addTp=1', { type: '3', hasTpNo: '-1' }, 'oldBatLibrary/addTp', { totalCount: '4' }],
    [
      'addTp=1&tpDetail=T1',
      { type: '3', hasTpNo: '-1' },
      'oldBatLibrary/sc_oldBatList',
      { text: 'T1', goodsStatus: '0', showType: '4' },
    ],
  ])('opened by a centre with "%s", asks for that stock and hands it on', async (query, asked, next, nextQuery) => {
    const practice = startPractice()
    const handed = vi.spyOn(pickedForPallet, 'set').mockClear()
    await openApp(`${stockList}?${query}`, 'centre', practice)
    await box('全选').click()
    await expect.element(box('全选')).toBeChecked()
    expect(practice.sent(totals)).toEqual([{ orderId: '', showType: '1', goodsStatus: '10', ...asked }])
    expect(practice.sent(batteries)[0].type).toBe(asked.type === '2' ? '1' : '2')
    await tap('完成添加')
    await isOn(`/recycle/pages/${next}`)
    expect(topPage()!.query).toEqual(nextQuery)
    expect(handed.mock.lastCall).toEqual(query.includes('tpDetail') ? ['T1'] : undefined)
  })
})
