import { changedRecord, type ChangedRecord, type ListPage } from './recordChange'

interface Added<Row> extends Partial<Pick<ChangedRecord, 'entered'>> {
  /** Names the list's new row: "new driver" */
  name: string
  /** The page that shows the list. */
  listedOn: ListPage
  /** Gives the whole list; nothing where it may not be whole. `wholeList` reads a paged one. */
  readRows(): Promise<Row[] | undefined>
  idOf(row: Row): unknown
  /** Whether a row is the one that was entered, by all that the list shows of it. */
  isThisOne(row: Row): boolean
}

/**
 * The record of a change that adds a row to a list of the user's own: a row that was not there before, and holds what was
 * entered, proves it.
 */
export function addedRow<Row>({ name, listedOn, entered = 'forms', readRows, idOf, isThisOne }: Added<Row>) {
  let rows: Row[] = []
  return changedRecord({
    name,
    listedOn,
    entered,
    async read() {
      const all = await readRows()
      return all && { ids: (rows = all).map(row => String(idOf(row))).sort() }
    },
    isDone: (_now, { ids }) => rows.some(row => !ids.includes(String(idOf(row))) && isThisOne(row)),
  })
}
