import { readonly, ref } from 'vue'
import { showDialog } from '@/app/ui'
import { problemOf, showProblem, type Check } from '@/common/forms/checks'

/** A battery's row on an entry page. */
export interface PartRow {
  /** The row's own: its photo and figures stay with it while other rows come and go. Never sent. */
  key?: string
  /**
   * How far the row's code has come: typed, and not compared with the other rows yet; asked for, without an answer so
   * far; then known or unknown. Never sent.
   */
  codeState?: 'typed' | 'asked' | 'known' | 'unknown'
}

/** A row as it is sent: without what the screen alone needs. */
export const unmarked = <Row extends PartRow>({ key: _key, codeState: _codeState, ...row }: Row) => row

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
  const failed = ref<string>()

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
      showProblem(`电池${at + 1}:${problem}`)
      failed.value = row.key
      return false
    }
    return true
  }

  return {
    add: () => void list().push({ ...blank(), key: newKey() }),
    remove,
    empty,
    passes,
    /** The key of the row in which the last check failed, for `PartCard`. */
    failed: readonly(failed),
  }
}
