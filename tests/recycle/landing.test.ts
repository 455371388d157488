import { expect, test } from 'vitest'
import { problemOf } from '@/common/forms/checks'
import { digestOf, passwordChecks } from '@/recycle/login/accountForm'
import { landingOf } from '@/recycle/login/landing'

const doors = ['login', 'start', 'choice'] as const
const landings = (sysPlatform: string, userStatus?: string | number) =>
  doors.map(door => landingOf({ sysPlatform, userStatus }, door))
const open = (page: string) => ({ open: `/recycle/pages/${page}` })
const locked = { message: '很抱歉! 您的档案信息被锁定, 请联系资料审核员' }

test.each([
  [-4, open('register/regtext?type=-4'), open('register/regtext')],
  [-3, locked, locked],
  [1, open('register/subvue'), open('register/subvue')],
  [-2, open('register/regtext?type=-2'), open('register/regtext?type=-2')],
])('the state %s counts before the platform, as a number and as text', (state, login, choice) => {
  for (const userStatus of [state, String(state)])
    expect(landings('HSGC', userStatus)).toEqual([login, open('login/login'), choice])
})

test('an unknown platform without a state lands on the intake page from every door', () => {
  const intake = { start: '/recycle/pages/tabBar/batteryRecycle/batteryRecycle' }
  expect(landings('FGSZJL')).toEqual([intake, intake, intake])
})

test.each([
  ['abc12', 'characters'],
  ['a'.repeat(21), 'characters'],
  ['abc 123', 'characters'],
  ['abc_123', 'characters'],
  ['密码abc123', 'characters'],
  ['12345', 'characters'],
  ['123456', 'digitsOnly'],
  ['abcDEF', undefined],
  ['1'.repeat(19) + 'a', undefined],
])('the password %s breaks the rule: %s', (password, rule) => {
  expect(problemOf(passwordChecks(password, { characters: 'characters', digitsOnly: 'digitsOnly' }))).toBe(rule)
})

test('a password travels as 32 upper-case hexadecimal digits', () => {
  expect(digestOf('abc123')).toBe('E99A18C428CB38D5F260853678922E03')
})
