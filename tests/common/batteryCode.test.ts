import { expect, onTestFinished, test } from 'vitest'
import { settings } from '@/app/settings'
import { batteryCode, batteryCodeFromQuery, batteryCodeFromScan } from '@/common/trade/batteryCode'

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

function labelSiteIs(warrantyDomain: string) {
  const before = settings.warrantyDomain
  Object.assign(settings, { warrantyDomain })
  onTestFinished(() => void Object.assign(settings, { warrantyDomain: before }))
}

test.each([
  ['https://Label.example.com/?s=ab12&t=1', 'AB12', 'AB12'],
  ['https://Label.example.com/?s=ab12', 'ab12', 'ab12'],
  ['label.example.com/ab12', 'label.example.com/ab12', 'label.example.com/ab12'],
  ['label.example.com/ab&1', 'LABEL.EXAMPLE.COM/AB', 'LABEL.EXAMPLE.COM/AB'],
  ['x=de&f', 'DE', 'DE'],
  ['x=def', 'DEF', 'DEF'],
  ['abc123', 'ABC123', ''],
  ['ab&c', 'AB&C', ''],
  ['a&bc=d', '&BC=', '&BC='],
  ['x=&y=1', '', ''],
  ['x=', '', ''],
])('the scan "%s" gives "%s", and "%s" where the whole text is no code', (text, code, strictly) => {
  labelSiteIs('label.EXAMPLE.com')
  expect([batteryCodeFromScan(text), batteryCodeFromScan(text, false)]).toEqual([code, strictly])
})

test('without a label site no text is a label', () => {
  labelSiteIs('')
  expect(batteryCodeFromScan('https://label.example.com/?s=ab12')).toBe('AB12')
})

test.each([
  ['https://l.cn/?s=AB%31&x=1', 'AB1'],
  ['https://l.cn/?p=M&S=ab?s=9', 'ab'],
  ['https://l.cn/?s=%u7535%E9+%4%', '电é+%4%'],
  ['https://l.cn/?xs=1', ''],
  ['?a?s=1', '1'],
  ['?s=1', undefined],
  ['KS1', undefined],
])('the query of "%s" gives %j', (text, code) => {
  expect(batteryCodeFromQuery(text)).toBe(code)
})
