import { expect, test } from 'vitest'
import { maskedName, maskedNumber } from '@/jsIndex/draws/names'

test.each([
  ['王', '王', '王*****'],
  ['王五', '王*', '王五*****'],
  ['欧阳小明', '欧*明', '欧阳*****'],
  ['13812345678', '1*8', '13*****5678'],
  ['', '', '*****'],
  [null, '', '*****'],
])('%s is hidden as %s, and among the campaigns as %s', (name, winner, drawer) => {
  expect([maskedName(name), maskedNumber(name)]).toEqual([winner, drawer])
})
