import { describe, expect, test } from 'vitest'
import { dateText } from '@/common/values/dates'
import { stepsOf } from '@/jsIndex/orders/records'

const sentAgo = (days: number) => dateText(Date.now() - days * 86_400_000, 'YYYY-MM-DD HH:mm:ss')

describe('the buttons of a points order', () => {
  test.each([
    [10, 29, ['cancel', 'pay']],
    ['10', undefined, ['cancel', 'pay']],
    [15, 29, ['submit']],
    [20, undefined, []],
    [30, 29, ['trace', 'receive']],
    ['30', 31, ['receive']],
    [40, 29, ['trace']],
    [40, 31, []],
    [undefined, undefined, []],
  ])('state %s, sent %s days ago: %j', (orderStatus, days, steps) => {
    const integralDealerOrderDistribution = days === undefined ? null : { sendTime: sentAgo(days) }
    expect(stepsOf({ orderId: 1, orderStatus, integralDealerOrderDistribution })).toEqual(steps)
  })
})
