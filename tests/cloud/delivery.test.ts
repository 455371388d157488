import { expect, test } from 'vitest'
import { batteryCount } from '@/cloud/deliveries/battery'
import type { JobCaller } from '@/cloud/jobs/caller'
import { deliveryActions } from '@/cloud/deliveries/deliveryActions'
import { jobFees, returnedGoods } from '@/cloud/deliveries/fees'
import { orderText } from '@/cloud/deliveries/orderText'
import type { FullJob } from '@/cloud/jobs/records'
import { afterSaleLabel, deliveryLabel } from '@/cloud/jobs/states'
import { serverTime } from '@/common/values/dates'
import { hoursText, shortTime } from '@/cloud/jobs/texts'

const top: JobCaller = {
  userId: '7',
  dealerId: '5',
  dealerStatus: '1',
  isSubProvider: false,
  userType: 1,
  accountType: '1',
}
const callers: Record<string, JobCaller> = {
  top,
  plain: { ...top, dealerStatus: '0' },
  sub: { ...top, dealerStatus: '0', isSubProvider: true },
  'top sub': { ...top, isSubProvider: true },
  staff: { ...top, userType: 2, accountType: '3' },
  nobody: { ...top, userId: '', dealerId: '' },
}

/** The buttons as text, the main ones with a star. */
const offered = (who: string, dStatus: string, dTransferStatus = '', dDistributeUserId = '', more = {}) =>
  deliveryActions({ tradeDistributeInfo: { dStatus, dTransferStatus, dDistributeUserId }, ...more }, callers[who])
    .map(({ name, main }) => name + (main ? '*' : ''))
    .join(' ')

test.each([
  ['top', '0', '', '', 'refuse transfer assign*'],
  ['sub', '0', '', '', 'refuse assign*'],
  ['plain', '5', '1', '', 'refuse transfer assign*'],
  ['top', '5', '1', '', 'callProvider transfer'],
  ['top sub', '5', '1', '', 'transfer'],
  ['top', '5', '2', '7', 'refuse start*'],
  ['top', '5', '2', '8', 'callStaff reassign'],
  ['top', '5', '', '7', ''],
  ['sub', '50', '1', '7', 'refuse start*'],
  ['sub', '60', '1', '7', 'refuse continue*'],
  ['sub', '20', '1', '8', 'refuse callStaff reassign*'],
  ['sub', '60', '1', '8', 'callStaff'],
  ['top', '30', '1', '8', 'callProvider transfer*'],
  ['top', '60', '1', '8', 'callProvider'],
  ['top', '10', '2', '7', 'refuse start*'],
  ['top', '60', '2', '7', 'refuse continue*'],
  ['top', '60', '2', '8', 'callStaff reassign'],
  ['top', '50', '', '7', ''],
  ['staff', '0', '2', '7', 'refuse start*'],
  ['staff', '50', '2', '7', 'refuse start*'],
  ['staff', '60', '2', '7', 'continue* refuse'],
  ['staff', '', '2', '7', ''],
  ['staff', '65', '2', '7', 'install*'],
  ['top', '65', '2', '8', 'install*'],
  ['top', '70', '2', '7', ''],
  ['staff', '80', '2', '7', ''],
  // Without an account nothing can be sent, and an assignee who is missing is not the user.
  ['nobody', '50', '2', '', ''],
])('%s, state "%s", handed "%s", to "%s": %s', (who, state, transfer, assignee, buttons) => {
  expect(offered(who, state, transfer, assignee)).toBe(buttons)
})

test('a closed trade and a held job offer nothing', () => {
  expect(offered('top', '65', '2', '7', { orderInfo: { orderStatus: '50' } })).toBe('')
  const tradeDistributeInfo = { dStatus: '0', dProcessStatus: '2' }
  expect(deliveryActions({ tradeDistributeInfo }, top)).toEqual([])
})

test.each([
  [{ dStatus: '80', orderStatus: '0' }, '服务完成', '退货成功'],
  [{ dStatus: '65', orderStatus: '50', dProcessStatus: '2' }, '交易关闭', '售后中'],
  [{ dStatus: '60', dProcessStatus: '2' }, '已挂起', '售后中'],
  [{ dStatus: '80', dProcessStatus: '2' }, '服务完成', '退货成功'],
  [{ dStatus: '5' }, '待接单', ''],
  [{ dStatus: '20' }, '', ''],
  [{ dStatus: '70' }, '', ''],
])('the labels of %o', (job, delivery, returned) => {
  expect([deliveryLabel(job), afterSaleLabel(job, 'returned')]).toEqual([delivery, returned])
})

test.each([
  [100, '1.66'],
  [90, '1.5'],
  [120, '2'],
  [80, '1.33'],
  [66, '1.1'],
  [-31.14, '-0.51'],
  [NaN, ''],
])('%s minutes read "%s" hours', (minutes, text) => {
  expect(hoursText(0, minutes * 60000)).toBe(text)
})

test('times of the server', () => {
  expect(serverTime('2024-05-06 12:34:56')).toBe(new Date(2024, 4, 6, 12, 34, 56).getTime())
  expect(serverTime(null)).toBeNaN()
  expect([shortTime('2024-05-06 12:34:56'), shortTime(null)]).toEqual(['24-05-06 12:34', ''])
})

const lines = (job: FullJob, dealerId = '5') => jobFees(job, dealerId).map(({ name, price }) => `${name} ${price}`)

test('the fees of a job, for the provider and for the one it was handed to', () => {
  const tradeDistributeInfo = {
    dSubDealerId: '6',
    soSettlementPrice: '100.2',
    terminalSettlementPrice: '70',
    distributeSettlementTotalprice: '458.6',
    adjustSettlementPrice: '-5',
    dShipPrice: '30',
    dExt1: '2',
  }
  expect(lines({ tradeDistributeInfo, totalOldPrice: '0' })).toEqual([
    '结算价 100.2',
    '远程配送费 30',
    '调整金额 -5',
    '合计 458.6',
  ])
  const settlementOrder = { soShipType: '4', soShipPrice: '25', sxbtPrice: '10' }
  expect(lines({ tradeDistributeInfo, settlementOrder, totalOldPrice: '62.5' }, '6')).toEqual([
    '结算价 70',
    '旧电池金额 62.5',
    '空驶配送费 25',
    '时效补贴 10',
    '调整金额 -5',
    '合计 428.4',
  ])
  // Neither side has an id: nobody is the sub-provider.
  expect(lines({ tradeDistributeInfo: { ...tradeDistributeInfo, dSubDealerId: '' } }, '')[0]).toBe('结算价 100.2')
})

test('the fees of a job that brings batteries back', () => {
  const tradeDistributeInfo = { dHhJxsId: '9', soSettlementPrice: '85' }
  const hhdGoods = [
    { fgk_goods_name: 'AGM', fgk_goods_sku: '60' },
    { fgk_goods_name: 'AGM again', fgk_goods_sku: '60' },
    { fgk_goods_name: 'EFB', fgk_goods_sku: '65' },
  ]
  const hhdOrder = {
    fw_amount: '30',
    price1: 5,
    price2: 0,
    price3: '',
    price6: -10,
    goods_num: 2,
    hh_status_name: '待还货',
  }
  expect(lines({ tradeDistributeInfo, hhdOrder, hhdGoods })).toEqual([
    '商品服务费 30',
    '路程补贴 5',
    '时效奖罚 -10',
    '合计 25',
  ])
  expect(returnedGoods({ tradeDistributeInfo, hhdOrder, hhdGoods })).toEqual([
    ['还货数量：', '2只'],
    ['还货状态：', '待还货'],
    ['还货商品：', 'AGM60,EFB65'],
  ])
  expect(lines({ tradeDistributeInfo, hhdOrder: { fw_amount: '0', goods_num: 1, hh_status_name: '' } })).toEqual([])
  expect(lines({ tradeDistributeInfo })).toEqual(['结算金额 85', '合计 85'])
})

test('the batteries that are left to deliver', () => {
  const goods = (sdSkuCount: string | undefined, orderNeedSendSumCount: string, refundedGoodsNum?: string) => ({
    sdSkuCount,
    orderNeedSendSumCount,
    refundedGoodsNum,
  })
  expect(batteryCount({ orderGoodsList: [goods('2', '3', '1'), goods('', '3', '1'), goods('0', '4')] })).toBe(8)
  expect(batteryCount({})).toBe(0)
})

test('an order as text', () => {
  const job: FullJob = {
    orderInfo: { orderNo: 'VD1', orderPlatform: 'TB', orderRemark: '下午' },
    orderDeliveryInfo: {
      receiverName: '林晓东',
      receiverMobile: '139',
      receiverCity: '武汉市',
      receiverAddress: '1 号',
    },
    orderGoodsList: [{ goodsName: 'AGM', gsSkuInfo: '60', orderNeedSendSumCount: '2', refundedGoodsNum: '1' }],
  }
  expect(orderText(job)).toBe(
    '订单编号:VD1\n平台名称:天猫\n蓄电池名称:AGM\n蓄电池型号:60\n数量:1\n收货人:林晓东\n收货人电话:139\n' +
      '收货地址:武汉市1 号\n买家留言:下午\n卖家备注:',
  )
  const changed = {
    ...job,
    TradeDistributeDelivery: { receiverAddress: '江滩二期' },
    orderInfo: { orderPlatform: 'X' },
  }
  expect(orderText(changed)).toMatch(/^订单编号:\n蓄电池名称:[^]*收货地址:江滩二期\n买家留言:\n卖家备注:$/)
})
