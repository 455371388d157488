import { expect, test } from 'vitest'
import { rateText } from '@/campaigns/rankings/boards'

test.each([
  [50, '50%'],
  ['12.50', '12.5%'],
  [33.333, '33.33%'],
  [1.005, '1.01%'],
  ['0', '-'],
  ['', '-'],
  [undefined, '-'],
])('an active rate of %j reads %s', (rate, text) => expect(rateText(rate)).toBe(text))
