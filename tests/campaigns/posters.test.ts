import { expect, test } from 'vitest'
import { maskedName } from '@/campaigns/contestBoard/board'
import { voucherRules } from '@/campaigns/posters/voucherRules'

const textOf = (type: string | undefined, day: string, more = {}) =>
  JSON.stringify(voucherRules({ type, ...more }, new Date(day)))

test.each([
  ['2024-10-31T23:59:59', ['奖励20元', '每只奖励25元', '活动二：针对全国联保认证店', '叠加奖励'], ['奖励15元"']],
  ['2024-11-01T00:00:00', ['奖励15元"', '活动一：针对所有终端', '叠加奖励'], ['奖励20元', '每只奖励25元"']],
  ['2024-11-30T23:59:59', ['奖励15元"', '叠加奖励'], ['奖励20元']],
  ['2024-12-01T00:00:00', ['第1-40只每只奖励15元，第41-80只每只奖励25元'], ['活动一', '叠加奖励']],
])('on %s the second campaign tells what it gives then', (day, there, gone) => {
  const text = textOf('2', day)
  for (const words of there) expect(text).toContain(words)
  for (const words of gone) expect(text).not.toContain(words)
})

test('the other campaigns are the same on every day', () => {
  for (const type of ['1', '3', '4', '5'])
    expect(textOf(type, '2024-10-01T00:00:00')).toBe(textOf(type, '2025-01-01T00:00:00'))
  expect(textOf('3', '2024-10-01T00:00:00')).toBe(textOf('2', '2024-12-01T00:00:00'))
})

test('without a type nothing is said of amounts and validity', () => {
  const headings = voucherRules({ prov: '湖北省' }, new Date()).map(({ heading }) => heading)
  expect(headings).toEqual(['活动时间', '活动区域', 'Karsto券流转', 'Karsto券查看'])
})

test.each([
  ['武汉蓄电池有限公司', '武汉蓄****公司'],
  ['武汉蓄电池', '武汉蓄**'],
  ['武汉店', '武汉店'],
  [null, ''],
])('the dealer %s is shown as %s', (name, shown) => expect(maskedName(name)).toBe(shown))
