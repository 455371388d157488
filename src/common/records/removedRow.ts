import { changedRecord } from './recordChange'

/**
 * The record of a change that takes a row out of a list of the user's own. It is gone when as many others stand there as
 * before: a list that came short shows nobody's absence.
 *
 * @param name of the row: "driver 7"
 * @param readRows gives the whole list; nothing where it may not be whole. `wholeList` reads a paged one
 */
export const removedRow = <Row>(
  name: string,
  readRows: () => Promise<Row[] | undefined>,
  isThisOne: (row: Row) => boolean,
) =>
  changedRecord({
    name: `place of ${name}`,
    entered: 'nothing',
    async read() {
      const rows = await readRows()
      if (!rows) return undefined
      // How many rows stand beside it.
      const others = rows.filter(row => !isThisOne(row)).length
      return { isListed: others !== rows.length, others }
    },
    shown: { isListed: true },
    isDone: (now, before) => !now.isListed && now.others >= before.others,
  })
