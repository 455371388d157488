import { describe, expect, test } from 'vitest'
import { listFilter, inOrder } from '@/qualityBattery/orders/calls'
import { auditProblem, firstTest, holds, mergedLines, testedLines, testProblem } from '@/qualityBattery/orders/lines'
import {
  auditText,
  entryOf,
  footOf,
  isOnBehalf,
  opensForm,
  rowAction,
  tabsOf,
  type Viewer,
} from '@/qualityBattery/orders/rules'
import type { RepairListMode, RepairOrder, RepairOrderLine } from '@/qualityBattery/repairs/records'

const shop: Viewer = { userId: '1', userType: 'ZDS' }
const provider: Viewer = { userId: '2', userType: 'FWS' }
const engineer: Viewer = { userId: '3', userType: 'FWGCS' }

const by = (creator: Viewer, orderStatus: number, more: Partial<RepairOrder> = {}): RepairOrder => ({
  orderNo: 'CD1',
  orderStatus: String(orderStatus),
  orderCreateUserId: Number(creator.userId),
  orderCreateUserType: creator.userType,
  ...more,
})

describe('who may do what', () => {
  // The order's creator, who looks in which mode: then, for the states 0 to 4, the button of the row, whether the row
  // opens the form, and the foot of the detail.
  test.each<[string, Viewer, Viewer, RepairListMode, string]>([
    [
      'a shop, its own',
      shop,
      shop,
      'myOrder',
      'delete form form, withdraw - back, - - back, - - rate, delete form back',
    ],
    ['a shop, its provider’s', provider, shop, 'myOrder', '- - back, - - back, - - back, - - rate, - - back'],
    [
      'a provider, its own',
      provider,
      provider,
      'myOrder',
      'delete form form, - - test, withdraw - back, - - rate, delete form back',
    ],
    ['a provider, a shop’s', shop, provider, 'orderTest', '- form back, - - test, - - back, - - rate, - form back'],
    ['an engineer', shop, engineer, 'orderAudit', '- - back, - - back, - - audit, - - back, - - back'],
    [
      'an engineer outside its audits',
      shop,
      engineer,
      'myOrder',
      '- form back, - - back, - - back, - - back, - form back',
    ],
  ])('%s', (_, creator, viewer, mode, expected) => {
    const found = [0, 1, 2, 3, 4].map(state => {
      const order = by(creator, state)
      return [
        rowAction(order, mode, viewer) ?? '-',
        opensForm(order, mode, viewer) ? 'form' : '-',
        footOf(order, mode, viewer),
      ].join(' ')
    })
    expect(found.join(', ')).toBe(expected)
  })

  test('an order without a creator is nobody’s', () => {
    const order: RepairOrder = { orderNo: 'CD1', orderStatus: 0, orderCreateUserId: '' }
    expect(rowAction(order, 'myOrder', { userId: '' })).toBeUndefined()
    expect(footOf(order, 'myOrder', {})).toBe('back')
  })

  test('each party rates once, whatever others have rated', () => {
    const order = by(shop, 3, { orderAppraiseList: [{ typeId: 1, userType: 'FWS' }] })
    expect(footOf(order, 'myOrder', shop)).toBe('back')
    expect(footOf(order, 'orderTest', provider)).toBe('rate')
  })

  test.each<[Viewer, RepairListMode, string]>([
    [provider, 'orderTest', '- test - - -'],
    [provider, 'myOrder', '- - - - -'],
    [shop, 'orderTest', '- - - - -'],
    [engineer, 'orderAudit', '- - correction - -'],
  ])('$userType enters a battery’s values', (viewer, mode, expected) => {
    const found = [0, 1, 2, 3, 4].map(state => entryOf(by(shop, state), mode, viewer) ?? '-')
    expect(found.join(' ')).toBe(expected)
  })
})

test('the outcome of an audit stands also on an order that waits for its second test', () => {
  const audited = { orderAuditServerId: 3 }
  const orders = [by(shop, 1), by(shop, 1, audited), by(shop, 2, audited), by(shop, 3, audited), by(provider, 4)]
  expect(orders.map(auditText)).toEqual(['', '审核不通过', '', '审核通过', '审核不通过'])
})

test('only a provider’s order can be on behalf of a shop', () => {
  const named = { orderZdsUserId: '1', orderZdsUserName: '宏顺' }
  const orders = [by(provider, 1, named), by(shop, 1, named), by(provider, 1, { orderZdsUserId: 0 })]
  expect(orders.map(isOnBehalf)).toEqual([true, false, false])
})

test.each<[Viewer, RepairListMode, string, string[]]>([
  [shop, 'myOrder', ',0,1,2,3', ['', '1', '', '']],
  [provider, 'myOrder', ',5,2,3', ['2', '', '2', '']],
  [provider, 'orderTest', '1,2,3', ['', '', '2', '']],
  [engineer, 'orderAudit', '2,7', ['', '', '', '3']],
])('$userType lists its orders', (viewer, mode, tabs, [creator, owner, tester, auditor]) => {
  expect(String(tabsOf(mode, viewer).map(({ code }) => code))).toBe(tabs)
  expect(listFilter(mode, viewer)).toEqual({
    orderCreateUserId: creator,
    orderZdsUserId: owner,
    orderCheckSupplierId: tester,
    orderAuditServerId: auditor,
  })
})

describe('the batteries of a test', () => {
  const reported = (goodsBarCode: string): RepairOrderLine => ({
    goodsBarCode,
    goodsVoltage: '11',
    goodsConductance: '300',
    ckCustomer: '楚天',
  })
  const measured = { goodsVoltage2: '10.6', goodsConductance2: '298', checkResult: '电池良好', hasChange: 0 }
  const order = (...goodsList: RepairOrderLine[]) => by(shop, 1, { goodsList })
  const codes = (lines: RepairOrderLine[]) => lines.map(({ goodsBarCode }) => goodsBarCode).join()

  test('unsent entries lie over the stored ones, and those of batteries that are gone do not count', () => {
    const sent = order(reported('A'), { ...reported('B'), ...measured }, reported('C'))
    const unsent = [
      { ...reported('C'), ...measured },
      { ...reported('A'), ...measured, goodsVoltage2: '9' },
      { ...reported('X'), ...measured },
    ]
    expect(mergedLines(sent, unsent).map(line => line.goodsVoltage2)).toEqual(['9', '10.6', '10.6'])
    expect(codes(testedLines(sent, unsent))).toBe('B,C,A')
    expect(testProblem(sent, unsent)).toBeUndefined()
    expect(auditProblem(sent, unsent)).toBeUndefined()
  })

  test('the first battery that lacks something is named', () => {
    const half = { ...reported('B'), checkResult: '其他' }
    const full = { ...reported('A'), ...measured }
    expect(testProblem(order(full, half, reported('C')), [])).toBe('电池条码为C的电池未检测，请检测完成再提交')
    expect(testProblem(order(full, half), [])).toBe('电池条码为B的电池未填写完整')
    expect(auditProblem(order(full, half), [])).toBe('电池编号B电压或电导未填写')
  })

  test.each([
    ['12.60', {}, true],
    ['12.7', {}, false],
    ['12.6', { hasChange: undefined }, false],
  ])('of %s V, %o, an order with 12.6 V and no replacement says: %s', (goodsVoltage2, others, isStored) => {
    const stored = order({ ...reported('A'), ...measured, goodsVoltage2: '12.6' })
    expect(holds(stored, [{ ...reported('A'), ...measured, goodsVoltage2, ...others }])).toBe(isStored)
  })

  test('a stored "no" stays, and nothing stored begins with a replacement', () => {
    const values = [measured, { hasChange: '0' }, { checkResult: '', hasChange: '' }, {}].map(stored => {
      const { checkResult, hasChange } = firstTest({ goodsBarCode: 'A', ...stored })
      return [checkResult, hasChange]
    })
    expect(values).toEqual([
      ['电池良好', 0],
      ['更换电池', 0],
      ['更换电池', 1],
      ['更换电池', 1],
    ])
  })
})

test('rated points go by their number, others behind them as they came', () => {
  const points = ['b', 10, '2', 'a'].map(typeId => ({ typeId }))
  expect(inOrder(points).map(({ typeId }) => typeId)).toEqual(['2', 10, 'b', 'a'])
})
