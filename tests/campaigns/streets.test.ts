/*
 * Checks the rules for the progress of a street without a browser: the last day for signing, the
 * active targets a salon needs, and the text of the rule for a radius.
 */
import { expect, test } from 'vitest'
import { canApplyForSalon, salonRule, signingDeadline } from '@/campaigns/streets/progress'

// Seven days are added: 28 January gives 4 February, still open at 23:59 and over at the next
// midnight. The last row crosses the year.
test.each([
  ['2024-01-28 10:00:00', '2024-02-04T23:59', '2024年02月04日', false],
  ['2024-01-28 10:00:00', '2024-02-05T00:00', '2024年02月04日', true],
  ['2023-12-27', '2023-12-28T08:00', '2024年01月03日', false],
])('a street assigned at %s and seen at %s is to be signed by %s', (assigned, today, text, isOver) =>
  expect(signingDeadline(assigned, new Date(today))).toEqual({ text, isOver }),
)

test('without a day of assignment there is no deadline', () => expect(signingDeadline('')).toBeUndefined())

// At 3 km, 7 is too few and 8 enough; an unknown count or radius gives false.
test.each([
  ['3', '7', false],
  ['3', '8', true],
  ['5', 8, false],
  ['5', 13, true],
  ['4', 20, false],
  ['3', undefined, false],
])('a salon in a street of %s km with %j active targets: %j', (km, jhNum, can) =>
  expect(canApplyForSalon(km, { jhNum })).toBe(can),
)

test('only the known radii have a rule for the types of shops', () => {
  expect(salonRule('3')).toBe('1、3公里范围街道，至少激活1家钻石门店，2家铂金门店，5家黄金门店；')
  expect(salonRule('4')).toBe('')
})
