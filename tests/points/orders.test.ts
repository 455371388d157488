/*
 * Checks which buttons a points order offers for its state and the days since it was sent.
 */
import { describe, expect, test } from 'vitest'
import { dateText } from '@/common/values/dates'
import { stepsOf } from '@/jsIndex/orders/orderSteps'

const sentAgo = (days: number) => dateText(Date.now() - days * 86_400_000, 'YYYY-MM-DD HH:mm:ss')

describe('the buttons of a points order', () => {
  // Numeric and text states must act alike. Between 29 and 31 days 查看物流 disappears: state 30 keeps
  // 确认收货, state 40 is left with no button.
  test.each([
    [10, 29, ['取消订单', '确认支付']],
    ['10', undefined, ['取消订单', '确认支付']],
    [15, 29, ['提交订单']],
    [20, undefined, []],
    [30, 29, ['查看物流', '确认收货']],
    ['30', 31, ['确认收货']],
    [40, 29, ['查看物流']],
    [40, 31, []],
    [undefined, undefined, []],
  ])('state %s, sent %s days ago: %j', (orderStatus, days, texts) => {
    const integralDealerOrderDistribution = days === undefined ? null : { sendTime: sentAgo(days) }
    const steps = stepsOf({ orderId: 1, orderStatus, integralDealerOrderDistribution })
    expect(steps.map(({ text }) => text)).toEqual(texts)
  })
})
