import type { ChangedRecord } from './recordChange'

/**
 * The record of a change that adds a row to a list of the user's own: a row that was not there before, and holds what was
 * entered, proves it.
 *
 * @param name of the list's new row: "new driver"
 * @param readRows gives the whole list; nothing where it may not be whole
 */
export function addedRow<Row>(
  name: string,
  readRows: () => Promise<Row[] | undefined>,
  idOf: (row: Row) => unknown,
  isThisOne: (row: Row) => boolean,
): ChangedRecord<{ ids: string[] }> {
  let rows: Row[] = []
  return {
    name,
    async read() {
      const all = await readRows()
      return all && { ids: (rows = all).map(row => String(idOf(row))).sort() }
    },
    isDone: (_now, { ids }) => rows.some(row => !ids.includes(String(idOf(row))) && isThisOne(row)),
  }
}
