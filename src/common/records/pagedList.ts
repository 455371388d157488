import { computed, ref, shallowRef } from 'vue'
import { showToast } from '@/app/ui'
import { failureOf, isExpected, type Failure } from '../requests/failure'
import { useLoading, type LoadOptions } from './loading'
import type { Maybe } from '../requests/reply'

export interface ListPage<Row> {
  rows: Row[]
  /** How many rows exist. Without it the list ends with the first page that is not full. */
  total?: Maybe<number | string>
  /** Whether a further page follows, where the rows can't tell: pages that are months may be empty. */
  hasMore?: boolean
}

export interface ListOptions<Row, Question> extends LoadOptions {
  /**
   * Tab, filters and search text, as the page binds them: `useKept` keeps them over a reload. When others can't be read
   * by `restartKeepingRows`, they go back to those that the rows belong to.
   */
  filters?: Partial<Question>
  /**
   * What to ask for, where that is not just the filters. Read at the first load and at each `restart`, never for a
   * further page.
   */
  question?(): Question
  /** Gives one page, counted from 1. Throws when the read was refused or lost, as `pageOf` and `rowsOf` do. */
  load(question: Question, page: number, limit: number): Promise<ListPage<Row> | Row[]>
  limit?: number
  /** All rows come with one answer. */
  whole?: boolean
  /** Only for an id that is known to be unique: a row that newer ones have pushed onto the next page stands once. */
  idOf?(row: Row): unknown
}

export type ListState = 'new' | 'loading' | 'more' | 'end' | Failure['state']

/** A copy that later typing and ticking leave alone. */
function snapshot<Value>(value: Value): Value {
  if (Array.isArray(value)) return value.map(snapshot) as Value
  if (!value || Object.getPrototypeOf(value) !== Object.prototype) return value
  return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, snapshot(part)])) as Value
}

/**
 * A list that comes page by page, or whole, for `PagedList`. A new search, filter or tab calls `restart`; `refresh` asks
 * the same question again and keeps the rows until the new ones have come. Answers to an earlier question are dropped.
 */
export function usePagedList<Row, Question = undefined>(options: ListOptions<Row, Question>) {
  const { load, limit = 10, whole = false, idOf, filters } = options
  const rows = shallowRef<Row[]>([])
  const total = ref(0)
  const state = ref<ListState>('new')
  const problem = ref('')
  /** The rows on the screen answer a former question. */
  const outdated = ref(false)
  const question = shallowRef<Question>()
  const loading = useLoading(refresh, options)
  let latest = 0
  /** The page that was asked for last, and how many rows came up to it. */
  let page = 0
  let received = 0
  /** What the rows answer and where they end; `left` while another question is out. */
  let answered: { question: Question; page: number; state: ListState; left?: boolean } | undefined

  function clear() {
    answered = undefined
    rows.value = []
    total.value = 0
    outdated.value = false
  }

  function take(answer: ListPage<Row>) {
    const came = answer.rows
    const before = page === 1 ? [] : rows.value
    const known = new Set(idOf ? before.map(idOf).filter(id => id != null && id !== '') : [])
    rows.value = [...before, ...came.filter(row => !known.has(idOf?.(row)))]
    received = (page === 1 ? 0 : received) + came.length
    // A total that is missing, or smaller than what has come, says nothing.
    const told = Number(answer.total) >= received ? Number(answer.total) : 0
    total.value = told || rows.value.length
    outdated.value = false
    const goesOn = told ? received < told : came.length >= limit
    state.value = (answer.hasMore ?? (!whole && came.length && goesOn)) ? 'more' : 'end'
    answered = { question: question.value as Question, page, state: state.value }
  }

  /** Gives false when there is no answered question to go back to. */
  function hasGoneBack() {
    if (!filters || !answered?.left) return false
    answered.left = outdated.value = false
    question.value = answered.question
    page = answered.page
    state.value = answered.state
    for (const name in filters) filters[name] = answered.question[name]
    return true
  }

  async function ask(next: number) {
    const mine = ++latest
    loading.begin()
    page = next
    state.value = 'loading'
    try {
      const answer = await load(question.value as Question, page, limit)
      if (mine === latest) take(Array.isArray(answer) ? { rows: answer } : answer)
    } catch (error) {
      if (mine !== latest) return void (isExpected(error) || console.error(error))
      const failure = failureOf(error)
      if (hasGoneBack()) return void (loading.isAlive() && showToast(failure.text))
      if (outdated.value) clear()
      state.value = failure.state
      problem.value = failure.text
      if (failure.state === 'lost') loading.retryWhenOnline(more)
      // The foot of the list tells it too, but may be far below.
      if (page === 1 && rows.value.length && loading.isAlive()) showToast(failure.text)
    }
  }

  function restart({ keepRows = false } = {}) {
    question.value = snapshot(options.question ? options.question() : (filters as Question))
    if (keepRows) outdated.value = rows.value.length > 0
    else clear()
    if (answered) answered.left = true
    return ask(1)
  }

  function refresh(): Promise<void> {
    return state.value === 'new' ? restart() : ask(1)
  }

  /** Asks for the next page, or again for the one that failed. */
  async function more() {
    if (state.value === 'more') await ask(page + 1)
    else if (state.value === 'lost' || state.value === 'refused') await ask(page)
  }

  return {
    rows,
    total: computed(() => total.value),
    state: computed(() => state.value),
    /** Why the last read failed. */
    problem: computed(() => problem.value),
    outdated: computed(() => outdated.value),
    /** The question that the rows answer. */
    question: computed(() => question.value),
    idOf,
    refresh,
    restart: () => restart(),
    /** As `restart`, for a list that would flicker while a filter is tried: the rows stay, pale, until the answer. */
    restartKeepingRows: () => restart({ keepRows: true }),
    more,
  }
}

export type PagedList<Row = unknown> = Omit<ReturnType<typeof usePagedList<Row, unknown>>, 'question'>
