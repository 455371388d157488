import { reactive, watch } from 'vue'
import { usePage } from '@/app/page'
import { userValue } from './userStorage'

/**
 * What is entered on a page, kept over a reload: cheap phones drop the app while their camera is open. It belongs to
 * its user, and is gone with the page unless `stays` holds by then: whoever has gone back to look something up finds
 * the entries again.
 */
export function useDraft<Entries extends object>(name: string, empty: Entries, stays = () => false) {
  const stored = userValue<object>(`draft ${name}`)
  const entries = reactive({ ...empty, ...stored.get() })
  const stop = watch(entries, () => stored.set(entries), { deep: true })
  usePage().onClose(() => {
    stop()
    // What was entered in this very tick has not reached the watcher.
    if (stays()) stored.set(entries)
    else stored.remove()
  })
  return entries
}
