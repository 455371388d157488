import { reactive, watch } from 'vue'
import { usePage } from '@/app/page'
import { tabStorage } from '@/platform/storage'

const storedKey = 'drafts'
const drafts = () => tabStorage.getRecord<Record<string, object>>(storedKey) ?? {}

/** What was entered and not sent goes with its user. */
export const forgetDrafts = () => tabStorage.remove(storedKey)

/**
 * What is entered on a page, kept over a reload: cheap phones drop the app while their camera is open. It is gone with
 * the page, unless `stays` holds by then: whoever has gone back to look something up finds the entries again.
 */
export function useDraft<Entries extends object>(name: string, empty: Entries, stays = () => false) {
  const entries = reactive({ ...empty, ...drafts()[name] })
  const stop = watch(entries, () => tabStorage.set(storedKey, { ...drafts(), [name]: entries }), { deep: true })
  usePage().onClose(() => {
    stop()
    if (stays()) return
    const { [name]: _, ...others } = drafts()
    tabStorage.set(storedKey, others)
  })
  return entries
}
