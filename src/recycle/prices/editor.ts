import { computed } from 'vue'
import { showDialog } from '@/app/ui'
import { showProblem } from '@/common/forms/checks'
import { useDraft, useKept } from '@/common/forms/draft'
import { useRecord } from '@/common/records/record'
import { readGoodsTypes } from '../intake/calls'
import {
  hasPrice,
  isUnified,
  kindNames,
  priceChanges,
  problemOfRows,
  rowsPerType,
  unifiedRows,
  type PriceEditRow,
  type PriceEntry,
  type PriceKind,
} from './editRows'

/** What both price editors hold: the tab, the way of setting, and the entries laid over the tab's saved list. */
export function usePriceEditor(savedList: (kind: PriceKind) => PriceEditRow[]) {
  const types = useRecord(() => readGoodsTypes())
  const tab = useKept('tab', { userType: '1' as PriceKind })
  const nothing = {
    /** "1" per type, "0" unified; empty while it follows the saved list. */
    isGoodsType: '',
    prices: {} as Record<string, PriceEntry>,
  }
  const entered = useDraft('prices', nothing)
  const forget = () => void Object.assign(entered, nothing, { prices: {} })

  const list = computed(() => savedList(tab.userType))
  const unified = computed(() => (entered.isGoodsType ? entered.isGoodsType === '0' : isUnified(list.value)))
  const rows = computed(() =>
    (unified.value ? unifiedRows(list.value) : rowsPerType(list.value, types.data.value)).map(row => ({
      ...row,
      ...entered.prices[row.typeName],
    })),
  )

  /**
   * Nothing that was entered on one tab reaches the other: it would be published to the wrong sellers. Gives false when
   * the user stays to save it.
   */
  async function pickKind(kind: PriceKind) {
    if (kind === tab.userType) return true
    const loses = Object.keys(entered.prices).length > 0
    const question = { text: `${kindNames[tab.userType]}的修改尚未保存，切换后将丢失`, confirmText: '切换' }
    if (loses && !(await showDialog(question))) return false
    tab.userType = kind
    forget()
    return true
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
    kind: computed(() => tab.userType),
    pickKind,
    setUnified(isOn: boolean) {
      const isAsSaved = isOn === isUnified(list.value)
      entered.isGoodsType = isAsSaved ? '' : isOn ? '0' : '1'
    },
    setPrice: (typeName: string, entry: PriceEntry) => void (entered.prices[typeName] = entry),
    checkedRows,
    changes: () => priceChanges(list.value, rows.value),
    isTouched: () => Boolean(entered.isGoodsType) || Object.keys(entered.prices).length > 0,
    forget,
  }
}

export type PriceEditing = ReturnType<typeof usePriceEditor>
