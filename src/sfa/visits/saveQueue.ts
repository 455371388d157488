/** The newest request that is on its way or waits for its turn. */
let last: Promise<unknown> | undefined

/** Every save carries the whole form, so none may overtake another: not even the last one of a page that has closed. */
export function inTurn<Result>(work: () => Promise<Result>) {
  const result = last ? last.then(work) : work()
  const ended = result
    .catch(() => {})
    .then(() => {
      if (last === ended) last = undefined
    })
  last = ended
  return result
}

/** For lists that were read while a save was still out: runs once the last one has landed. */
export const afterLastSave = (read: () => unknown) => void last?.then(read)
