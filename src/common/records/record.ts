import { computed, shallowRef } from 'vue'
import { showToast } from '@/app/ui'
import { noteRefusedTap } from '../requests/backend'
import { failureOf, isExpected, type Failure } from '../requests/failure'
import { useLoading, type LoadOptions } from './loading'

export type RecordState = 'waiting' | 'ready' | 'empty' | Failure['state']

/**
 * The record that a page shows, for `RecordView`. `load` gives it, gives nothing when the backend has none, and throws
 * when the read was refused or lost, as `dataOf` does.
 *
 * The newest answer counts. A reload keeps the old data on the screen until the new has come, and also when it fails.
 */
export function useRecord<Data>(load: () => Promise<Data | undefined>, options: LoadOptions = {}) {
  const data = shallowRef<Data>()
  const outcome = shallowRef<'waiting' | 'came' | Failure>('waiting')
  const loading = useLoading(reload, options)
  let latest = 0

  async function ask(tells: boolean, isRetry = false) {
    const mine = ++latest
    loading.begin()
    outcome.value = 'waiting'
    try {
      const answer = await load()
      if (mine === latest) {
        data.value = answer
        outcome.value = 'came'
      }
      return answer
    } catch (error) {
      if (isRetry) noteRefusedTap(error)
      if (mine === latest) {
        const failure = (outcome.value = failureOf(error))
        if (failure.state === 'lost') loading.retryWhenOnline(reload)
        if (tells && data.value !== undefined && loading.isAlive()) showToast(failure.text)
      } else if (!isExpected(error)) console.error(error)
      throw error
    }
  }

  /** Reads anew and tells a failure itself. Gives what came, if anything did. */
  function reload(isRetry = false): Promise<Data | undefined> {
    return ask(true, isRetry).catch(() => undefined)
  }

  const failure = computed(() => (typeof outcome.value === 'object' ? outcome.value : undefined))

  return {
    data,
    state: computed<RecordState>(() => {
      if (data.value !== undefined) return 'ready'
      return failure.value?.state ?? (outcome.value === 'came' ? 'empty' : 'waiting')
    }),
    /** Why the last read failed. */
    problem: computed(() => failure.value?.text ?? ''),
    reload: () => reload(failure.value?.state === 'refused'),
    /** Reads anew for an action, which tells a failure: throws when the read was refused or lost. */
    read: () => ask(false),
  }
}

export type LoadedRecord<Data = unknown> = ReturnType<typeof useRecord<Data>>
