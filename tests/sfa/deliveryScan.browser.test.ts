import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { closeTopLayer } from '@/app/layers'
import { actingUserId } from '@/common/session/roles'
import { openPage, goBack, topPage } from '@/app/stack'
import { labelAddress } from '../../practice/cloud/goods'
import { startPractice } from '../../practice'
import type { Practice } from '../../practice/practice'
import { codeOf, skus } from '../../practice/sales/goods'
import { sampleOrders } from '../../practice/sales/samples'
import { isOn, openApp, reloadApp, says, tap } from '../app'
import { answer, closeScanner, enterCode, scannedCodes, codeIsTaken, scannerIsClosed, withoutCamera } from './scanner'

const scanning = '/sfa/pages/placeOrder/orderDetail-send'
const result = '/sfa/pages/telephoneOrder/orderSubmit'
const check = 'sfa actOrder/queryGoodsBarcode'
const send = 'sfa actOrder/sendOrder'
const save = 'sfa actOrder/saveBarcode'
const free = 'sfa actOrder/deleteBarcodeTemp'
const { toDeliver, saved, partly, delivered } = sampleOrders
const agm = (number: number) => codeOf(skus.agm60, number)

const orderIn = (practice: Practice, id: string) => practice.world.salesOrders.get(id)!
const stored = (practice: Practice, id: string) => orderIn(practice, id).savedScans.map(scan => scan.barcode)
const open = (orderId: string, account = 'provider') => openApp(`${scanning}?orderId=${orderId}`, account)

/** Over a page that asks nothing. */
async function openAbove(orderId: string) {
  const practice = await openApp('/sfa/pages/uniqueCode/index', 'provider')
  openPage(scanning, { orderId })
  return practice
}

async function scan(...codes: string[]) {
  await page.getByRole('button', { name: /^(电池|继续)扫码$/ }).click()
  for (const code of codes) {
    await enterCode(labelAddress(code))
    await codeIsTaken()
  }
  await closeScanner()
}

async function confirm() {
  await tap('确认送达')
  await answer()
}

beforeEach(withoutCamera)

test('an order is delivered battery by battery, over a reload', async () => {
  const practice = await open(toDeliver, 'employee')
  await tap('确认送达')
  await says('您还未扫描，点击“电池扫码”扫码吧！')
  await scan(agm(1), agm(2), agm(1))
  await says('此电池已扫描，请勿重复扫描')
  await reloadApp()
  await scannedCodes().toEqual([agm(1), agm(2)])
  await tap('确认送达')
  await says('是否确认扫码这2只电池？（订单还有2只未扫码）')
  await answer('取消')

  await tap('继续扫码')
  await enterCode(labelAddress(agm(3)))
  await says('已扫 3 / 4 只')
  await enterCode(labelAddress(agm(4)))
  await scannerIsClosed()
  await tap('确认送达')
  await says('是否确认扫码这4只电池')
  await answer()
  await isOn(result)
  const { orderNo, orderStatus, lines } = orderIn(practice, toDeliver)
  expect(orderStatus).toBe(40)
  expect(topPage()!.query).toEqual({
    orderId: toDeliver,
    type: 'sd',
    orderNo,
    goodsCount: '4',
    sendCount: '4',
    count: '4',
  })
  const rows = [1, 2, 3, 4].map(at => ({ orderGoodsId: lines[0].orderGoodsId, barcode: agm(at), goodsSku: skus.agm60 }))
  expect(practice.sent(send)).toEqual([
    { orderId: toDeliver, userId: '300101', operationId: actingUserId(), barcodeList: JSON.stringify(rows) },
  ])
  await expect.element(page.getByRole('alertdialog')).not.toBeInTheDocument()

  openPage(scanning, { orderId: toDeliver })
  await isOn('/sfa/pages/orderTrack/orderDetail')
  expect(topPage()!.query).toEqual({ orderId: toDeliver, type: 'ps' })
})

test('an order counts under any status, which decides only without one', async () => {
  const practice = startPractice()
  let hasOrder = false
  practice.override('sfa order/orderInfo', async (_request, next) => {
    const reply = await next<{ data: object }>()
    return { ...reply, data: hasOrder ? reply.data : {}, status: 500, message: '系统繁忙' }
  })
  await openApp(`${scanning}?orderId=${toDeliver}`, 'provider', practice)
  await says('系统繁忙')
  hasOrder = true
  await page.getByRole('button', { name: /重试|重新加载/ }).click()
  await says('商品清单')
})

test('a code that does not pass says why and ends the round', async () => {
  const practice = await open(toDeliver)
  const refusals = [
    ['x=', '抱歉，暂不支持扫描此二维码'],
    [codeOf(skus.efb, 1), '订单中不存在此型号的电池，请确认后重试！'],
    [agm(1001), `${agm(1001)}条码已经在${orderIn(practice, delivered).orderNo}订单中已配送过了!`],
    ['nothing', '条码库不存在此电池条码'],
  ]
  for (const [code, text] of refusals) {
    await tap('电池扫码')
    await enterCode(code)
    await says(text)
    await scannerIsClosed()
  }
  await answer('返回')
  practice.lose(check)
  await tap('电池扫码')
  await enterCode(agm(1))
  await says('网络异常')
  await says('已扫码：0')
})

test("another order's code is freed only when it can be added here", async () => {
  const practice = await open(toDeliver)
  async function takeOver(code: string) {
    await page.getByRole('button', { name: /^(电池|继续)扫码$/ }).click()
    await enterCode(code)
    await says(`该条码已经保存在订单${orderIn(practice, saved).orderNo}，是否继续添加?`)
    await answer()
  }
  practice.refuse(free, '释放失败')
  await takeOver(agm(2001))
  await says('释放失败')
  await says('已扫码：0')
  practice.restore()
  await takeOver(agm(2001))
  await closeScanner()
  await scan(agm(1), agm(2), agm(3))
  await takeOver(agm(2002))
  await says(/扫码数量超过未配送数量，无法添加$/)
  await scannedCodes().toEqual([agm(2001), agm(1), agm(2), agm(3)])
  expect(stored(practice, saved)).toEqual([agm(2002)])
})

test('a refused or lost delivery keeps its rows, and one without an answer goes out once', async () => {
  const practice = await open(partly)
  await scan(codeOf(skus.agm80, 1))
  practice.refuse(send, '订单已锁定')
  await confirm()
  await says('订单已锁定')
  practice.lose(send)
  await confirm()
  await says('网络异常，提交结果未知')
  await says('已扫码：1')
  practice.loseAnswer(send)
  await confirm()
  await isOn(result)
  expect(topPage()!.query).toMatchObject({ goodsCount: '12', sendCount: '5', count: '1' })
  expect(practice.sent(send)).toHaveLength(3)
})

test('rows that were delivered unnoticed do not come back after a reload', async () => {
  const practice = await open(toDeliver)
  await deliverUnnoticed(practice)
  await reloadApp()
  await says('上次扫描的1只电池已配送')
  await says('已扫码：0')
})

/** The backend delivers one battery, and the page hears nothing of it. */
async function deliverUnnoticed(practice: Practice) {
  await scan(agm(1))
  practice.loseAnswer(send, 'sfa order/orderInfo')
  await confirm()
  await says('网络异常，提交结果未知')
  practice.restore()
}

test('rows that were delivered unnoticed do not go out again with further scans', async () => {
  const practice = await open(toDeliver)
  await deliverUnnoticed(practice)
  await scan(agm(2))
  await tap('确认送达')
  await says('上次扫描的1只电池已配送')
  await scannedCodes().toEqual([agm(2)])
  expect(practice.sent(send)).toHaveLength(1)
  await confirm()
  await isOn(result)
  expect(topPage()!.query).toMatchObject({ sendCount: '2', count: '1' })
})

test('a battery that was taken off the list after a lost answer is told as delivered', async () => {
  const practice = await open(toDeliver)
  await scan(agm(2))
  await deliverUnnoticed(practice)
  await tap(`移除 ${agm(2)}`)
  await tap('确认送达')
  await says('已配送：2')
  await says('已扫码：0')
  expect(practice.sent(send)).toHaveLength(1)
})

test('a delivery that the backend may still be at work on goes out once, over a reload and with a further scan', async () => {
  const practice = await open(toDeliver)
  await scan(agm(1))
  const arrive = practice.late(send)
  await confirm()
  await says('网络异常，提交结果未知')
  practice.restore()
  await scan(agm(2))
  await reloadApp()
  await tap('确认送达')
  await says(/^上次提交的结果未知/)
  await answer('取消')
  await arrive()
  await tap('确认送达')
  await says('上次扫描的1只电池已配送')
  await scannedCodes().toEqual([agm(2)])
  expect(practice.sent(send)).toHaveLength(1)
})

test('rows that may be delivered are not offered for saving', async () => {
  const practice = await openAbove(toDeliver)
  await deliverUnnoticed(practice)
  goBack()
  await expect.element(page.getByText('待送达列表')).not.toBeInTheDocument()
  await expect.element(page.getByText('是否保存已扫码条码？')).not.toBeInTheDocument()
  openPage(scanning, { orderId: toDeliver })
  await says('上次扫描的1只电池已配送')
  await says('已扫码：0')
})

test('leaving offers to save a changed list, and only a "no" gives the scans up', async () => {
  const practice = await openAbove(saved)
  const question = page.getByText('是否保存已扫码条码？')
  async function comeBackTo(...codes: string[]) {
    await expect.element(question).not.toBeInTheDocument()
    openPage(scanning, { orderId: saved })
    await says('待送达列表')
    await scannedCodes().toEqual(codes)
  }
  async function leave() {
    goBack()
    await expect.element(page.getByText('待送达列表')).not.toBeInTheDocument()
  }
  await scannedCodes().toEqual([agm(2001), agm(2002)])
  await leave()
  await comeBackTo(agm(2001), agm(2002))

  await scan(agm(1))
  await leave()
  await answer('取消')
  await comeBackTo(agm(2001), agm(2002))

  await tap(`移除 ${agm(2001)}`)
  await leave()
  await expect.element(question).toBeVisible()
  closeTopLayer()
  await comeBackTo(agm(2002))
  expect(practice.sent(save)).toEqual([])

  practice.refuse(save, '不行')
  await leave()
  await answer()
  await says('保存失败')
  await comeBackTo(agm(2002))

  practice.restore()
  await leave()
  await answer()
  await says('保存成功')
  expect(stored(practice, saved)).toEqual([agm(2002)])
  expect(JSON.parse(String(practice.sent(save)[1].barcodeList))).toEqual([
    { ...orderIn(practice, saved).savedScans[0], goodsName: '' },
  ])
})

test("saving leaves a colleague's scans of the same order as they are", async () => {
  const practice = await openAbove(saved)
  await scannedCodes().toEqual([agm(2001), agm(2002)])
  await scan(agm(1))
  await tap(`移除 ${agm(2001)}`)
  const order = orderIn(practice, saved)
  const [, second] = order.savedScans
  order.savedScans = [order.savedScans[0], { ...second, barcode: agm(3) }]
  await reloadApp()
  await scannedCodes().toEqual([agm(3), agm(1)])
  order.savedScans.push({ ...second, barcode: agm(4) })
  goBack()
  await answer()
  await says('保存成功')
  expect(stored(practice, saved)).toEqual([agm(3), agm(4), agm(1)])
})

test('scans are not saved for an order that could not be read', async () => {
  const practice = await openAbove(saved)
  await scan(agm(1))
  practice.lose('sfa order/orderInfo')
  await reloadApp()
  await says(/网络异常/)
  practice.restore()
  goBack()
  await isOn('/sfa/pages/uniqueCode/index')
  await expect.element(page.getByText('是否保存已扫码条码？')).not.toBeInTheDocument()
  openPage(scanning, { orderId: saved })
  await scannedCodes().toEqual([agm(2001), agm(2002), agm(1)])
})

test('a delivery waits until what a colleague has delivered meanwhile is on the screen', async () => {
  const practice = await open(toDeliver)
  await scan(agm(1), agm(2))
  orderIn(practice, toDeliver).lines[0].codes.push(agm(3))
  await confirm()
  await says('记录已有变化，请核对')
  await says('待配送数量：3')
  expect(practice.sent(send)).toEqual([])
  await tap('确认送达')
  await says('是否确认扫码这2只电池？（订单还有1只未扫码）')
  await answer()
  await isOn(result)
})

test('an order that was read before it showed as taken is delivered at once', async () => {
  const practice = await open(sampleOrders.toTake)
  await scan(agm(1))
  orderIn(practice, sampleOrders.toTake).orderStatus = 20
  await confirm()
  await isOn(result)
})

test('a battery that was removed stays so while the saved rows are refused', async () => {
  const practice = await open(saved)
  await scannedCodes().toEqual([agm(2001), agm(2002)])
  await tap(`移除 ${agm(2001)}`)
  practice.refuse('sfa order/orderBarcodeTempInfo', '系统繁忙')
  await reloadApp()
  await says('已扫码：0')
  practice.restore()
  await reloadApp()
  await scannedCodes().toEqual([agm(2002)])
})

test('nothing is scanned on top of saved rows that could not be read', async () => {
  const practice = await openAbove(toDeliver)
  await says('已扫码：0')
  practice.lose('sfa order/orderBarcodeTempInfo')
  openPage(scanning, { orderId: saved })
  await says(/网络异常/)
  practice.restore()
  await page.getByRole('button', { name: /重试|重新/ }).click()
  await scannedCodes().toEqual([agm(2001), agm(2002)])
})
