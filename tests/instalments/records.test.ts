import { beforeEach, expect, test } from 'vitest'
import { globalData, resetGlobalData } from '@/app/globalData'
import type { LoginReply } from '@/common/session/records'
import {
  isPaid,
  orderFields,
  stateOf,
  termValues,
  type InstalmentMerchant,
  type InstalmentRates,
  type Term,
} from '@/partner/instalments/records'

beforeEach(resetGlobalData)

const logIn = (userId: string, userType: 'FWS' | 'ZDS') =>
  (globalData.loginReply = { user: { userId, userType }, sysPlatform: {} } as LoginReply)

const rates: InstalmentRates = {
  skuPrice: '980.00',
  threeAmount: '997.64',
  threeDeliveryAmount: '980.00',
  threeInterest: '17.64',
  threeRate: '1.8',
  threeRateDiscount: '',
  sixAmount: '1015.28',
  sixDeliveryAmount: '978.00',
  sixInterest: '',
  sixRate: '3.6',
  sixRateDiscount: 0,
  twelveAmount: '1050.56',
  twelveDeliveryAmount: '980.00',
  twelveInterest: '70.56',
  twelveRate: '7.2',
}

test.for<
  [type: InstalmentRates['type'], term: Term, amount: string, rate: string | number, interest: string, received: string]
>([
  // The maker pays the interest of the short terms.
  [3, 3, '980.00', '1.8', '17.64', '980.00'],
  ['3', 6, '980.00', 0, '', '978.00'],
  [3, 12, '1050.56', '7.2', '70.56', '980.00'],
  [2, 3, '997.64', '1.8', '17.64', '980.00'],
  [1, 6, '1015.28', 0, '', '978.00'],
])(
  'an order with subsidy %s and %i instalments asks for %s at %s%%',
  ([type, term, amount, rate, interest, received]) => {
    logIn('100101', 'FWS')
    expect(orderFields({}, {}, { ...rates, type }, term)).toMatchObject({
      amount,
      interestRate: rate,
      interestAmount: interest,
      businessAmount: received,
      periodizationCount: term,
      goodsPrice: '980.00',
    })
  },
)

test('a discounted rate stands beside the full one, also when nothing is left of it', () => {
  expect(termValues(rates, 6)).toMatchObject({ rate: 0, fullRate: '3.6' })
  expect(termValues(rates, 3)).toMatchObject({ rate: '1.8', fullRate: '' })
})

const provider: InstalmentMerchant = { userId: '100101', btRecordNo: 'KRGF1', btUserId: 'jd_1' }

test.for<[string, 'FWS' | 'ZDS', InstalmentMerchant, Record<string, string>]>([
  ['a provider', 'FWS', provider, { userId: '100201' }],
  ['a shop with an account of its own', 'ZDS', provider, { userId: '100201' }],
  ['an authorised shop', 'ZDS', { ...provider, bsqUserId: '100201' }, { userId: '100101', ckUserId: '100201' }],
  ['a provider, whatever the record says', 'FWS', { ...provider, bsqUserId: '100201' }, { userId: '100201' }],
])('%s sells on the right account', ([, userType, merchant, account]) => {
  logIn('100201', userType)
  const { userId, ckUserId, operateUser, storeNo, btUserId } = orderFields({}, merchant, rates, 3)
  expect({ userId, ...(ckUserId && { ckUserId }) }).toEqual(account)
  expect({ operateUser, storeNo, btUserId }).toEqual({ operateUser: '100201', storeNo: 'KRGF1', btUserId: 'jd_1' })
})

test('the states 3 and 4 are paid, and 1 has no text', () => {
  const codes = [0, 1, '2', 3, '4', 5, '6']
  expect(codes.filter(orderStatus => isPaid({ orderStatus }))).toEqual([3, '4'])
  expect(codes.map(orderStatus => stateOf({ orderStatus })?.state)).toEqual([
    '待支付',
    undefined,
    '已取消',
    '待贴息',
    '已完成',
    '退款中',
    '已退款',
  ])
})
