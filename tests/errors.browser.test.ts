import { expect, test } from 'vitest'
import { defineComponent, h } from 'vue'
import { openLayer } from '@/app/layers'
import { NetworkError } from '@/platform/http'
import { openApp, says, tap } from './app'
import { checkErrors } from './errors'

const fail = () => {
  throw new Error('broken')
}

async function tapOn(onClick: () => unknown) {
  await openApp('/pages/login/subvue')
  void openLayer(() => h('button', { onClick }, '按钮'))
  await tap('按钮')
}

test.each<[string, () => unknown, RegExp]>([
  ['a tap that throws', () => tapOn(fail), /broken/],
  ['a tap that fails later', () => tapOn(async () => fail()), /broken/],
  ['an exception in a timer', () => setTimeout(fail), /exception: Error: broken/],
  ['a rejection that nobody catches', () => void Promise.reject(new Error('dropped')), /rejection: Error: dropped/],
  [
    'a Vue warning',
    async () => {
      await openApp('/pages/login/subvue')
      void openLayer(defineComponent({ props: { count: Number }, render: () => h('p', '数量') }), { count: '1' })
      await says('数量')
    },
    /Invalid prop/,
  ],
])('%s is a fault', async (_what, provoke, fault) => {
  await provoke()
  await expect(checkErrors()).rejects.toThrow(fault)
})

test.fails('a fault fails the test in which it happens', () => tapOn(fail))

test('a lost request is no fault', async () => {
  await tapOn(() => Promise.reject(new NetworkError('lost')))
  void Promise.reject(new NetworkError('lost'))
})
