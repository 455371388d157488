import { computed, ref, watch } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useDraft, useKept } from '@/common/forms/draft'
import { usePagedList } from '@/common/records/pagedList'
import { readStockLines } from './calls'
import { cardsFor } from './cards'
import { heldCards } from './handOvers'
import { cutWeight, wholeStock, withWeight, type LineRules, type StockLineRow, type TransferStockLine } from './lines'

const mostLines = 300

/** A reply may repeat an id: the key tells such rows apart. */
type Row = StockLineRow & { key: string }
type Entry = Pick<TransferStockLine, 'outBat' | 'priceBat' | 'goodsCount' | 'usewarr'> & { check: boolean }

const noEntry: Entry = { check: false, outBat: '', priceBat: '', goodsCount: '', usewarr: [] }

function withKeys(rows: StockLineRow[]): Row[] {
  const seen = new Map<unknown, number>()
  return rows.map(row => {
    seen.set(row.goodsId, (seen.get(row.goodsId) ?? 0) + 1)
    return { ...row, key: `${row.goodsId} ${seen.get(row.goodsId)}` }
  })
}

/** The stock lines of the query's type, with what is ticked and typed on them; that outlives a reload. */
export function usePicking(rules: () => LineRules) {
  const { query, setTitle } = usePage<{ type: string; price: string }>()
  const { type = '', price = '' } = query
  if (type) setTitle(type)

  const entered = useDraft('lines', { entries: {} as Record<string, Entry> })
  /** The search that the entries belong to. */
  const searched = useKept('search', { saleName: '' })
  const searchText = ref(searched.saleName)
  const list = usePagedList({
    filters: searchText,
    load: async saleName =>
      withKeys((await readStockLines(type, saleName)).slice(0, rules().short ? undefined : mostLines)),
    whole: true,
    idOf: row => row.key,
  })
  // Another search starts afresh, but only once its lines have come.
  watch(list.state, state => {
    const saleName = list.question.value ?? ''
    if (state !== 'end' || saleName === searched.saleName) return
    searched.saleName = saleName
    entered.entries = {}
  })

  const lineOf = (row: Row) => ({ ...row, gpPrice: price, ...(entered.entries[row.key] ?? noEntry) })
  const ticked = computed(() => list.rows.value.filter(row => entered.entries[row.key]?.check).map(lineOf))

  function enter(row: Row, change: Partial<Entry>) {
    const { check, outBat, priceBat, goodsCount, usewarr } = { ...lineOf(row), ...change }
    entered.entries[row.key] = { check, outBat, priceBat, goodsCount, usewarr }
  }
  const weigh = (row: Row, weight: string) => enter(row, withWeight(lineOf(row), weight, rules()))

  function tick(row: Row, check: boolean) {
    enter(row, { check })
    if (check && !lineOf(row).outBat) weigh(row, wholeStock(row))
  }

  return {
    list,
    searchText,
    lineOf,
    ticked,
    allTicked: computed(() => ticked.value.length > 0 && ticked.value.length === list.rows.value.length),
    /** The rows stay while the same search is repeated. */
    search: () => void (searchText.value === list.question.value ? list.refresh() : list.restart()),
    tick,
    tickAll: (check: boolean) => list.rows.value.forEach(row => tick(row, check)),
    setWeight(row: Row, typed: string) {
      const weight = rules().short ? typed : cutWeight(typed)
      if (weight !== typed) showToast('最多保留五位小数')
      weigh(row, weight)
    },
    /** The line whose count is typed first takes a shared card. */
    setCount(row: Row, goodsCount: string) {
      const others = Object.entries(entered.entries).flatMap(([key, { usewarr }]) => (key === row.key ? [] : usewarr))
      const usewarr = cardsFor({ ...lineOf(row), goodsCount }, [...(heldCards.get() ?? []), ...others])
      enter(row, { goodsCount, usewarr })
    },
  }
}
