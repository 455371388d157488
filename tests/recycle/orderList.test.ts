import { expect, test } from 'vitest'
import { buyerPage, receiptPage, sellerPage } from '@/common/navigation/outOrderPages'
import { dayOf, monthAmount, rowOperations } from '@/recycle/orderList/rules'
import type { OutOrderRow } from '@/recycle/orders/records'

const tradeIn = { outPurchaseType: '2', purchaseOrderId: '' }
const carOwner = { outRecycleType: 'CZ', receivingOrderStatus: '1' }

test.each<[Partial<OutOrderRow>, buyer: string, seller: string]>([
  [{ outStatus: 10 }, 'refuse receive', 'void'],
  [{ outStatus: '10', ...tradeIn }, 'refuse receive tradeIn', 'void tradeIn'],
  [{ outStatus: 10, ...tradeIn, purchaseOrderId: '7', purchaseOrderStatus: 20 }, 'refuse receive', 'void'],
  [{ outStatus: 10, ...tradeIn, purchaseOrderId: '7', purchaseOrderStatus: '30' }, 'refuse receive', ''],
  [{ outStatus: 10, ...tradeIn, purchaseOrderId: '7', purchaseOrderStatus: 40 }, 'refuse receive', ''],
  [{ outStatus: 15, receivingOrderStatus: '' }, 'void', 'confirm'],
  [{ outStatus: 15, receivingOrderStatus: 1, outRecycleType: 'HSWD' }, '', 'confirm'],
  [{ outStatus: 15, ...tradeIn }, 'void tradeIn', 'confirm'],
  [{ outStatus: 30 }, '', ''],
  [{ outStatus: 30, ...tradeIn }, 'tradeIn', 'tradeIn'],
  [{ outStatus: 5, ...tradeIn }, 'tradeIn', 'void'],
  [{ outStatus: 10, ...carOwner }, 'refuse receive void pay', 'void'],
  [{ outStatus: 30, ...carOwner }, 'void pay', ''],
  [{ outStatus: 30, ...carOwner, receivingOrderStatus: 3 }, '', ''],
  [{ outStatus: '-10', ...carOwner, ...tradeIn }, '', ''],
])('the buttons of %j', (fields, buyer, seller) => {
  const row = { outId: '1', ...fields }
  expect(rowOperations(row, 'buyer').join(' ')).toBe(buyer)
  expect(rowOperations(row, 'seller').join(' ')).toBe(seller)
})

test('only what a centre sells to a transfer point opens on the pages of a transfer point', () => {
  const order = { outId: '1', outNo: 'HS1', outStatus: 15, outRecycleId: 'seller', outRecycleNetworkId: 'buyer' }
  const fromCentre = { ...order, sysPlatform: 'SCZX', outRecycleNetworkType: 'JZZYD' }
  const fromShop = { ...fromCentre, sysPlatform: 'HSWD' }
  const parties = { outId: '1', creditUserId: 'seller', recycleFactoryId: 'buyer' }
  const sale = '/recycle/pages/batterySale/saleOrderDetail'

  expect(buyerPage(fromCentre, true)).toEqual(['/recycle/pages/JZZYDSale/orderDet', parties])
  expect(receiptPage(fromCentre, true)).toEqual([
    '/recycle/pages/batterRecycle/queryOutOrderGoods',
    { ...parties, outNo: 'HS1', outStatus: 15 },
  ])
  for (const pageOf of [buyerPage, receiptPage])
    for (const target of [pageOf(fromShop, true), pageOf(fromCentre, false)])
      expect(target).toEqual([sale, { ...parties, orderType: 'rk', scan: 1 }])

  expect(sellerPage(fromCentre)).toEqual(['/recycle/pages/JZZYDSale/orderDet', { outId: '1' }])
  expect(sellerPage(fromShop)).toEqual([sale, { outId: '1', nochange: 1 }])
  expect(sellerPage({ ...fromCentre, outRecycleNetworkType: 'SCZX', outStatus: 10 })).toEqual([sale, { outId: '1' }])
})

test('missing amounts read 0, and a missing time has no day', () => {
  expect(['null', '', null, undefined, '12.50'].map(monthAmount)).toEqual([0, 0, 0, 0, '12.50'])
  expect(['2024-05-07 08:00:00', '2024-05-7', null].map(dayOf)).toEqual(['07', '', ''])
})
