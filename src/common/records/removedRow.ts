import type { ChangedRecord } from './recordChange'

interface Place {
  isListed: boolean
  /** How many rows stand beside it. */
  others: number
}

/**
 * The record of a change that takes a row out of a list of the user's own. It is gone when as many others stand there as
 * before: a list that came short shows nobody's absence.
 *
 * @param name of the row: "driver 7"
 * @param readRows gives the whole list; nothing where it may not be whole
 */
export const removedRow = <Row>(
  name: string,
  readRows: () => Promise<Row[] | undefined>,
  isThisOne: (row: Row) => boolean,
): ChangedRecord<Place> => ({
  name: `place of ${name}`,
  async read() {
    const rows = await readRows()
    const others = rows?.filter(row => !isThisOne(row)).length
    return rows && { isListed: others !== rows.length, others: others! }
  },
  shown: { isListed: true },
  isDone: (now, before) => !now.isListed && now.others >= before.others,
})
