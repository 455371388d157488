import { expect, test } from 'vitest'
import { problemOf } from '@/common/forms/checks'
import { dayChecks, isInArea } from '@/partner/punchClock/daily'
import { attendanceUserId } from '@/partner/punchClock/records'

test.each([
  ['YWJL', 'linked'],
  ['BFYWY', 'linked'],
  ['BFYWY-DQJL', 'own'],
  ['BFYWY-JY', 'own'],
  ['KQDK_XSZL', 'own'],
] as const)('a user of the type %s takes part under the %s id', (userType, id) => {
  expect(attendanceUserId({ userType, userId: 'own', kqUser: { userId: 'linked' } })).toBe(id)
})

test('a manager without an attendance record has no id, not its own', () => {
  expect(attendanceUserId({ userType: 'YWJL', userId: 'own' })).toBe('')
})

test.each([
  ['湖北省', '荆州市', '湖北省武汉市', true],
  ['湖北省', '武汉市', '武汉市,宜昌市', true],
  ['湖北省', '武汉市', '襄阳市', false],
  ['', '武汉市', '湖北省襄阳市', false],
  ['', '武汉市', '武汉市', true],
])('%s %s lies in "%s": %s', (province, city, area, inside) => {
  expect(isInArea({ province, city }, area)).toBe(inside)
})

const again = '今日已打卡，请勿重复打卡'
test.each([
  [[], true, undefined],
  [[], false, undefined],
  [[1], true, again],
  [['1'], false, again],
  [['2', '1'], true, again],
  [['2'], true, undefined],
  [[2], false, '今天已进行一次范围外打卡，请勿重复打卡'],
  // Those at visits.
  [[undefined, '3'], true, undefined],
  [[undefined, '3'], false, undefined],
])('after clock-ins of the types %j, being inside %s: %s', (types, inside, problem) => {
  const clockIns = types.map(type => ({ type }))
  expect(problemOf(dayChecks(clockIns, inside))).toBe(problem)
})
