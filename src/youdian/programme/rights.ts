import { isOneOf, sameCode } from '@/common/values/codes'
import type { Generation } from './records'

/** Who stands before the form. The shop itself is asked by a notice on its home, and only in the second generation. */
export type Actor = 'provider' | 'manager' | 'chief' | 'shop'

interface Rights {
  /** The provider enters and sends; without it the form is only read. */
  edits?: boolean
  /** A draft can be kept. */
  saves?: boolean
  /** The states that a refusal and a consent lead to. */
  decides?: { refused: number; passed: number }
}

type Form = 'filing' | 'acceptance'

const corrected: Record<Form, number[]> = { filing: [2, 13, 14, 15], acceptance: [6, 7, 16, 17, 18, 19] }

/**
 * Who may do what with a record.
 *
 * @param state the record's own; nothing for a new filing
 */
export function rightsOf(form: Form, state: unknown, actor: Actor, generation: Generation): Rights {
  if (actor === 'provider') {
    const saves = form === 'filing' && (state == null || sameCode(state, 1))
    return saves ? { edits: true, saves } : isOneOf(state, ...corrected[form]) ? { edits: true } : {}
  }
  const second = generation === 2
  const steps: Record<Form, Partial<Record<Actor, [waiting: number, refused: number, passed: number]>>> = {
    filing: { shop: [12, 13, 3], manager: [3, 2, 4], chief: [4, second ? 14 : 2, 5] },
    acceptance: { shop: [16, 17, 8], manager: [8, 7, 9], chief: [9, second ? 18 : 7, 10] },
  }
  const [waiting, refused, passed] = steps[form][actor] ?? []
  return waiting && sameCode(state, waiting) ? { decides: { refused: refused!, passed: passed! } } : {}
}

/** What a provider's submission turns a record into. */
export function submitted(form: Form, generation: Generation) {
  const [ydStatus, ydStatusNote] = {
    filing: { 1: [3, '待业务经理备档审核'], 2: [12, '待优店备档确认'] },
    acceptance: { 1: [8, '待业务经理验收审核'], 2: [16, '待优店验收确认'] },
  }[form][generation] as [number, string]
  return { ydStatus, ydStatusNote }
}
