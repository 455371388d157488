import { expect, test } from 'vitest'
import { footOf, isWorking, locksOf, moneyOf, viewOf, type DetailQuery } from '@/recycle/orderDetail/rules'
import type { OutOrderDetail, OutOrderHeader, ReceivingOrder } from '@/recycle/orders/records'

const detailOf = (order: Partial<OutOrderHeader>, receivingOrder: ReceivingOrder = {}): OutOrderDetail => ({
  order: { outId: '1', outRecycleId: 'S', outRecycleNetworkId: 'B', outRecycleType: 'HSWD', ...order },
  receivingOrder,
  goodsList: [],
  warrantyList: [],
  recordInvoice: {},
})

const viewers = {
  buyer: [{}, 'B', 'FWS'],
  seller: [{}, 'S', 'ZDS'],
  'selling provider': [{}, 'S', 'FWS'],
  'confirming provider': [{ nochange: '1' }, 'S', 'FWS'],
  'scanning seller': [{ scan: '1' }, 'S', 'ZDS'],
  manager: [{ ywjl: '1' }, '', 'YWJL'],
} satisfies Record<string, [Partial<DetailQuery>, company: string, userType: string]>
type Who = keyof typeof viewers

function seenBy(who: Who, { order }: OutOrderDetail) {
  const [query, company, userType] = viewers[who]
  return viewOf(order, query, company, userType)
}

const unpaid = { order_status: 1 }

test.each<[Who, Partial<OutOrderHeader>, ReceivingOrder, string]>([
  ['buyer', { outStatus: 10 }, {}, 'refuse receive'],
  ['buyer', { outStatus: '15' }, {}, 'void'],
  ['buyer', { outStatus: 15 }, unpaid, ''],
  ['buyer', { outStatus: 5 }, {}, ''],
  ['seller', { outStatus: '10' }, {}, 'void'],
  ['seller', { outStatus: 10, purchaseOrderStatus: '30' }, {}, ''],
  ['seller', { outStatus: 10, purchaseOrderStatus: 40 }, {}, ''],
  ['seller', { outStatus: 5 }, {}, 'void'],
  ['seller', { outStatus: 15 }, unpaid, 'confirm'],
  ['seller', { outStatus: 30 }, {}, ''],
  ['scanning seller', { outStatus: 10 }, {}, ''],
  ['scanning seller', { outStatus: 15 }, {}, 'void'],
  ['manager', { outStatus: 10 }, {}, 'void'],
  ['manager', { outStatus: 15 }, unpaid, ''],
  ['manager', { outStatus: 5 }, {}, ''],
  // A car owner who has not claimed the money.
  ['buyer', { outStatus: 10, outRecycleType: 'CZ' }, unpaid, 'void refuse receive'],
  ['seller', { outStatus: 10, outRecycleType: 'CZ' }, unpaid, 'void'],
  ['manager', { outStatus: 30, outRecycleType: 'CZ' }, unpaid, 'void'],
  ['buyer', { outStatus: -10, outRecycleType: 'CZ' }, unpaid, ''],
])('the %s of %j with the payment %j can: %s', (who, order, payment, buttons) => {
  const detail = detailOf(order, payment)
  expect(footOf(detail, seenBy(who, detail)).buttons.join(' ')).toBe(buttons)
})

test('a user without a company is not the buyer of an order without one', () => {
  const { order } = detailOf({ outRecycleNetworkId: '' })
  expect(viewOf(order, {}, '', '')).toMatchObject({ side: 'seller', scan: false })
})

test.each<[Who, number, boolean]>([
  ['seller', 5, true],
  ['buyer', 5, false],
  ['selling provider', 15, true],
  ['confirming provider', 15, false],
  ['seller', 15, false],
  ['buyer', 30, false],
])('the %s of an order in %i works on its lines: %s', (who, outStatus, working) => {
  const detail = detailOf({ outStatus })
  expect(isWorking(detail.order, seenBy(who, detail))).toBe(working)
})

test('a shop that confirms keeps the pieces open; an unpaid car owner shuts every input', () => {
  const [received, carOwner] = [detailOf({ outStatus: 15 }), detailOf({ outStatus: 10, outRecycleType: 'CZ' }, unpaid)]
  expect(locksOf(received, seenBy('seller', received))).toEqual({ pieces: false, rows: true })
  expect(locksOf(carOwner, seenBy('buyer', carOwner))).toEqual({ pieces: true, rows: true })
})

test.each<[Partial<OutOrderHeader>, ReceivingOrder, working: boolean, string | undefined]>([
  [{ hkAmount: 20 }, { amount: '0.00' }, true, undefined],
  [
    { outRecycleType: 'CZ' },
    { amount: '60.50', receipt_order_type: '支付到车主', gcName: '甲厂' },
    true,
    '额度支付（支付给车主）：60.5 代付工厂：甲厂',
  ],
  [{ hkAmount: '20.10' }, { amount: 60 }, true, '本次额度回款：20.1 线下结算：80.2'],
  [
    { hkAmount: '0' },
    { amount: '60.10', gcName: '甲厂' },
    true,
    '工厂代付金额：60.1 代付工厂：甲厂 自己支付金额：40.2',
  ],
  [
    { outRecycleType: 'SCZX', hkAmount: 20 },
    { amount: '60.10', gcName: '甲厂' },
    false,
    '工厂代付金额(元)：60.10 代付工厂：甲厂 自己支付金额(元)：40.2',
  ],
])('the payment of %j with %j', (order, payment, working, text) => {
  const money = moneyOf(detailOf(order, payment), '100.30', working)
  expect(money?.rows.map(row => row.join('')).join(' ')).toBe(text)
})
