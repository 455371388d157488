import { expect, test } from 'vitest'
import { linkOf } from '@/sfa/messages/links'
import { lastYear } from '@/sfa/messages/reader'
import { ringsOf, targetsOf, visitFiguresOf } from '@/sfa/reports/sales'

test.each([
  ['kong?urlType=1&orderId=7=8&empty?urlType=2', { urlType: '1', orderId: '7', empty: '' }],
  ['kong?name=%E5', { name: '%E5' }],
  ['urlType=1', {}],
  [null, {}],
])('the link %s', (wxJupmUrl, fields) => expect(linkOf({ wxJupmUrl })).toEqual(fields))

test('the year before 29 February begins on 1 March', () => {
  expect(lastYear(new Date(2028, 1, 29, 15, 4, 5))).toEqual({
    startTime: '2027-03-01 00:00:00',
    endTime: '2028-02-29 15:04:05',
  })
})

test.each([
  [21, 20, [[105, 85, '21/20个']]],
  [null, '20', [[0, 3, '0/20个']]],
  ['10', 30, [[33.33, 23.33, '10/30个']]],
  [5, '0', []],
  [5, '', []],
])('%s done of a target of %s', (newCount, m5, rows) => {
  const planList = [
    { target_type: 'NEW', m4: 1, m5 },
    { target_type: 'OTHER', m5: 9 },
  ]
  const targets = targetsOf({ newCount, planList }, '2026-05')
  expect(targets.map(({ percent, left, progress }) => [percent, left, progress])).toEqual(rows)
})

test('figures that come as digits are added as numbers', () => {
  expect(visitFiguresOf({ actCount: '0', newCount: '0', visitMap: { num: 4, dealerNum: 2 } })).toEqual([])
  expect(visitFiguresOf({ actCount: '1', visitMap: { num: '4', dealerNum: '0' } })[1].figure).toBe('4/0/0')
  expect(visitFiguresOf({ newCount: 1, visitMap: { num: '5', dealerNum: '2' } })[1].figure).toBe('5/2/2.50')
  const { num, kvah } = ringsOf({
    saleTypeList: [
      { order_type: 'MOBILE', num: '2', kvah: 1.005 },
      { order_type: 'ZD_DELI', num: '3', kvah: '0.196' },
    ],
  })
  expect([num.total, kvah.total]).toEqual(['5', '1.21'])
})
