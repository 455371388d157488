import type { Change } from '@/common/records/action'
import { accepted, type Reply } from '@/common/requests/reply'
import { unansweredValue } from '@/common/navigation/userStorage'

interface Creation<Row> {
  /** Where the record would stand, such as its shop and month; not what else was entered. */
  key: unknown
  /** The records that stand there. */
  readThere(): Promise<Row[]>
  /** Whether one of them is what was entered. */
  holds(row: Row): boolean | Promise<boolean>
  /** Creates the record; changes it instead when a former try without an answer has left one. */
  send(left?: Row): Promise<Reply>
  maybeDone: string
}

/** Creates a record at most once, also when an answer was lost and the entries have changed since. */
export function creationOf<Row extends { id: string | number }>(creation: Creation<Row>): Change {
  const { key, readThere, holds, send, maybeDone } = creation
  /** What stood there before the first try proves nothing. It is kept as long as that try may have left a record. */
  const former = unansweredValue<string[]>(`former ${JSON.stringify(key)}`)
  const readNew = async () => (await readThere()).filter(({ id }) => former.get()?.includes(String(id)) === false)
  let isFirst = true
  let left: Row | undefined
  return {
    key,
    async before() {
      isFirst = !former.get()
      if (isFirst) former.set((await readThere()).map(({ id }) => String(id)))
      else left = (await readNew()).at(0)
    },
    async send() {
      const reply = await send(left)
      // What a former try has left still stands when its correction is refused.
      if (isFirst || accepted(reply)) former.remove()
      return reply
    },
    async isDone() {
      for (const row of await readNew())
        if (await holds(row)) {
          former.remove()
          return true
        }
      return false
    },
    maybeDone,
  }
}
