import { describe, expect, test } from 'vitest'
import { type Generation, holds } from '@/youdian/programme/records'
import { rightsOf, type Actor } from '@/youdian/programme/rights'

type Form = 'filing' | 'acceptance'

/** "保存" keeps a draft, "提交" sends; numbers are the states after a refusal and after a consent. */
const rights: Record<Form, Record<Generation, Partial<Record<Actor, Record<number, string>>>>> = {
  filing: {
    1: {
      provider: { 0: '保存 提交', 1: '保存 提交', 2: '提交' },
      manager: { 3: '2 4' },
      chief: { 4: '2 5' },
    },
    2: {
      provider: { 0: '保存 提交', 1: '保存 提交', 2: '提交', 13: '提交', 14: '提交', 15: '提交' },
      shop: { 12: '13 3' },
      manager: { 3: '2 4' },
      chief: { 4: '14 5' },
    },
  },
  acceptance: {
    1: { provider: { 6: '提交', 7: '提交' }, manager: { 8: '7 9' }, chief: { 9: '7 10' } },
    2: {
      provider: { 6: '提交', 7: '提交', 16: '提交', 17: '提交', 18: '提交', 19: '提交' },
      shop: { 16: '17 8' },
      manager: { 8: '7 9' },
      chief: { 9: '18 10' },
    },
  },
}

function told(form: Form, state: number, actor: Actor, generation: Generation) {
  // The list gives codes as texts too; 0 stands for a new filing.
  const { edits, saves, decides } = rightsOf(form, state ? String(state) : undefined, actor, generation)
  return [saves && '保存', edits && '提交', decides?.refused, decides?.passed].filter(Boolean).join(' ')
}

describe.each(['filing', 'acceptance'] as const)('who may do what in %s', form => {
  test.each([1, 2] as const)('generation %i', generation => {
    const actors: Actor[] =
      generation === 1 ? ['provider', 'manager', 'chief'] : ['provider', 'shop', 'manager', 'chief']
    for (const actor of actors) {
      const states = Array.from({ length: generation === 1 ? 12 : 20 }, (_, state) => state)
      const found = states.flatMap(state => {
        const text = told(form, state, actor, generation)
        return text && !(form === 'acceptance' && !state) ? [[state, text]] : []
      })
      expect(Object.fromEntries(found), actor).toEqual(rights[form][generation][actor])
    }
  })
})

test('a stored record without a state is no new filing', () => {
  expect(rightsOf('filing', '', 'provider', 2)).toEqual({})
})

test.each([
  [{ ydMdmj: '85.50', ydName: '后湖店 ' }, true],
  [{ ydMdmj: '85.50', ydName: '后湖' }, false],
  [{ ydMdmj: '', ydName: '后湖店' }, false],
  [{ ydSp1: '' }, true],
])('a record is compared with what was sent: %o', (fields, same) => {
  expect(holds({ id: 1, yd_mdmj: 85.5, yd_name: '后湖店' }, fields)).toBe(same)
})
