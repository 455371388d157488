import { expect, test } from 'vitest'
import { batteryCode } from '@/common/batteryCode'

test.each([
  ['https://label.example.com/b?p=M&S=KS%2B1&x=2?s=9', 'KS+1'],
  ['https://label.example.com/b?s=KS1', 'KS1'],
  ['KS2611080001', 'KS2611080001'],
  ['', ''],
  ['s=KS1', ''],
  ['https://label.example.com/b?ids=KS1', ''],
  ['https://label.example.com/b?s=%E0%A4%A', ''],
])('the battery code in "%s" is "%s"', (text, code) => {
  expect(batteryCode(text)).toBe(code)
})
