import { expect, test } from 'vitest'
import { shallowRef } from 'vue'
import { useMonthStarts } from '@/common/records/monthStarts'

test('a heading stands wherever the month changes, also when a month comes a second time', () => {
  const rows = shallowRef(['2024-05', '2024-05', '2024-04', '', '2024-04', '2024-05'])
  const starts = useMonthStarts(rows, month => month)
  expect([...starts.value]).toEqual([0, 2, 5])
})
