import { expect, test } from 'vitest'
import { clearHandOvers, defineHandOver, restoreHandOvers, storedHandOvers } from '@/common/navigation/handOver'
import { emptySession } from '@/common/session/current'

const kept = defineHandOver<string>('test kept', { kept: true })
const choice = defineHandOver<{ id: number }>('test choice', { taken: true })

test('a choice is taken once; a reload keeps what is declared so; the session ends both', () => {
  choice.set({ id: 1 })
  expect([choice.take(), choice.take()]).toEqual([{ id: 1 }, undefined])

  choice.set({ id: 2 })
  kept.set('shop')
  const stored = storedHandOvers()
  clearHandOvers()
  restoreHandOvers(stored)
  expect([kept.get(), choice.take()]).toEqual(['shop', undefined])

  choice.set({ id: 3 })
  emptySession()
  expect([kept.get(), choice.take(), storedHandOvers()]).toEqual([undefined, undefined, {}])
})

test('equal names collide, also in files that no page loads together', () => {
  expect(() => defineHandOver('test kept')).toThrow('declared twice')

  const files = import.meta.glob<string>('/src/**/*.{ts,vue}', { eager: true, query: '?raw', import: 'default' })
  const declared = Object.entries(files)
    .filter(([file]) => file !== '/src/common/navigation/handOver.ts')
    .flatMap(([file, text]) =>
      [...text.matchAll(/defineHandOver(?:<[^]*?>)?\(\s*'([^']+)'/g)].map(([, name]) => ({ file, name })),
    )
  expect(declared.length).toBeGreaterThan(5)
  const twice = declared.filter(one => declared.some(other => other !== one && other.name === one.name))
  expect(twice).toEqual([])
  // A component's setup runs with every instance.
  expect(declared.filter(({ file }) => file.endsWith('.vue'))).toEqual([])
})
