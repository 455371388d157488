import { computed, ref, shallowRef } from 'vue'
import { NetworkError } from '@/platform/http'
import { showToast } from '@/app/ui'
import { networkText } from './action'

export interface ListPage<Row> {
  rows?: Row[] | null
  /** How many rows exist. Without it the list ends with the first page that is not full. */
  total?: number | string
}

/**
 * A list that comes page by page. Give `load` the page to ask for, from 1; it may give nothing when the backend refused.
 *
 * A new search, filter or tab calls `restart`, a return to the page `refresh`: the rows then stay until the new ones
 * have come. Answers to an earlier question are dropped, and the page number rises only after an answer.
 */
export function usePagedList<Row>(
  load: (page: number, limit: number) => Promise<ListPage<Row> | undefined>,
  limit = 10,
) {
  const rows = shallowRef<Row[]>([])
  const total = ref(0)
  const state = ref<'new' | 'loading' | 'more' | 'end' | 'lost'>('new')
  let question = 0
  /** The page that was asked for last. */
  let page = 0

  async function ask(next: number) {
    const mine = question
    page = next
    state.value = 'loading'
    let answer: ListPage<Row> | undefined
    try {
      answer = await load(page, limit)
    } catch (error) {
      if (mine !== question) return
      if (rows.value.length) showToast(networkText)
      state.value = 'lost'
      if (!(error instanceof NetworkError)) throw error
      return
    }
    if (mine !== question) return
    if (!answer) {
      state.value = rows.value.length && page > 1 ? 'lost' : 'end'
      return
    }
    const came = answer.rows ?? []
    rows.value = page === 1 ? came : [...rows.value, ...came]
    total.value = Number(answer.total ?? rows.value.length) || 0
    const full = answer.total === undefined ? came.length >= limit : rows.value.length < total.value
    state.value = came.length && full ? 'more' : 'end'
  }

  function refresh() {
    question++
    return ask(1)
  }

  return {
    rows,
    total: computed(() => total.value),
    state: computed(() => state.value),
    refresh,
    restart() {
      rows.value = []
      total.value = 0
      return refresh()
    },
    /** Asks for the next page, or again for the one that was lost. */
    async more() {
      if (state.value === 'more') await ask(page + 1)
      else if (state.value === 'lost') await ask(page)
    },
  }
}

export type PagedList<Row = any> = ReturnType<typeof usePagedList<Row>>
