import { expect, test } from 'vitest'
import { cardsOf } from '@/campaigns/oil/campaign'
import { oilReward } from '@/campaigns/oil/reward'

test('what so many cases of oil bring, in yuan', () => {
  const yuan = [0, 0, 10, 10, 35, 35, 100, 100, 110, 110, 135, 135, 200]
  expect(yuan.map((_, cases) => oilReward(cases))).toEqual(
    yuan.map((yuan, cases) => ({ yuan, batteries: Math.floor(cases / 2) })),
  )
})

test.each([
  [undefined, []],
  [0, ['0']],
  ['56', ['5', '6']],
  [1000, ['1', '0', '0', '0']],
  [12345, ['12', '3', '4', '5']],
])('a stock of %s stands on the cards %j', (count, cards) => expect(cardsOf(count)).toEqual(cards))
