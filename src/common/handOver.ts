import { watch } from 'vue'
import { globalData, type GlobalData } from '@/app/globalData'
import { tabStorage } from '@/platform/storage'

declare module '@/app/globalData' {
  interface GlobalData {
    /** The address that a web-page host shows. */
    cloudurl?: string
    httpUrl?: string
    noteDetailUrl?: string
    /** The shop on whose behalf an order is placed; empty for an own purchase. */
    zdsuserRecordId?: string
    multiAreaBrand?: string
  }
}

/** Pages that read these have no query to fall back on: the tab keeps them over a reload. */
const keys = [
  'detuserId',
  'zdsuserRecordId',
  'multiAreaBrand',
  'httpUrl',
  'noteDetailUrl',
  'cloudurl',
] satisfies (keyof GlobalData)[]
const storedKey = 'handOver'

export const keptHandOver = () => tabStorage.getRecord<Partial<GlobalData>>(storedKey) ?? {}

export function keepHandOver() {
  watch(
    () => keys.map(key => globalData[key]),
    values => tabStorage.set(storedKey, Object.fromEntries(keys.map((key, at) => [key, values[at]]))),
    { flush: 'sync' },
  )
}
