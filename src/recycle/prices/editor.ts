import { computed, shallowReactive } from 'vue'
import { showProblem } from '@/common/forms/checks'
import { useDraft, useKept } from '@/common/forms/draft'
import type { PriceRuleRow } from '@/common/values/prices'
import { useRecord } from '@/common/records/record'
import { readGoodsTypes } from '../intake/calls'
import {
  hasPrice,
  isUnified,
  listOf,
  problemOfRows,
  rowsPerType,
  unifiedRows,
  type PriceEditRow,
  type PriceEntry,
  type PriceKind,
} from './editRows'

/** What both price editors hold: the tab, the way of setting, and the entries laid over the tab's saved prices. */
export function usePriceEditor(savedPrices: () => PriceRuleRow[] | undefined) {
  const types = useRecord(() => readGoodsTypes())
  const tab = useKept('tab', { userType: '1' as PriceKind })
  const entered = useDraft('prices', {
    /** "1" per type, "0" unified; empty while it follows the saved list. */
    isGoodsType: '',
    prices: {} as Record<string, PriceEntry>,
  })
  /** The lists that this page has saved since it read them. */
  const saved = shallowReactive<Partial<Record<PriceKind, PriceEditRow[]>>>({})

  const list = computed(() => saved[tab.userType] ?? listOf(tab.userType, savedPrices() ?? []))
  const unified = computed(() => (entered.isGoodsType ? entered.isGoodsType === '0' : isUnified(list.value)))
  const qbPrice = computed(() => unifiedRows(list.value))
  const flPrice = computed(() => rowsPerType(list.value, types.data.value))
  const rows = computed(() =>
    (unified.value ? qbPrice : flPrice).value.map(row => ({
      ...row,
      ...entered.prices[row.typeName],
    })),
  )

  /** Nothing that was entered on one tab reaches the other: it would be published to the wrong sellers. */
  function picktab(userType: PriceKind) {
    tab.userType = userType
    Object.assign(entered, { isGoodsType: '', prices: {} })
  }

  /** The shown rows that have a price; nothing, and a toast, when they don't pass. */
  function checkedRows() {
    const problem = problemOfRows(rows.value, unified.value)
    if (problem) showProblem(problem)
    else return rows.value.filter(hasPrice)
  }

  return {
    types,
    rows,
    unified,
    userType: computed(() => tab.userType),
    picktab,
    setUnified: (isOn: boolean) => void (entered.isGoodsType = isOn ? '0' : '1'),
    setPrice: (typeName: string, entry: PriceEntry) => void (entered.prices[typeName] = entry),
    checkedRows,
    /** The tab's list as it was read. One with prices per type goes unchecked, and may be empty. */
    carriedRows: () => (unified.value ? checkedRows() : list.value.filter(hasPrice)),
    isSaved: (kind: PriceKind) => kind in saved,
    markSaved(kind: PriceKind, sent: PriceEditRow[]) {
      saved[kind] = sent
      picktab(kind)
    },
  }
}

export type PriceEditing = ReturnType<typeof usePriceEditor>
