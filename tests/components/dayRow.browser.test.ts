import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { h, ref } from 'vue'
import DayRow from '@/components/fields/DayRow.vue'
import { openApp, tap } from '../app'
import { standIn } from './standIn'

const day = ref('')
standIn({
  render: () =>
    h(DayRow, {
      label: '到货日期',
      last: '2026-12-31',
      modelValue: day.value,
      'onUpdate:modelValue': to => (day.value = to),
    }),
})

test('a row that offers the days from today on does so after midnight too', async () => {
  vi.setSystemTime(new Date(2026, 11, 20, 23, 55))
  await openApp('/home/pages/newHome', 'provider')
  const row = page.getByRole('button', { name: '到货日期' })
  await expect.element(row).toBeVisible()
  vi.setSystemTime(new Date(2026, 11, 21, 0, 5))
  await row.click()
  await expect.element(page.getByRole('button', { name: '20', exact: true })).toBeDisabled()
  await tap('确定')
  await expect.element(row).toHaveTextContent('2026-12-21')
})
