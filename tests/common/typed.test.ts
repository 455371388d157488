import { expect, test, vi } from 'vitest'
import { showToast, ui } from '@/app/ui'
import { timeNow, today } from '@/common/values/clock'
import { typedAmount } from '@/common/forms/typedAmount'
import { mapPosition, storedPosition } from '@/common/values/positions'
import { isMobile } from '@/common/values/pasted'

test.each([
  ['19900000000', true],
  ['13800000000', true],
  ['12800000000', false],
  ['+8613800000000', false],
  ['138 0000 0000', false],
  ['', false],
])('the mobile number "%s" is one: %s', (text, valid) => {
  expect(isMobile(text)).toBe(valid)
})

test.each([
  ['12.345', '12.34', true],
  ['-0.129', '-0.12', true],
  ['12.3', '12.3', false],
  ['12.30', '12.30', false],
  [5, '5', false],
  ['1e3', '1e3', false],
  ['.1234', '.1234', false],
  ['abc', '', false],
  ['', '', false],
])('the amount %s is cut to "%s"', (typed, amount, told) => {
  showToast('')
  expect(typedAmount(typed)).toBe(amount)
  expect(ui.toast?.text).toBe(told ? '最多保留两位小数' : undefined)
})

test('a point of the map service moves to the shops’ system and back', () => {
  const stored = storedPosition({ longitude: 121.4737, latitude: 31.2304 })
  expect(stored.longitude).toBeCloseTo(121.48024, 5)
  expect(stored.latitude).toBeCloseTo(31.23633, 5)
  const back = mapPosition(stored)
  expect(back.longitude).toBeCloseTo(121.4737, 4)
  expect(back.latitude).toBeCloseTo(31.2304, 4)
})

test('the time is the phone’s own', () => {
  vi.useFakeTimers({ now: new Date(2024, 0, 2, 3, 4, 5) })
  expect([timeNow(), today()]).toEqual(['2024-01-02 03:04:05', '2024-01-02'])
  vi.useRealTimers()
})
