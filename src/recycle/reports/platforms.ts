import { computed, ref } from 'vue'
import type { LoadOptions } from '@/common/records/loading'
import { useRecord } from '@/common/records/record'
import { factoryActor } from './actor'
import { readFactoryPlatforms } from './calls'
import { applyList } from './handOvers'
import type { ReportPlatform } from './records'

interface Options extends LoadOptions {
  /** The position of the first tab, as the query gives it. */
  current?: string
}

/**
 * A page's platforms and the chosen one. `record` is for `RecordView` or `ReadProblem`; it is ready also when there is
 * no platform. `platform` is none before the answer, and while `current` lies beyond the list.
 */
export function usePlatforms(read: () => Promise<ReportPlatform[]>, options: Options = {}) {
  const record = useRecord(read, options)
  const current = ref(/^\d+$/.test(options.current ?? '') ? Number(options.current) : 0)
  const platforms = computed(() => record.data.value ?? [])
  return {
    record,
    platforms,
    current,
    /** The captions of the tabs. */
    tabs: computed(() => platforms.value.map(platform => platform.reportPlatformName ?? '')),
    platform: computed((): ReportPlatform | undefined => platforms.value[current.value]),
  }
}

export type Platforms = ReturnType<typeof usePlatforms>

/** Reads a factory's platforms anew and hands them to the pages that open next. */
export async function renewFactoryPlatforms(factoryId: string) {
  const platforms = await readFactoryPlatforms(factoryId)
  applyList.set(platforms)
  return platforms
}

/** The platforms that the hub has handed over; after a reload, or opened by address, they are asked for. */
export function useFactoryPlatforms(query: { factoryId?: string; current?: string } = {}) {
  async function read() {
    const handed = applyList.get()
    return handed?.length ? handed : renewFactoryPlatforms(factoryActor(query).factoryId)
  }
  return usePlatforms(read, { current: query.current })
}
