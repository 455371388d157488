import { afterEach, expect, test, vi } from 'vitest'
import { callSales } from '@/common/requests/backend'
import { codeOf, dataOf, rowsOf, type Reply } from '@/common/requests/reply'
import { http } from '@/platform/http'

afterEach(() => void vi.restoreAllMocks())

function outcome(reply: Reply, notFound?: number) {
  try {
    return dataOf(reply, notFound) ?? 'nothing'
  } catch (error) {
    return `refused: ${(error as Error).message}`
  }
}

test.each<[Reply, unknown]>([
  [{ status: '200', data: 0 }, 0],
  [{ status: 200, data: '' }, 'nothing'],
  [{ status: 200, data: null }, 'nothing'],
  [{ status: 200, data: { code: 5 } }, { code: 5 }],
  [{ status: 500, data: [1], msg: '系统繁忙' }, 'refused: 系统繁忙'],
  [{ status: 101 }, 'refused: 服务异常，请稍后再试'],
  [{ biz: { returnCode: 1, data: '' } }, 'nothing'],
  [{ biz: { returnCode: '101', data: { rmk: '没有' } } }, 'nothing'],
  [{ biz: { returnCode: '-1', data: { rmk: '不行' } } }, 'refused: 不行'],
])('%j', (reply, expected) => expect(outcome(reply)).toEqual(expected))

test('anything but a list is no rows', () => {
  expect(rowsOf({ status: 200, data: {} as never[] })).toEqual([])
})

function sales(reply: object) {
  vi.spyOn(http, 'send').mockResolvedValue({ status: 200, text: JSON.stringify(reply), header: () => null })
  return callSales('visit/x')
}

test.each([
  [{ status: 200, data: { code: '0', body: [1] } }, [1]],
  [{ status: 200, data: { body: [1] } }, [1]],
  [{ status: 200, data: null }, 'nothing'],
  [{ status: 200, msg: '成功', data: { code: -1, msg: '未签到' } }, 'refused: 未签到'],
  [{ status: 200, msg: '不行', data: { code: 2 } }, 'refused: 不行'],
  [{ status: 500, msg: '出错', data: '' }, 'refused: 出错'],
])('the nested reply %j', async (reply, expected) => expect(outcome(await sales(reply))).toEqual(expected))

test('a nested code can be read, and be named as "not found"', async () => {
  const reply = await sales({ status: 200, data: { code: -1, msg: '没有记录' } })
  expect([codeOf(reply), outcome(reply, -1)]).toEqual([-1, 'nothing'])
})
