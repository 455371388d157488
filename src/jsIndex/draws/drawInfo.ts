import { ref } from 'vue'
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
  const freeDraws = ref(0)
  const drawInfo = useDrawInfo(async () => {
    const [info, free = freeDraws.value] = await Promise.all([read(), readFreeDraws()])
    freeDraws.value = free
    return info
  })
  return { ...drawInfo, freeDraws }
}
