import { expect, test } from 'vitest'
import { auditSteps } from '@/youdian/lists/auditSteps'
import { hubTiles } from '@/youdian/lists/hub'
import type { Generation } from '@/youdian/programme/records'

const [first, second] = ['/sfa/pages/youdian/yd', '/partner/pages/youdian/yd']
const ledgers = [`${second}/billList`, '/partner/pages/youdian/ydTicket/index']

test.each<[Generation, string, object, (string | undefined)[]]>([
  [1, 'FWS', {}, []],
  [1, 'FWS', { ydShow: '0', isYdUser: 1 }, []],
  [1, 'FWS', { ydShow: 1 }, [`${first}/yd-list`, `${first}/statistics`]],
  [1, 'ZDS', { ydShow: 1, isYdUser: '1' }, [`${first}/yd-list`, `${first}/statistics3`]],
  [1, 'YWJL', {}, [`${first}/yd-list-ywjl`, `${first}/statistics2`, `${first}/chain-list`]],
  [2, 'FWS', {}, [`${second}/yd-list`, ...ledgers]],
  [2, 'ZDS', { ydShow: 1 }, [`${second}/yd-list`, ...ledgers]],
  [2, 'ZDS', {}, [undefined, ...ledgers]],
  [2, 'YWJL', { ydShow: 1 }, [`${second}/yd-list-ywjl`]],
])('the hub of generation %i leads %s with %j to %j', (generation, userType, flags, pages) => {
  expect(hubTiles(generation, userType, flags).map(({ page }) => page)).toEqual(pages)
})

test.each<[string | null | undefined, string | undefined, string | undefined]>([
  ['待业务经理备档审核', undefined, undefined],
  ['业务经理备档审核不通过，请修改', '不通过原因：太近', '不通过原因：太近'],
  ['优店退回', undefined, '退回原因：太近'],
  ['优店备档确认不通过（退回）', '不通过原因：太近', '退回原因：太近'],
  [undefined, undefined, undefined],
  [null, undefined, undefined],
])('the step "%s" tells why it failed', (info, inFirst, inSecond) => {
  const reasons = ([1, 2] as const).map(generation => auditSteps([{ info, remark: '太近' }], generation)[0]?.reason)
  expect(reasons).toEqual([inFirst, inSecond])
})

test('a refusal without a reason is still one', () => {
  expect(auditSteps([{ info: '审核不通过' }], 1)[0]?.reason).toBe('不通过原因：')
})
