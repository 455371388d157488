import { changedRecord } from './recordChange'

interface Batch<Member, State> {
  members: Member[]
  /** Which record a member is: `link of outlet ${id}`. */
  nameOf(member: Member): string
  /** Reads them all; gives what tells the present state of one. */
  read(): Promise<(member: Member) => State>
  /** The state in which the user saw it. */
  shown(member: Member): State
  isDone(now: State): boolean
}

/** The record of a change that takes several of a kind at once. */
export function batchRecord<Member, State>({ members, nameOf, read, shown, isDone }: Batch<Member, State>) {
  const name = members.map(nameOf)
  const statesOf = (stateOf: (member: Member) => State) =>
    Object.fromEntries(members.map(member => [nameOf(member), stateOf(member)]))
  return changedRecord({
    name,
    // An earlier try may have taken one along that the user has left out since.
    entered: { members: [...name].sort() },
    read: async () => statesOf(await read()),
    shown: statesOf(shown),
    isDone: now => Object.values(now).every(isDone),
  })
}
