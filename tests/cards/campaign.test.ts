import { expect, test } from 'vitest'
import { campaignDay, hasEnrolled, rewardOf, sumsOf } from '@/zbk/activity/campaign'

test.each([
  [3, 5, '15'],
  ['40', '5', '200'],
  [3, 1.1, '3.3'],
  [0, 5, '0'],
  // Nothing known: no amount, and never "NaN".
  [3, undefined, ''],
  [3, '', ''],
  [undefined, 5, ''],
  [null, 5, ''],
])('%s cards at %s yuan earn "%s"', (cards, amount, reward) => {
  expect(rewardOf(cards, amount)).toBe(reward)
})

test('only the number 0 says that a shop has not enrolled', () => {
  expect([0, '0', 1, '', null, undefined].map(isCYact => hasEnrolled({ isCYact }))).toEqual([
    false,
    true,
    true,
    true,
    true,
    true,
  ])
})

const shops = [
  { nowCount: '1', allCount: 10, isCYact: 1 },
  { nowCount: 2, allCount: '4', isCYact: 0 },
  { nowCount: null, allCount: '', isCYact: '0' },
]

test.each([
  ['adds up its shops', shops, 5, { nowCount: '3', allCount: '14', unenrolledReward: '20' }],
  ['keeps exact decimals', shops, 1.1, { nowCount: '3', allCount: '14', unenrolledReward: '4.4' }],
  ['knows no reward without a campaign', shops, '', { nowCount: '3', allCount: '14', unenrolledReward: '' }],
  ['has no shops', '' as const, 5, { nowCount: '0', allCount: '0', unenrolledReward: '0' }],
])('a provider %s', (_name, zdsData, amount, sums) => {
  expect(sumsOf(zdsData, amount)).toEqual(sums)
})

test.each([
  ['2024-03-01 00:00:00', '2024年03月01日'],
  ['', ''],
  [null, ''],
  [undefined, ''],
])('the campaign begins on %s', (time, day) => {
  expect(campaignDay(time)).toBe(day)
})
