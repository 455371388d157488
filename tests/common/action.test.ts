import { beforeEach, describe, expect, test, vi } from 'vitest'
import { ui } from '@/app/ui'
import { isUnknown, useAction, type Change } from '@/common/records/action'
import { Refusal } from '@/common/requests/reply'
import { NetworkError } from '@/platform/http'
import { storage } from '@/platform/storage'

beforeEach(() => storage.remove('unanswered'))

const lost = () => Promise.reject(new NetworkError(''))
const refusal = (message: string) => ({ status: 500, message })

/** What the network does with each request, in order: a send is ok, no or lost, a look-up is yes, not, lost or no. */
function scripted(script: string) {
  const steps = script.split(' ')
  const asked: string[] = []
  function next(kind: string) {
    const step = steps.shift() ?? 'unexpected'
    asked.push(`${kind}:${step}`)
    return step
  }
  const change = (key: unknown): Change => ({
    key,
    send() {
      const step = next('send')
      return step === 'lost' ? lost() : Promise.resolve(step === 'ok' ? { status: 200 } : refusal('状态不对'))
    },
    async isDone() {
      const step = next('look')
      if (step === 'no') throw new Refusal(refusal('登录已过期'))
      return step === 'lost' ? lost() : step === 'yes'
    },
  })
  return { asked, change }
}

/** Each tap is made on a page of its own: what is unknown outlives the page. */
async function tap(change: Change) {
  ui.toast = undefined
  const then = vi.fn()
  const action = useAction()
  const done = await action.run({ ...change, overlay: '提交中', then })
  expect([ui.overlays, action.running.value, then.mock.calls.length]).toEqual([[], false, Number(done)])
  return done ? 'done' : (ui.toast as { text: string } | undefined)?.text
}

describe('a change on a bad network', () => {
  test.each([
    ['send:ok', ['done']],
    ['send:no send:no', ['状态不对', '状态不对']],
    ['send:lost look:yes', ['done']],
    ['send:lost look:no', ['网络异常']],
    ['send:lost look:lost look:lost look:yes', ['网络异常', '网络异常', 'done']],
    ['send:lost look:lost look:no look:not send:ok', ['网络异常', '登录已过期', 'done']],
    // The first try arrives late.
    ['send:lost look:not look:yes', ['网络异常', 'done']],
    ['send:lost look:not look:not send:no look:yes', ['网络异常', 'done']],
    // Once refused for good, or done, it is a new change again.
    ['send:lost look:not look:not send:no look:not send:no', ['网络异常', '状态不对', '状态不对']],
    ['send:lost look:not look:not send:no look:lost look:yes', ['网络异常', '状态不对', 'done']],
    ['send:lost look:yes send:no', ['done', '状态不对']],
  ])('%s', async (road, outcomes) => {
    const { asked, change } = scripted(road.replace(/\w+:/g, ''))
    const told = []
    for (const _ of outcomes) told.push(await tap(change(['finish', 7])))
    expect([asked.join(' '), told]).toEqual([road, outcomes])
  })

  test('another row or input inherits nothing, and the fields are not stored', async () => {
    const { asked, change } = scripted('lost lost no no')
    await tap(change(['refuse', 7, 'secret']))
    expect(await tap(change(['refuse', 8, 'secret']))).toBe('状态不对')
    expect(await tap(change(['refuse', 7, 'other']))).toBe('状态不对')
    expect(asked.slice(2)).toEqual(['send:no', 'send:no'])
    expect(isUnknown(['refuse', 7, 'secret'])).toBe(true)
    expect(storage.getText('unanswered')).not.toContain('secret')
  })

  test('one that is still out when the app is dropped is unknown afterwards', async () => {
    void useAction().run({ key: 1, send: () => new Promise<never>(() => {}), isDone: async () => true })
    await vi.waitFor(() => expect(isUnknown(1)).toBe(true))
  })

  test('what fails before the change leaves nothing unknown', async () => {
    const { asked, change } = scripted('no')
    const maybeDone = '可能已提交'
    expect(await tap({ ...change(1), maybeDone, before: lost })).toBe('网络异常')
    expect(await tap({ ...change(1), before: async () => false })).toBeUndefined()
    expect(await tap(change(1))).toBe('状态不对')
    expect(asked).toEqual(['send:no'])
  })

  test('a creation says that it may have been done', async () => {
    expect(await tap({ send: lost, maybeDone: '请先查看订单是否已生成' })).toBe('请先查看订单是否已生成')
  })
})

test('what held before a change proves nothing, unless an earlier try may have brought it about', async () => {
  const { asked, change } = scripted('lost lost lost yes')
  const held = (heldBefore: boolean) => ({ ...change('assign'), heldBefore }) as Change
  expect([await tap(held(true)), await tap(held(false)), await tap(held(true))]).toEqual([
    '网络异常',
    '网络异常',
    'done',
  ])
  expect(asked).toEqual(['send:lost', 'send:lost', 'look:lost', 'look:yes'])
})

test('a refused look-up is not handled as a refusal of the change', async () => {
  const { change } = scripted('lost lost no')
  const refused = vi.fn()
  await tap(change('pay'))
  await useAction().run({ ...change('pay'), refused })
  expect([refused.mock.calls, ui.toast?.text, isUnknown('pay')]).toEqual([[], '登录已过期', true])
})

test('a success stays one when a read behind it is lost', async () => {
  const action = useAction()
  const send = vi.fn(async () => ({ status: 200 }))
  expect(await action.run({ send, then: lost, leaves: true })).toBe(true)
  expect(ui.toast?.text).toMatch(/已成功.*网络异常/)
  await action.run({ send })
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
