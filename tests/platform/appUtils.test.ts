import { expect, test } from 'vitest'
import { showToast, ui } from '@/app/ui'
import { bdMapToTxMap, dateFormat, setValue, txMapToBdMap, validateTel } from '@/common/navigation/appUtils'

test.each([
  ['19900000000', true],
  ['13800000000', true],
  ['12800000000', false],
  ['+8613800000000', false],
  ['138 0000 0000', false],
  ['', false],
])('the mobile number "%s" is one: %s', (text, valid) => {
  expect(validateTel(text)).toBe(valid)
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
  expect(setValue(typed)).toBe(amount)
  expect(ui.toast?.text).toBe(told ? '最多保留两位小数' : undefined)
})

test('a point of the map service moves to the shops’ system and back', () => {
  const stored = txMapToBdMap(121.4737, 31.2304)
  expect(stored.longitude).toBeCloseTo(121.48024, 5)
  expect(stored.latitude).toBeCloseTo(31.23633, 5)
  const back = bdMapToTxMap(stored.latitude, stored.longitude)
  expect(back.longitude).toBeCloseTo(121.4737, 4)
  expect(back.latitude).toBeCloseTo(31.2304, 4)
})

test('dates are written in the phone’s own time', () => {
  expect(dateFormat()).toMatch(/^\d{4}-\d\d-\d\d$/)
  expect(dateFormat('YYYY-MM-DD', '2024-05-06 07:08:09')).toBe('2024-05-06')
  expect(dateFormat('YYYY-MM-DD hh:mm:ss', '2024-05-06 07:08:09')).toBe('2024-05-06 07:08:09')
  expect(dateFormat('YYYY-MM-DD hh:mm:ss', new Date(2024, 0, 2, 3, 4, 5).getTime())).toBe('2024-01-02 03:04:05')
  expect(dateFormat('YYYY-MM-DD', '-')).toBe('')
})
