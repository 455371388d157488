import { ref } from 'vue'
import { quietly } from '@/common/requests/quietly'
import { useRecord } from '@/common/records/record'
import { readFreeDraws, type DrawInfo } from './calls'

/** What a draw's page shows of the server's record. The winners stay those of the last show when a draw is over. */
export function useDrawInfo(read: () => Promise<DrawInfo>) {
  let winners: DrawInfo['winners'] | undefined

  async function load() {
    const kept = winners
    winners = undefined
    const info = await read()
    return kept ? { ...info, winners: kept } : info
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
export function useFreeDrawInfo(read: () => Promise<DrawInfo>) {
  /** No number while it is unknown: then it stops nobody and promises nothing, and the server decides. */
  const freeDraws = ref(NaN)
  let latest = 0
  async function readFree() {
    const mine = ++latest
    const free = await quietly(readFreeDraws())
    if (mine === latest && free !== undefined) freeDraws.value = free
  }

  const { record, readAfterDraw } = useDrawInfo(() => {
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
