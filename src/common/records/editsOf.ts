/**
 * What the user has changed of a stored record: only that is saved, so that what a colleague makes of the rest stays. A
 * field that has gone out once is the user's own from then on, also when it is put back: without an answer nobody knows
 * what the record holds.
 *
 * @param seen the record as the form began with it; loses what has gone out
 */
export function editsOf<Entries extends object>(seen: Partial<Entries>, entries: Entries) {
  const differs = (from: Partial<Entries>) => (name: keyof Entries) => String(entries[name]) !== String(from[name])
  const names = (Object.keys(entries) as (keyof Entries)[]).filter(differs(seen))
  return {
    areIn: (now: Partial<Entries>) => names.length > 0 && !names.some(differs(now)),
    /** Right before they go out. */
    take() {
      for (const name of names) delete seen[name]
      return Object.fromEntries(names.map(name => [name, entries[name]])) as Partial<Entries>
    },
  }
}
