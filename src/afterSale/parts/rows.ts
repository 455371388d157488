import { computed, shallowRef } from 'vue'
import { showDialog, showToast } from '@/app/ui'
import { problemOf, type Check } from '@/common/forms/checks'

/** A battery's row on an entry page. */
export interface PartRow {
  /** The row's own: its photo and figures stay with it while other rows come and go. Never sent. */
  key?: string
  /** The code whose answer stands in the row: it is not looked up again. Never sent. */
  answered?: string
}

/** Another one with every check, so that a row which fails again is shown again. */
export interface FailedRow {
  key?: string
}

let last = 0
export const newKey = () => `${Date.now()}.${++last}`

/** Copies to work on, each with a key. */
export const keyed = <Row extends PartRow>(rows: readonly Row[]) =>
  rows.map(row => ({ ...row, key: row.key ?? newKey() }))

/** Makes a row another battery's: nothing but its key stays. */
export function refill<Row extends PartRow>(row: Row, next: Row) {
  const { key } = row
  for (const name of Object.keys(row)) delete row[name as keyof Row]
  Object.assign(row, next, { key })
}

/**
 * The rows of an entry page: adding, removing, and the check before they are handed back.
 *
 * @param list the rows themselves, such as those of a draft
 * @param blank a fresh row
 * @param emptied what is left of a row that was emptied
 */
export function useRows<Row extends PartRow>(list: () => Row[], blank: () => Row, emptied = blank) {
  const failed = shallowRef<FailedRow>()

  async function remove(row: Row, question = '确定删除此条数据吗？') {
    const isOnly = list().length === 1
    if (!(await showDialog(isOnly ? '确定清除该电池信息吗?' : question))) return
    if (isOnly) return empty(row)
    const at = list().findIndex(({ key }) => key === row.key)
    if (at >= 0) list().splice(at, 1)
  }
  const empty = (row: Row) => refill(row, emptied())

  /** Tells the first problem with its battery, and marks that one. */
  function passes(checksOf: (row: Row) => Check[]) {
    failed.value = undefined
    for (const [at, row] of list().entries()) {
      const problem = problemOf(checksOf(row))
      if (!problem) continue
      showToast(`电池${at + 1}:${problem}`)
      failed.value = { key: row.key }
      return false
    }
    return true
  }

  return {
    add: () => void list().push({ ...blank(), key: newKey() }),
    remove,
    empty,
    passes,
    /** The row in which the last check failed, for `PartCard`. */
    failed: computed(() => failed.value),
  }
}
