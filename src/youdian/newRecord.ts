import type { ChangedRecord } from '@/common/records/recordChange'

type Id = string | number

/** What the tries of a form without an answer may have left. It is kept with the page. */
export interface Left<Key> {
  /** The record that was found to stand: a correction changes that one. */
  id?: Id
  /** By what each try can be found: the form may have been corrected since. */
  keys: Key[]
}

/**
 * The record of a change that adds one to a long list, where it is found by what was entered. Tries of the same form are
 * looked for as well, so that a corrected name or month makes no second record.
 *
 * @param list names the list: "entry in statement 5"
 * @param readRows gives all rows with a key; nothing where they may not be whole
 * @param isThisOne whether a row with this key holds what was entered
 */
export function newRecord<Key extends object, Row extends { id: Id }>(
  list: string,
  key: Key,
  left: Left<Key>,
  readRows: (key: Key) => Promise<Row[] | undefined>,
  isThisOne: (row: Row) => boolean,
): ChangedRecord<Record<string, string[]>> {
  const nameOf = (one: Key) => `new ${list}: ${Object.values(one).join(' ')}`
  if (!left.keys.some(one => nameOf(one) === nameOf(key))) left.keys.push(key)
  const keys = [...left.keys]
  let rows: Record<string, Row[]> = {}
  return {
    name: keys.map(nameOf),
    async read() {
      const found = await Promise.all(keys.map(async one => [nameOf(one), await readRows(one)] as const))
      if (found.some(([, all]) => !all)) return undefined
      rows = Object.fromEntries(found) as typeof rows
      return Object.fromEntries(found.map(([name, all]) => [name, all!.map(({ id }) => String(id)).sort()]))
    },
    isDone: (_now, before) =>
      Object.entries(before).some(([name, ids]) => {
        const added = rows[name].filter(({ id }) => !ids.includes(String(id)))
        if (added.length) left.id = added[0].id
        return name === nameOf(key) && added.some(isThisOne)
      }),
  }
}
