/*
 * Checks how typed numbers are tidied: filterTonnes keeps unfinished text such as "5.", while
 * plainTonnes and plainPrice give a finished number. Surplus decimals are cut, not rounded, and
 * those two then show a toast.
 */
import { beforeEach, expect, test } from 'vitest'
import { ui } from '@/app/ui'
import { filterTonnes, plainPrice, plainTonnes } from '@/recycle/reports/factory/typedNumbers'

// The toast is shared state, and one left by an earlier row would be taken for this row's.
beforeEach(() => void (ui.toast = undefined))

test.each([
  ['1.2.3', '1.23'],
  ['0.9876543', '0.98765'],
  ['.1234567', '.12345'],
  ['-1a2 吨', '12'],
  ['5.', '5.'],
  ['007', '007'],
])('released tonnes typed as "%s" stand as "%s"', (typed, shown) => expect(filterTonnes(typed)).toBe(shown))

// Text that is no number becomes 0, so "1.2.3" is not repaired to 1.23 here.
test.each([
  ['012.50', '12.5', undefined],
  ['', '0', undefined],
  ['1.2.3', '0', undefined],
  ['-3', '-3', undefined],
  ['1.9999999', '1.99999', '最多保留五位小数'],
  ['0.0000001', '0', '最多保留五位小数'],
])('expected tonnes "%s" become "%s"', (typed, plain, toast) => {
  expect([plainTonnes(typed), ui.toast?.text]).toEqual([plain, toast])
})

test.each([
  ['05', '5', undefined],
  ['1.50', '1.5', undefined],
  ['12.', '12', undefined],
  ['.', '0', undefined],
  ['abc', '0', undefined],
  ['1.239', '1.23', '最多保留两位小数'],
  ['.239', '0.23', '最多保留两位小数'],
])('the price "%s" becomes "%s"', (typed, plain, toast) => {
  expect([plainPrice(typed), ui.toast?.text]).toEqual([plain, toast])
})
