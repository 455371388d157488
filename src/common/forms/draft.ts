import { reactive, watch } from 'vue'
import { usePage } from '@/app/page'
import { userValue } from '../navigation/userStorage'

/**
 * What is entered on a page, kept over a reload: cheap phones drop the app while their camera is open. It belongs to
 * its user, and is gone with the page unless `stays` holds by then: whoever has gone back to look something up finds
 * the entries again. Without `stays` it ends already with the success that the page `leaves` on.
 */
export function useDraft<Entries extends object>(name: string, empty: Entries, stays?: () => boolean) {
  const stored = userValue<object>(`draft ${name}`)
  const entries = reactive({ ...empty, ...stored.get() })
  const stop = watch(entries, () => stored.set(entries), { deep: true })
  function end() {
    stop()
    // What was entered in this very tick has not reached the watcher.
    if (stays?.()) stored.set(entries)
    else stored.remove()
  }
  const { page, onClose } = usePage()
  onClose(end)
  // A reload before the page has left would offer the same entries for sending again.
  if (!stays) watch(() => page.finished, end, { flush: 'sync' })
  return entries
}
