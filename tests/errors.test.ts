import { expect, test, vi } from 'vitest'
import { readonly } from 'vue'
import { NetworkError } from '@/platform/http'
import { startPractice } from '../practice'
import { checkErrors, expectError } from './errors'

test.each<[string, () => unknown, RegExp]>([
  ['a console error', () => console.error('broken', new Error('inside')), /broken Error: inside/],
  ['a Vue warning', () => Object.assign(readonly({ a: 1 }), { a: 2 }), /Vue warn/],
  ['a rejection that nobody catches', () => void Promise.reject(new Error('dropped')), /dropped/],
  [
    'an endpoint that nothing answers',
    () => startPractice().answer(new Request('http://localhost/battery/nobody/home')),
    /battery nobody\/home/,
  ],
  ['an announced error that does not come', () => expectError('promised'), /no error promised came/],
  [
    'another error beside the announced one',
    () => {
      expectError(/one/)
      console.error('one')
      console.error('two')
    },
    /^unexpected console.error: two$/,
  ],
])('%s is a fault', async (_what, provoke, fault) => {
  await provoke()
  await expect(checkErrors()).rejects.toThrow(fault)
})

test.fails('a fault fails the test in which it happens', () => console.error('broken'))

test('an announced error and a lost request are no faults, also under a faked clock', async ({ onTestFinished }) => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  expectError('broken')
  console.error(new Error('broken'))
  console.warn('网络异常')
  void Promise.reject(new NetworkError('lost'))
  await checkErrors()
})
