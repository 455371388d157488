import { ref } from 'vue'
import { useAction } from '@/common/records/action'
import { answerEntry } from './calls'
import type { StatementEntry } from './records'

/**
 * Confirms entries of a statement and returns them with a reason, in the name of the shop.
 *
 * @param reload reads anew what the shop decides on
 */
export function useAnswer({ reload, leaves, then }: { reload(): unknown; leaves?: number; then(): unknown }) {
  const action = useAction(reload)
  const asksWhy = ref(false)
  const reason = ref('')
  let returned: StatementEntry

  const answer = (entry: StatementEntry, unpassReason?: string) =>
    action.run({
      ...answerEntry(entry, unpassReason),
      overlay: '提交中',
      done: '操作成功',
      leaves,
      changed: () => void (asksWhy.value = false),
      then() {
        asksWhy.value = false
        reason.value = ''
        return then()
      },
    })

  return {
    running: action.running,
    asksWhy,
    reason,
    confirm: (entry: StatementEntry) => answer(entry),
    /** Asks for the reason first. */
    sendBack(entry: StatementEntry) {
      returned = entry
      asksWhy.value = true
    },
    /** The reason was given. */
    explained: () => answer(returned, reason.value),
  }
}

export type Answer = ReturnType<typeof useAnswer>
