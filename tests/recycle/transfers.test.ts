import { expect, test } from 'vitest'
import { transferOperations } from '@/recycle/transfers/actions'
import { transportTime } from '@/recycle/transfers/duration'
import { amountText, tonnesText, weightText } from '@/recycle/transfers/figures'
import { ledgerOf, settlementTotals } from '@/recycle/transfers/ledger'
import { figuresProblem } from '@/recycle/transfers/receipt'
import { sideOf, transferRole, transferStateText } from '@/recycle/transfers/states'

test.each([
  ['SCZX', ['detail', 'detail', 'void', 'detail', 'detail']],
  ['JZZYD', ['detail', 'detail', 'void', 'detail', 'detail']],
  ['SCZX_SJ', ['start,code', 'finish,code', 'code', '', '']],
  ['HSGC', ['', '', 'scan,store', '', '']],
  ['YWJL', ['', '', '', '', '']],
])('the buttons of %s, state by state', (platform, buttons) => {
  const states = [10, '20', '30', 40, 50]
  expect(states.map(toStatsu => transferOperations(transferRole(platform), { toStatsu }).join())).toEqual(buttons)
})

test.each([
  ['SCZX_SJ', '7', '7', ''],
  ['HSGC', 7, '7', '待入库'],
  ['HSGC', '8', '7', '运输中'],
  ['', '', '', '运输中'],
])('on the road, %s of company %s reads an order to %s as "%s"', (platform, company, toFactoryId, text) => {
  expect(transferStateText(20, sideOf({ toId: '1', toFactoryId }, platform, company as string))).toBe(text)
})

test.each([
  [1500, '', '1天1小时'],
  ['61', '2026-03-02 06:00:00', '1小时1分钟'],
  [59.9, '', '59分钟'],
  ['0', '2026-03-02 09:29:30', '2小时30分钟'],
  [null, '2026-03-04 13:30:00', '0分钟'],
  ['', '', '0分钟'],
])('a transport of %s minutes, begun at "%s", took %s', (minutes, start, text) => {
  const order = { toTransportDeliverLength: minutes, toTransportDeliverStartTime: start }
  expect(transportTime(order, new Date(2026, 2, 2, 12).getTime())).toBe(text)
})

test('the ledger follows the type list, sums plain numbers only and counts a card once', () => {
  const { groups, cards, couponWeight } = ledgerOf(
    [
      {
        tgGoodsType: 'B',
        tgGoodsWeight: 0.1,
        tgGoodsPrice: '--',
        hasCashCoupon: '1',
        warrantList: [{ warranty_id: 1 }],
      },
      { tgGoodsType: 'A', tgGoodsWeight: '1.234567', tgGoodsPrice: 10.5, warrantList: '' },
      {
        tgGoodsType: 'B',
        tgGoodsWeight: '0.2',
        tgGoodsPrice: 0,
        warrantList: [{ warranty_id: 2 }, { warranty_id: '1' }],
      },
      { tgGoodsType: 'B', tgGoodsWeight: -3, hasCashCoupon: 1 },
      { tgGoodsType: 'unlisted', tgGoodsWeight: 2, hasCashCoupon: 1 },
    ],
    ['A', 'unused', 'B'],
  )
  expect(
    groups.map(group => [group.typeName, group.lines.length, tonnesText(group.weight), amountText(group.amount)]),
  ).toEqual([
    ['A', 1, '1.23457', '10.50'],
    ['B', 3, '0.3', '--'],
  ])
  expect(cards.map(card => Number(card.warranty_id))).toEqual([1, 2])
  expect(couponWeight.toNumber()).toBe(2.1)
})

test.each([
  [{}, 0, '合计￥100.3 旧电金额￥100.3 额度回款金额￥0 需付转运点金额￥100.30'],
  [{ edhk: '0', toFines: '0', toAllowance: null }, '', '合计￥100.3 旧电金额￥100.3 需付转运点金额￥100.30'],
  [
    { edhk: 50, toFines: '20', toAllowance: 5.5 },
    12,
    '合计￥97.8 旧电金额￥100.3 提现金额￥12 混装电池罚款-￥20 联单补贴￥5.5 额度回款金额￥50 需付转运点金额￥47.80',
  ],
])('the totals of a settlement with %o', (order, tgCouponPrice, text) => {
  const rows = settlementTotals(order, [{ tgTotalPrice: 100.1, tgCouponPrice }, { tgTotalPrice: '0.2' }])
  expect(rows.map(row => row.join('')).join(' ')).toBe(text)
})

const typed = (toTotalCarWeight: string, toTotalActualWeight: string, toTotalActualPrice: string) => ({
  toTotalCarWeight,
  toTotalActualWeight,
  toTotalActualPrice,
})

test('a weight that is not known is no 0', () => {
  expect(['', null, undefined, 0, '2.500000'].map(weight => weightText(weight))).toEqual([
    '--',
    '--',
    '--',
    '0吨',
    '2.5吨',
  ])
})

test.each([
  ['1.', '', '', '毛重需为数字'],
  ['1', '', 'x', '请输入净重'],
  ['1', ' 1', '', '净重需为数字'],
  ['1', '1', '', '请输入结算金额'],
  ['1', '1', '-5', '结算金额需为数字'],
  ['0', '02.1234567', '0', undefined],
])('storing with "%s", "%s" and "%s": %s', (gross, net, amount, problem) => {
  expect(figuresProblem(typed(gross, net, amount))).toBe(problem)
})
