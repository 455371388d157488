import { beforeEach, expect, it } from 'vitest'
import { requests } from '@/common/requests/backend'
import type { BackendReply } from '@/common/requests/reply'
import { http } from '@/platform/http'
import { startPractice } from '../../practice/index'
import { sampleOrders as outOrders } from '../../practice/oldBatteries/samples'
import type { Practice } from '../../practice/practice'
import { dealers, fieldRep } from '../../practice/sales/dealers'
import { codeOf, skus } from '../../practice/sales/goods'
import { saveRepOrder } from '../../practice/sales/placing'
import { sampleAfterSales, sampleCodes, sampleOrders as orders } from '../../practice/sales/samples'
import { tokenOf, userByAccount } from '../../practice/users'
import { ask, type Row } from './ask'

const { shop, provider, several } = dealers
const rep = fieldRep.userId
const wrongState = '订单状态已变更，请刷新后查看'
const notYours = '无权操作该订单'

let practice: Practice
beforeEach(() => {
  practice = startPractice()
  http.send = practice.send
})

const sfa = async <Data = Row>(path: string, fields: object) =>
  (await requests.sfa<Data>(path, { ...fields })) as BackendReply & { data: Data }
const rows = async (path: string, fields: object) => (await sfa<Row[]>(path, fields)).data
const read = async (orderId: unknown) =>
  (await sfa<{ order: Row; orderGoods: Row[]; robDealers?: Row[] }>('order/orderInfo', { orderId })).data

const choose = (goodsSku: string, goodsCount: number, actId = 0, userId = shop) =>
  sfa('actOrder/updateSfaGoodsCart', { userId, actId, goodsType: 'add', goodsSku, goodsCount })
const cart = (actId = 0, userId = shop) => rows('actOrder/querySfaGoodsCartList', { actId, userId })

async function submit(actId = 0, more: object = {}) {
  const groups = await rows('actOrder/querySfaPreOrderList', { actId, userId: shop, psUserId: shop })
  const fields = { dealerId: shop, userId: shop, actId, actType: 1, dataArray: JSON.stringify(groups) }
  return sfa<Row[]>('order/submitOrders', { ...fields, ...more })
}

const listOf = (codes: string[]) => JSON.stringify(codes.map(barcode => ({ barcode })))
const deliver = (orderId: unknown, codes: string[]) =>
  sfa('actOrder/sendOrder', { orderId, userId: provider, barcodeList: listOf(codes) })
const agm60 = (...numbers: number[]) => numbers.map(number => codeOf(skus.agm60, number))

async function apply(orderId: string, goodsCount: number, codes: string[] = []) {
  const { orderGoodsId } = (await read(orderId)).orderGoods[0]
  return sfa('order/addAfterSale', {
    orderId,
    dealerId: shop,
    goodsArray: JSON.stringify([{ orderGoodsId, goodsCount }]),
    barcodeArray: JSON.stringify([{ orderGoodsId, barcode: codes.join(',') }]),
  })
}
const pass = (sfaAfterSaleOrderId: unknown, dealerId = provider) =>
  sfa('order/afterSaleOrderAudit', { sfaAfterSaleOrderId, dealerId, status: 1 })

it('makes one order for each supplier out of a cart, and empties that cart alone', async () => {
  await choose(skus.set, 3)
  await choose(skus.lithium, 1)
  await choose(skus.marine, 2, 3)
  expect(await rows('actOrder/querySfaPreOrderList', { actId: 0, userId: shop })).toMatchObject([
    { distId: provider, count: 3, amount: 3599.7 },
    { distId: dealers.lithiumWholesaler, count: 1 },
  ])
  expect((await submit(0, { addrId: `${provider}1` })).message).toContain('收货地址不存在')
  expect(await cart()).toHaveLength(2)

  const { data: placed } = await submit(0, { addrId: `${shop}1` })
  expect(placed).toHaveLength(2)
  expect(await read(placed[0].orderId)).toMatchObject({
    order: { orderType: 'ZD_DELI', orderStatus: 10, supperId: provider, receiveName: '仓库 李师傅' },
    orderGoods: [{ goodsSku: skus.set, freeCount: 3 }],
  })
  expect([(await cart()).length, (await cart(3)).length]).toEqual([0, 1])
})

it("holds a buyer to a promotion's quota over all its orders, and to its time", async () => {
  await choose(skus.agm60, 4, 2)
  expect((await submit(2)).status).toBe(200)
  await choose(skus.agm60, 2, 2)
  expect((await submit(2)).message).toBe('每个终端限购5只')
  await choose(skus.agm60, 0, 2)
  await choose(skus.plain60, 1, 2)
  expect((await submit(2)).message).toBe('活动已结束')
})

it('finds a dealer by either of its ids, and names it by that of its record', async () => {
  userByAccount(practice.world, 'shop')!.accounts.sfa!.userRecordId = '800201'
  await choose(skus.agm60, 1)
  const { orderId } = (await submit(0, { dealerId: '800201' })).data[0]
  expect((await read(orderId)).order.dealerId).toBe('800201')
  expect((await sfa('sfaDealer/querySfaDealer', { dealerId: '800201' })).data.sfa_user_id).toBe(shop)
  expect(await cart()).toEqual([])
  expect((await sfa('order/orderListXCX', { supperId: '' })).status).toBe(500)
})

it.each<[string, keyof typeof orders, string, object, number | string]>([
  ['robOrder', 'toTake', provider, { supperId: provider }, 20],
  ['robOrder', 'toTake', several, { supperId: several }, notYours],
  ['robOrder', 'cancelled', provider, { supperId: provider }, wrongState],
  ['confirmOrder', 'toConfirm', provider, {}, 20],
  ['confirmOrder', 'toConfirm', shop, {}, notYours],
  ['confirmOrder', 'counted', rep, { pics: '9003' }, 40],
  ['sendOrder', 'toShip', rep, {}, 30],
  ['sendOrder', 'toConfirm', provider, {}, wrongState],
  ['receiveOrder', 'toReceive', rep, { pics: '9001,9003' }, 40],
  ['receiveOrder', 'toReceive', rep, { pics: '' }, '请上传1至3张签收照片'],
  ['cancleOrder', 'repClosed', rep, { cancleReson: '供货商超时' }, -10],
  ['cancleOrder', 'received', rep, { cancleReson: '供货商超时' }, wrongState],
  ['chooseSupplier', 'toAssign', rep, { supperId: several }, 10],
])('%s on the order %s by %s', async (step, name, userId, more, outcome) => {
  const orderId = orders[name]
  const before = (await read(orderId)).order.orderStatus
  const { message } = await sfa(`order/${step}`, { orderId, userId, ...more })
  const after = (await read(orderId)).order.orderStatus
  expect([message, after]).toEqual(typeof outcome === 'string' ? [outcome, before] : [undefined, outcome])
})

it('gives an offered order to the first supplier that grabs it', async () => {
  const orderId = orders.toGrab
  const isListed = async (supperId: string) =>
    (await rows('order/orderListXCX', { supperId })).some(row => row.orderId === orderId)
  const grab = (id: string) => sfa('order/robOrder', { orderId, userId: id, supperId: id })
  expect([await isListed(provider), await isListed(several)]).toEqual([true, true])
  await grab(several)
  expect((await grab(provider)).message).toBe('订单已被其他供货商抢走')
  expect([await isListed(provider), await isListed(several)]).toEqual([false, true])
})

it("keeps an edited telephone order's number and address, and offers it to several", async () => {
  const goodsArray = JSON.stringify([{ goodsSku: skus.efb, goodsCount: '2' }])
  const fields = { orderId: '', userId: rep, dealerId: shop, addrId: `${shop}2`, supperIds: provider, goodsArray }
  const { orderId } = saveRepOrder(practice.world, fields) as { orderId: string }
  expect((await read(orderId)).order).toMatchObject({ orderType: 'MOBILE', orderStatus: 0 })

  saveRepOrder(practice.world, { ...fields, orderId, addrId: '', supperIds: `${provider},${several}` })
  const { order, robDealers } = await read(orderId)
  expect(order).toMatchObject({ orderStatus: 10, supperName: '', receiveName: '门店收货' })
  expect(robDealers).toHaveLength(2)
  expect((await rows('order/orderListXCX', { dealerId: fieldRep.userRecordId }))[0].orderId).toBe(orderId)
})

it('delivers all codes of a list or none, each once, and completes the order with the last', async () => {
  const orderId = orders.toDeliver
  expect((await deliver(orderId, agm60(1, 2, 3, 4, 5))).message).toContain('超过未配送数量')
  expect((await deliver(orderId, agm60(1, 1001))).message).toContain('配送过了')
  expect((await deliver(orderId, agm60(1, 2001))).message).toContain('已经保存在订单')
  expect((await read(orderId)).order.sendCount).toBe(0)

  await sfa('actOrder/deleteBarcodeTemp', { barcode: agm60(2001)[0] })
  await sfa('actOrder/saveBarcode', { orderId, barcodeList: listOf(agm60(1, 2001)) })
  expect((await deliver(orderId, agm60(1, 2001))).data).toMatchObject({ goodsCount: 4, sendCount: 2 })
  expect(await rows('order/orderBarcodeTempInfo', { orderId })).toEqual([])
  expect(await read(orderId)).toMatchObject({ order: { orderStatus: 20 }, orderGoods: [{ freeCount: 2 }] })
  await deliver(orderId, agm60(2, 3))
  expect((await read(orderId)).order.orderStatus).toBe(40)
  expect(await rows('order/orderListXCX', { dealerId: shop, orderKeyWord: agm60(3)[0] })).toMatchObject([{ orderId }])
})

it('takes a battery back once, by the word of the other party, and lets it go out again', async () => {
  const [code] = agm60(1001)
  const id = (await apply(orders.delivered, 1, [code])).data.sfaAfterSaleOrderId
  expect((await apply(orders.delivered, 1, [code])).message).toContain('不可申请售后')
  expect((await pass(id, shop)).message).toBe('无权操作该售后单')
  await pass(id)
  expect((await sfa('order/afterSaleCancel', { sfaAfterSaleOrderId: id, dealerId: shop })).message).toContain('已处理')
  expect((await read(orders.delivered)).orderGoods).toMatchObject([
    { afterSaleCount: 1, afterSaleCountAudit: 0, afterSaleBarcode: code, freeCount: 0 },
  ])
  expect((await deliver(orders.toDeliver, [code])).status).toBe(200)
})

it('takes undelivered batteries off an order, unless they went out meanwhile', async () => {
  const orderId = orders.toDeliver
  const first = (await apply(orderId, 3)).data.sfaAfterSaleOrderId
  expect((await apply(orderId, 2)).message).toContain('超过可售后数量')
  await deliver(orderId, agm60(1, 2))
  expect((await pass(first)).message).toContain('已经配送')

  await sfa('order/afterSaleCancel', { sfaAfterSaleOrderId: first, dealerId: shop })
  await pass((await apply(orderId, 2)).data.sfaAfterSaleOrderId)
  expect(await read(orderId)).toMatchObject({ order: { orderStatus: 40 }, orderGoods: [{ freeCount: 0 }] })
})

it('takes a list into stock whole or not at all, and names the document that it belongs to', async () => {
  const stockIn = async (inStorageDealerId: string, ...codes: string[]) => {
    const inStorageGoodsJson = JSON.stringify(codes.map(barCode => ({ barCode })))
    return (await sfa('goodsStorage/saveGoodsStorageInfo', { inStorageDealerId, inStorageGoodsJson })).data
  }
  const [fresh] = agm60(1)
  const held = () => rows('goodsStorage/getGoodsStorageList', { dealerId: shop, goodsBarCode: fresh })
  expect(await stockIn(shop, fresh, sampleCodes.inShop)).toMatchObject({ code: -1, barcodeList: [sampleCodes.inShop] })
  expect(await held()).toEqual([])
  expect(await stockIn(shop, fresh)).toMatchObject({ inStorageCount: 1, inStorageNo: '666' })
  expect(await held()).toMatchObject([{ goodsStatus: 2 }])

  const { inStorageNo } = await stockIn(shop, sampleCodes.atProvider)
  expect(await rows('order/orderListXCX', { supperId: provider, orderKeyWord: sampleCodes.atProvider })).toMatchObject([
    { orderNo: inStorageNo, orderStatus: '40' },
  ])
  expect((await stockIn(provider, sampleCodes.returned)).inStorageNo).toContain(sampleAfterSales.passed)
})

it('ties a purchase to the old-battery order that it is traded for', async () => {
  requests.setToken(tokenOf('100201'))
  const tradeIn = practice.world.outOrders.get(outOrders.tradeIn)!
  await ask('/outOrderAppController/addPurchaseOrder', { orderId: tradeIn.outId, purchaseOrderId: orders.toTake })
  expect((await read(orders.toTake)).order.outNo).toBe(tradeIn.outNo)
})

it("gives a shop its provider's prices as those of its city", async () => {
  requests.setToken(tokenOf('100201'))
  const prices = async (recordId: string) =>
    (await ask<Row[]>('BaseRecordInfoService/queryRecordPriceList', { queryType: 3, recordId, gpUserType: 2 })).data
  expect(await prices('200201')).not.toEqual([])
  expect(await prices('200201')).toEqual(await prices('200101'))
})
