import { expect, test, vi } from 'vitest'
import { ui } from '@/app/ui'
import { useAction, type Change } from '@/common/records/action'
import { setsOnly } from '@/common/records/recordChange'
import { Refusal } from '@/common/requests/reply'
import { NetworkError } from '@/platform/http'

const lost = () => Promise.reject(new NetworkError(''))
const refusal = (message: string) => ({ status: 500, message })

const record = setsOnly('prices', 'nothing')

/** Taps a button on a page of its own. */
async function tap(change: Change) {
  ui.toast = undefined
  const then = vi.fn()
  const action = useAction()
  const done = await action.run({ ...change, overlay: '提交中', then })
  expect([ui.overlays, action.running.value, then.mock.calls.length]).toEqual([[], false, Number(done)])
  return done ? 'done' : (ui.toast as { text: string } | undefined)?.text
}

const maybeDone = '请先查看订单是否已生成'
test.each<[outcome: string | undefined, change: Omit<Change, 'record'>]>([
  ['done', { send: async () => ({ status: 200 }) }],
  ['状态不对', { send: async () => refusal('状态不对') }],
  ['网络异常，提交结果未知', { send: lost }],
  [maybeDone, { send: lost, maybeDone }],
  // Nothing has gone out by then.
  ['网络异常', { send: lost, maybeDone, before: lost }],
  [undefined, { send: lost, before: async () => false }],
])('a change that only sets values ends with "%s"', async (outcome, change) => {
  expect(await tap({ record, ...change })).toBe(outcome)
})

test('a success stays one when a read behind it is lost', async () => {
  const action = useAction()
  const send = vi.fn(async () => ({ status: 200 }))
  expect(await action.run({ record, send, then: lost, leaves: true })).toBe(true)
  expect(ui.toast?.text).toMatch(/已成功.*网络异常/)
  await action.run({ record, send })
  expect(send).toHaveBeenCalledOnce()
})

test('a read behind a button goes on only with an answer', async () => {
  const action = useAction()
  const then = vi.fn()
  await action.read({ load: () => Promise.reject(new Refusal(refusal('系统繁忙'))), then })
  expect([ui.toast?.text, then.mock.calls]).toEqual(['系统繁忙', []])
  await action.read({ load: async () => 5, then })
  expect(then).toHaveBeenCalledWith(5)
})
