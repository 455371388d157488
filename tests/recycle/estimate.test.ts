import { describe, expect, it } from 'vitest'
import { fixed } from '@/common/values/numbers'
import type { PriceRuleRow } from '@/common/values/prices'
import { estimateOf, missingPrice } from '@/recycle/sale/estimate'
import { groupOf } from '@/recycle/stock/selection'

const small = groupOf('小', [
  { selWeight: '6.1', selAH: '45', selJB: 10 },
  { selWeight: 6.2, selAH: 60, selJB: null },
])
const large = groupOf('大', [{ selWeight: 31, selAH: 100, selJB: '18' }])

const price = (gpRuleName: string, gpSaleRuleCode = 'ZL', gpPrice: PriceRuleRow['gpPrice'] = 1) => ({
  gpRuleName,
  gpSaleRuleCode,
  gpPrice,
})

describe('what a selection would fetch', () => {
  it.each<[string, PriceRuleRow[], string]>([
    ['by weight, halves up', [price('小', 'ZL', 8350)], '102.71'],
    ['each type by its own mode', [price('小', 'AH', '1.5'), price('大', 'JB', 2)], '193.50'],
    ['by pieces', [price('全部类型', 'ZS', 25)], '75.00'],
    ['only the last row that applies', [price('全部类型', 'ZL', 800), price('小', 'AH', 1)], '129.80'],
    ['an empty price', [price('全部类型', 'ZL', '')], '0.00'],
  ])('%s', (_, prices, amount) => expect(fixed(estimateOf([small, large], prices))).toBe(amount))
})

describe('whom it can be sold to', () => {
  it.each<[string, PriceRuleRow[], string | undefined]>([
    ['no prices', [], '此单位价格没有维护'],
    ['a unified price', [price('全部类型')], undefined],
    ['a price for each type', [price('大'), price('小')], undefined],
    ['one type lacks', [price('大')], '此单位小价格没有维护'],
    ['both lack: the last is named', [price('别的')], '此单位大价格没有维护'],
  ])('%s', (_, prices, problem) => expect(missingPrice([small, large], prices)).toBe(problem))
})
