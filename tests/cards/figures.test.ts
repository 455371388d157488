import { expect, test } from 'vitest'
import { monthOf } from '@/common/values/dates'
import { cardListStart, filterFields, noFilters } from '@/zbk/figures/cardList'

const now = monthOf(Date.now())
const commercial = { userClass: '电工电器店,商用车维修店', fgkField: '普通商用车,驻车空调', goodsBrand: '' }
const none = filterFields(noFilters())

test.each([
  ['a dealer', { startDay: '2026-03', dealer_id: '1' }, '2026-03', { dealerId: '1' }, none],
  [
    'a provider with its own cards',
    { startDay: '2026-03', userId: '2', dealerId1: '3' },
    '2026-03',
    { userId: '2', dealerId1: '3' },
    none,
  ],
  ['no month', { userId: '2' }, now, { userId: '2' }, none],
  ['a date alone', { userId: '2', date: '2026-02' }, now, { userId: '2' }, none],
  ['the preset filter', { screen: 'true', userId: '2', date: '2026-02' }, '2026-02', { userId: '2' }, commercial],
  [
    'the preset filter for oneself',
    { screen: 'true', userId: '', date: '2026-02' },
    now,
    { userId: 'own' },
    commercial,
  ],
  [
    'both months',
    { screen: 'true', userId: '2', date: '2026-02', startDay: '2026-03' },
    '2026-03',
    { userId: '2' },
    commercial,
  ],
])('the card list begins with %s', (_name, query, month, party, filters) => {
  const start = cardListStart(query, 'own')
  expect({ ...start, filters: filterFields(start.filters) }).toEqual({
    month,
    party: { dealerId: '', userId: '', dealerId1: '', ...party },
    filters,
  })
})

test('filters go out in the order of their group', () => {
  const userClass = ['经销商', '商用车维修店', '电工电器店']
  expect(filterFields({ ...noFilters(), userClass }).userClass).toBe('电工电器店,商用车维修店,经销商')
})
