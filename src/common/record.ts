import { computed, getCurrentScope, onScopeDispose, ref, shallowRef } from 'vue'
import { showToast } from '@/app/ui'
import { NetworkError } from '@/platform/http'
import { whenOnline } from '@/platform/network'
import { networkText } from './action'

/**
 * What a page shows once it has come. The newest answer counts; a late one of an earlier load is dropped.
 * After the first answer, a reload keeps the old data on the screen until the new has come. What was lost is asked for
 * again when the network is back.
 */
export function useRecord<Data>(load: () => Promise<Data | undefined>) {
  const data = shallowRef<Data>()
  const state = ref<'waiting' | 'ready' | 'lost'>('waiting')
  let latest = 0
  let forget: (() => void) | undefined
  if (getCurrentScope()) onScopeDispose(() => forget?.())

  /** Gives what came, or nothing when the answer was lost or a newer load took its place. */
  async function reload(): Promise<Data | undefined> {
    const mine = ++latest
    forget?.()
    if (!data.value) state.value = 'waiting'
    try {
      const answer = await load()
      if (mine !== latest) return
      data.value = answer
      state.value = 'ready'
      return answer
    } catch (error) {
      if (mine === latest) {
        forget = whenOnline(() => void reload())
        if (data.value) showToast(networkText)
        else state.value = 'lost'
      }
      if (!(error instanceof NetworkError)) throw error
    }
  }

  return { data, state: computed(() => state.value), reload }
}
