import { expect, test } from 'vitest'
import { problemOf } from '@/common/forms/checks'
import { dealerChecks, dealerFields, restoreDealer } from '@/customerVisit/oilForm/dealer'
import { rowChecks, totalStock } from '@/customerVisit/oilForm/models'
import { restoreShop, shopChecks, shopFields, superiorIn } from '@/customerVisit/oilForm/shop'

const row = (goodsModel: string, goodsInventory = '1', monthSaleCount = '1') => ({
  goodsModel,
  goodsInventory,
  monthSaleCount,
})
const stored = {
  visitGoal: '回款,其他',
  purchaseCount: 0,
  zdCount: 0,
  monthZdCount: '3',
  jxsMonthAvgShipment: '12',
  addZdCount: 0,
  zdPayedCount: '30天',
  batteryActiveZdCount: '0',
  oliPersonnelRatio: '兼职',
  todayFinishItem: '完成盘点,下单补货',
  todayOtherFinishItem: '已沟通',
  nextVisitPlanGoal: '带样品',
  activeUserCount: 7,
  oilEpCount: null,
  vlmVisitShipmentGoods: [{ goodsModel: '5W-30 4L', goodsInventory: 0, monthSaleCount: 0, id: 8 }],
}
const dealer = () => restoreDealer(stored)

test('a stored dealer visit goes back as it came: 0 is a figure, also as the whole stock', () => {
  expect(problemOf(dealerChecks(dealer()))).toBeUndefined()
  expect(dealerFields(dealer())).toMatchObject({
    visitGoal: '回款,其他',
    purchaseCount: '0',
    zdCount: '0',
    addZdCount: '0',
    activeUserCount: '7',
    oilEpCount: '',
    goodsShipmentJson: '[{"goodsModel":"5W-30 4L","goodsInventory":"0","monthSaleCount":"0"}]',
    visitRemark: '完成盘点,下单补货,已沟通',
  })
})

test.each([
  [{ visitGoal: '', zdCount: '' }, '本次拜访目的不能为空'],
  // A stored total says nothing: nobody has looked at the stock.
  [{ models: [], purchaseCount: '0' }, '本品总库存不能为空'],
  [{ zdCount: '', monthZdCount: '' }, '终端数量(家)不能为空'],
  [{ monthZdCount: '' }, '活跃采购的终端数量(家)不能为空'],
  [{ jxsMonthAvgShipment: '' }, '该经销商月均出货(万)不能为空'],
  [{ addZdCount: '' }, '近一个月新增终端数量不能为空'],
  [{ zdPayedCount: '' }, '终端平均回款周期不能为空'],
  [{ batteryActiveZdCount: '' }, '电池活跃终端数量不能为空'],
  [{ oliPersonnelRatio: '' }, '请选择机油人员配比情况'],
  [{ todayFinishItem: '' }, '今日完成事项不能为空'],
  [{ todayOtherFinishItem: '' }, '今日完成事项补充说明不能为空'],
  [{ nextVisitPlanGoal: '' }, '请输入下次拜访工作计划和目标'],
])('a dealer visit with %j says "%s"', (change, message) =>
  expect(problemOf(dealerChecks({ ...dealer(), ...change }))).toBe(message),
)

test.each([
  [{ replenishmentAmount: '' }, '当次补货金额(元)不能为零'],
  [{ replenishmentAmount: '0.00' }, '当次补货金额(元)不能为零'],
  [{ photos: ['1'] }, '当次补货照片必须大于2张'],
  [{ photos: ['1', '2'] }, undefined],
  [{ visitRemark: '' }, '拜访小结不能为空'],
])('a shop visit with %j says "%s"', (change, message) => {
  const open = { replenishmentAmount: 150, replenishmentAttachment: '1,2,3', visitRemark: '已补货' }
  const form = restoreShop(open, { name: '', mobile: '' })
  expect(problemOf(shopChecks({ ...form, ...change }))).toBe(message)
})

test.each([
  ['润达油品,13900000610', { name: '润达油品', mobile: '13900000610' }],
  ['润达,汉口店,13900000610', { name: '润达,汉口店', mobile: '13900000610' }],
  ['润达油品,', { name: '润达油品', mobile: '' }],
  [',', undefined],
  ['', undefined],
  [null, undefined],
])('the dealer of a visit, stored as "%s"', (text, superior) => expect(superiorIn(text)).toEqual(superior))

test('the dealer that was saved with a visit goes before the one on record', () => {
  const known = { name: '众诚', mobile: '138' }
  expect(shopFields(restoreShop({ puserId: '润达,139' }, known)).pUserId).toBe('润达,139')
  expect(shopFields(restoreShop({ puserId: ',' }, known)).pUserId).toBe('众诚,138')
  expect(shopFields(restoreShop({}, { name: '', mobile: '' }))).toMatchObject({
    pUserId: ',',
    hasReplenishment: '0',
    replenishmentAttachment: '',
  })
  // One that could not be read is not overwritten.
  expect(shopFields(restoreShop({}, { name: '', mobile: '' }), false)).not.toHaveProperty('pUserId')
})

const rows = [row('5W-30'), row('5W-40')]
test.each([
  [row('', '', ''), undefined, '型号不能为空'],
  [row('0W-20', '', ''), undefined, '库存不能为空'],
  [row('0W-20', '0', ''), undefined, '销量不能为空'],
  [row('0W-20', '0', '0'), undefined, undefined],
  [row('5W-40'), undefined, '不能选择重复型号'],
  [row('5W-40'), 0, '不能选择重复型号'],
  [row('5W-40'), 1, undefined],
])('the model row %j at position %s says "%s"', (entry, at, message) =>
  expect(problemOf(rowChecks(entry, rows, at))).toBe(message),
)

test('the total stock adds up numbers, and there is none without a model', () => {
  expect([[row('a', '3'), row('b', '12')], [row('a', '0')], []].map(totalStock)).toEqual(['15', '0', ''])
})
