import { expect, test, vi } from 'vitest'
import { ui } from '@/app/ui'
import { useRecord } from '@/common/records/record'
import { dataOf, type Reply } from '@/common/requests/reply'
import { NetworkError } from '@/platform/http'

const network = vi.hoisted(() => ({ comeBack() {} }))
vi.mock('@/platform/network', () => ({ whenOnline: (run: () => void) => ((network.comeBack = run), () => {}) }))

const good = { status: 200, data: 'job' }
const refused = { status: 500, message: '系统繁忙' }

/** A missing reply is a lost one. */
const recordOf = (...replies: (Reply | undefined)[]) =>
  useRecord(
    async () => {
      const reply = replies.shift()
      if (!reply) throw new NetworkError('')
      return dataOf(reply)
    },
    { lazy: true },
  )

test.each([
  [good, 'ready', ''],
  [{ status: 200, data: '' }, 'empty', ''],
  [refused, 'refused', '系统繁忙'],
  [undefined, 'lost', '网络异常'],
])('%j is %s', async (reply, state, problem) => {
  const record = recordOf(reply)
  await record.reload()
  expect([record.state.value, record.problem.value]).toEqual([state, problem])
})

test('a failed reload keeps the record and tells; a read for an action throws instead', async () => {
  const record = recordOf(good, refused, refused)
  await record.reload()
  expect(await record.reload()).toBeUndefined()
  expect([record.data.value, ui.toast?.text]).toEqual(['job', '系统繁忙'])
  await expect(record.read()).rejects.toThrow('系统繁忙')
})

test('what was lost comes with the network', async () => {
  const record = recordOf(undefined, good)
  await record.reload()
  network.comeBack()
  await vi.waitFor(() => expect(record.data.value).toBe('job'))
})
