import { getCurrentScope, onScopeDispose } from 'vue'
import { showToast } from '@/app/ui'
import { failureOf, isExpected } from '../requests/failure'
import { Refusal } from '../requests/reply'

interface LookUpSteps<Found> {
  /** What the field holds now. */
  input(): string
  /** Throws when the read was refused or lost, as `dataOf` does. */
  load(input: string): Promise<Found>
  then(found: Found, input: string): unknown
  /** After a refusal, instead of the toast with its message. */
  refused?(refusal: Refusal): unknown
}

/**
 * Finds what belongs to a field's value, such as the name to a phone number. An answer counts only while the field
 * still holds that value, and a request that is on its way is not sent again. The form drops what was found as soon as
 * the field changes.
 */
export function useLookUp<Found>({ input, load, then, refused }: LookUpSteps<Found>) {
  let pending: { value: string; answer: Promise<void> } | undefined
  let alive = true
  if (getCurrentScope()) onScopeDispose(() => (alive = false))

  async function find(value: string) {
    const counts = () => alive && input() === value
    try {
      const found = await load(value)
      if (counts()) then(found, value)
    } catch (error) {
      if (!counts() && isExpected(error)) return
      if (!(error instanceof Refusal && refused)) throw error
      refused(error)
    } finally {
      if (pending?.value === value) pending = undefined
    }
  }

  function read() {
    const value = input()
    if (pending?.value !== value) pending = { value, answer: find(value) }
    return pending.answer
  }

  return {
    /** For the field's blur: tells a failure itself. */
    ask: () => read().catch(error => showToast(failureOf(error).text)),
    /** For an action's `before`, which tells a failure: throws when the read was refused or lost. */
    read,
    /** Ends when the request for the field's value has, however it went. */
    settled: async () => void (pending?.value === input() && (await pending.answer.catch(() => {}))),
  }
}
