import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { downloadDocument } from '@/platform/documents'
import { files } from '@/platform/files'
import { http, NetworkError } from '@/platform/http'
import { savePhoto } from '@/platform/photos'

/** The browser's request, driven by the test on the fake clock. */
class FakeRequest extends EventTarget {
  static last: FakeRequest
  upload = new EventTarget()
  onload?: () => void
  onabort?: () => void
  ontimeout?: () => void
  timeout = 0
  status = 200
  responseText = '{"id":7}'
  open() {}
  send() {
    FakeRequest.last = this
    this.dispatchEvent(new Event('loadstart'))
    if (this.timeout) setTimeout(() => this.end('timeout'), this.timeout)
  }
  abort = () => this.end('abort')
  end(how: 'load' | 'abort' | 'timeout') {
    this[`on${how}`]?.()
    this.dispatchEvent(new Event('loadend'))
  }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('XMLHttpRequest', FakeRequest)
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

/** Bytes go out after each of the pauses but the last, after which the answer comes. */
test.each([
  ['an upload that creeps for minutes arrives', new FormData(), [59, 59, 59, 59], 'arrived'],
  ['an upload that never starts fails', new FormData(), [61], 'lost'],
  ['an upload that stalls on its way fails', new FormData(), [10, 61, 1], 'lost'],
  ['an upload without an answer after its last byte fails', new FormData(), [10, 10, 61], 'lost'],
  ['any other request has its time as a whole', 'a=1', [40, 40], 'lost'],
])('%s', async (_, body, pauses, outcome) => {
  const sent = http.send({ method: 'POST', url: '/upload', headers: {}, body, timeout: 60000 }).then(
    () => 'arrived',
    error => (error instanceof NetworkError ? 'lost' : error),
  )
  for (const [at, seconds] of pauses.entries()) {
    if (at) FakeRequest.last.upload.dispatchEvent(new Event('progress'))
    vi.advanceTimersByTime(seconds * 1000)
  }
  FakeRequest.last.end('load')
  expect(await sent).toBe(outcome)
  expect(vi.getTimerCount()).toBe(0)
})

test.each([404, 502])('what comes with HTTP status %i is neither a document nor a photo', async status => {
  const save = vi.spyOn(files, 'save').mockImplementation(() => {})
  const serve = (status: number) =>
    vi.stubGlobal('fetch', async () => new Response('bytes', { status, headers: { 'content-type': 'image/png' } }))
  serve(status)
  await expect(downloadDocument('/bill', 'bill.xls')).rejects.toThrow(NetworkError)
  await expect(savePhoto('/poster')).rejects.toThrow(NetworkError)
  expect(save).not.toHaveBeenCalled()

  serve(200)
  expect(await (await downloadDocument('/bill', 'bill.xls')).text()).toBe('bytes')
})
