import { computed } from 'vue'
import { useKeptValue } from '@/common/forms/draft'
import type { LoadOptions } from '@/common/records/loading'
import { useRecord } from '@/common/records/record'
import { sameCode } from '@/common/values/codes'
import { factoryActor } from './actor'
import { readFactoryPlatforms } from './calls'
import { factoryPlatforms } from './handOvers'
import type { Id, ReportPlatform } from './records'

/** The platform with which a page opens. */
interface FirstPlatform {
  reportId?: Id
  /** Its position, where an address has no id. */
  current?: string
}

/**
 * A page's platforms and the chosen one, which is known by its id: a list that is read anew can have another order.
 * `record` is for `RecordView` or `ReadProblem`; it is ready also when there is no platform.
 */
export function usePlatforms(
  read: () => Promise<ReportPlatform[]>,
  { reportId = '', current = '0' }: FirstPlatform = {},
  options?: LoadOptions,
) {
  const chosen = useKeptValue('platform', reportId)
  const record = useRecord(async () => {
    const rows = await read()
    chosen.value ||= rows[Number(current)]?.reportPlatformId ?? ''
    return rows
  }, options)
  const platforms = computed(() => record.data.value ?? [])
  return {
    record,
    platforms,
    chosen,
    tabs: computed(() =>
      platforms.value.map(({ reportPlatformId: id, reportPlatformName: name }): PlatformTab => ({ id, name })),
    ),
    /** None before the answer, and while no platform has the chosen id. */
    platform: computed(() => platforms.value.find(row => sameCode(row.reportPlatformId, chosen.value))),
  }
}

export type Platforms = ReturnType<typeof usePlatforms>

export interface PlatformTab {
  id?: Id
  name?: string
}

/** Reads a factory's platforms anew and hands them to the pages that open next. */
export async function renewFactoryPlatforms(factoryId: string) {
  const platforms = await readFactoryPlatforms(factoryId)
  factoryPlatforms.set(platforms)
  return platforms
}

/** The platforms that the hub has handed over; after a reload, or opened by address, they are asked for. */
export function useFactoryPlatforms(query: FirstPlatform & { factoryId?: string } = {}) {
  async function read() {
    const handed = factoryPlatforms.get()
    return handed?.length ? handed : renewFactoryPlatforms(factoryActor(query).factoryId)
  }
  return usePlatforms(read, query)
}
