import { expect, test } from 'vitest'
import { formOf, pickedMonth } from '@/youdian/statements/records'

const january = new Date(2027, 0, 5)

test.each([
  ['December, entered in January', 12, {}, [2026, 12]],
  ['the month that has just begun', 1, {}, [2027, 1]],
  ['another month than the stored one', 11, { year: 2025, month: 12 }, [2026, 11]],
  ['the stored month, confirmed as it was', 12, { year: 2025, month: 12 }, [2025, 12]],
  ['a stored month that has not begun', 12, { year: 2027, month: 12 }, [2026, 12]],
])('a picked month is the latest that has begun: %s', (_, month, current, [year, wanted]) => {
  expect(pickedMonth(month, current, january)).toEqual({ year, month: wanted })
})

test('a stored entry keeps its year, and has the photos that are there', () => {
  const stored = { id: 1, year: '2024', month: '12', billPaymentedAmount: 0, paymentImg1: 11, paymentImg2: '0' }
  expect(formOf({ ...stored, paymentImg3: '' })).toEqual({
    year: 2024,
    month: 12,
    amount: '0',
    photos: '11',
    video: '',
  })
})
