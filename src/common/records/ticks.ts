import { computed } from 'vue'
import { useKept } from '../forms/draft'

/**
 * The ticks of a list, for `TickBox` and `TickBar`. They go by id, so they outlast a refresh and rows with the same id
 * are ticked together; only rows that are listed count. A reload keeps them; a page has one such list.
 */
export function useTicks<Row>(rows: () => Row[], idOf: (row: Row) => unknown, atFirst: unknown[] = []) {
  const kept = useKept('ticks', { ids: atFirst.map(String) })
  const ids = computed(() => new Set(kept.ids))
  const keyOf = (row: Row) => String(idOf(row))
  const has = (row: Row) => ids.value.has(keyOf(row))
  const ticked = computed(() => rows().filter(has))

  function set(row: Row, on: boolean) {
    const next = new Set(ids.value)
    if (on) next.add(keyOf(row))
    else next.delete(keyOf(row))
    kept.ids = [...next]
  }

  return {
    has,
    set,
    /** In the order of the list. */
    ticked,
    all: computed(() => ticked.value.length > 0 && ticked.value.length === rows().length),
    setAll: (on: boolean) => void (kept.ids = on ? rows().map(keyOf) : []),
  }
}
