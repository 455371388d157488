import { expect, test } from 'vitest'
import { statisticsMonth } from '@/common/values/statisticsMonth'
import { monthlyVolume, pair, rate } from '@/common/values/figures'

test('figures begin in the current month, on its first day in the one before', () => {
  const days = [new Date(2024, 4, 2), new Date(2024, 2, 1), new Date(2025, 0, 1), new Date(2024, 4, 31)]
  expect(days.map(statisticsMonth)).toEqual(['2024-05', '2024-02', '2024-12', '2024-05'])
})

test('rates are cut, volumes rounded, and nothing counts as 0', () => {
  expect([rate(29, 50), rate('2', '3'), rate(3, 0), rate(undefined, '')]).toEqual([58, 66.66, 0, 0])
  expect([monthlyVolume(18), monthlyVolume('17'), monthlyVolume(undefined)]).toEqual([2, 1, 0])
  expect([pair(3, undefined), pair('', '0'), pair(null, 35)]).toEqual(['3/0', '0/0', '0/35'])
})
