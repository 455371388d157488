import { ref } from 'vue'
import { quietly } from '@/common/requests/quietly'
import { useRecord } from '@/common/records/record'
import { readFreeDraws, type DrawOverview } from './calls'

/** What a draw's page shows of the server's record. The winners stay those of the last show when a draw is over. */
export function useDrawOverview(read: () => Promise<DrawOverview>) {
  let winners: DrawOverview['winners'] | undefined

  async function load() {
    const kept = winners
    winners = undefined
    const overview = await read()
    return kept ? { ...overview, winners: kept } : overview
  }
  const record = useRecord(load, { reloadOnShow: true })

  async function readAfterDraw() {
    winners = record.data.value?.winners
    await record.reload()
    // The former figures may promise a free draw that has been used.
    if (record.problem.value) record.data.value = undefined
  }
  return { record, readAfterDraw }
}

/** The same for a draw that the user sometimes has free. */
export function useFreeDrawOverview(read: () => Promise<DrawOverview>) {
  /** No number while it is unknown: then it stops nobody and promises nothing, and the server decides. */
  const freeDraws = ref(NaN)
  let latest = 0
  async function readFree() {
    const mine = ++latest
    const free = await quietly(readFreeDraws())
    if (mine === latest && free !== undefined) freeDraws.value = free
  }

  const { record, readAfterDraw } = useDrawOverview(() => {
    void readFree()
    return read()
  })
  return {
    record,
    freeDraws,
    readAfterDraw() {
      freeDraws.value = NaN
      return readAfterDraw()
    },
  }
}
