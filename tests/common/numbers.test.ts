import { expect, test } from 'vitest'
import { cutTo, exact, fixed, rounded, sum } from '@/common/values/numbers'

test('amounts are computed exactly, and what is no number counts as 0', () => {
  expect(rounded(exact(8350).times('12.3').div(1000))).toBe('102.71')
  expect([rounded('25.00'), cutTo('1.999'), fixed(25)]).toEqual(['25', '1.99', '25.00'])
  expect([fixed(''), rounded('--'), cutTo(undefined), sum('1.1', null, ' 2.2 ').toString()]).toEqual([
    '0.00',
    '0',
    '0',
    '3.3',
  ])
})
