import { reactive, watch } from 'vue'
import { usePage } from '@/app/page'
import { tabStorage } from '@/platform/storage'

/**
 * What is entered on a page, kept over a reload: cheap phones drop the app while their camera is open. It is gone with
 * the page.
 */
export function useDraft<Entries extends object>(name: string, empty: Entries) {
  const key = `draft ${name}`
  const entries = reactive({ ...empty, ...tabStorage.getRecord<Entries>(key) })
  watch(entries, () => tabStorage.set(key, entries), { deep: true })
  usePage().onClose(() => tabStorage.remove(key))
  return entries
}
