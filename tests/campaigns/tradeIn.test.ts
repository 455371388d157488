/*
 * Checks how levelsOf groups goods by reward and adds up what is left.
 */
import { expect, test } from 'vitest'
import { levelsOf } from '@/campaigns/tradeIn/levels'

const goods = (amount: string | number | null | undefined, countLeft: string | number, id = 1) => ({
  id,
  amount,
  countLeft,
})

test('goods with the same reward share one quota, the highest reward first', () => {
  // The goods 2 and 4 both have reward 30, once as text, so 3 + 2 give 5. A null reward comes
  // last.
  const levels = levelsOf([goods(9, 1, 1), goods('30', '3', 2), goods(null, 4, 3), goods(30, 2, 4), goods('100', 0, 5)])
  expect(levels.map(({ quota, rows }) => [quota, rows.map(row => row.id)])).toEqual([
    [0, [5]],
    [5, [2, 4]],
    [1, [1]],
    [4, [3]],
  ])
})
