import { expect, test } from 'vitest'
import { wholeList } from '@/common/records/wholeList'

test.each([
  ['all rows', '2', ['one', 'other']],
  ['a page of more', 3, undefined],
  ['rows without their number', undefined, undefined],
])('of %s', async (_what, total, found) => {
  expect(await wholeList(async () => ({ rows: ['one', 'other'], total }))).toEqual(found)
})
