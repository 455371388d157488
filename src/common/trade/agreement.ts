import { changedRecord } from '../records/recordChange'

/** What the backend tells of an agreement: not with which entries it was signed. */
export interface Agreement {
  /** It waits for a signature. */
  isDue: boolean
  /** The code of its state, where it has one. */
  state?: string
}

interface Signature {
  /** Whose agreement: "yearly agreement of 7" */
  name: string
  entered: object
  /** Whether the user has seen it as due. */
  isDue: boolean
  read(): Promise<Agreement | undefined>
}

/** The record of a signature. One more under an agreement that is signed already does not show. */
export const signatureRecord = ({ isDue, ...agreement }: Signature) =>
  changedRecord({
    ...agreement,
    shown: { isDue },
    showsLate: () => !isDue,
    isDone: (now, before) => before.isDue && !now.isDue,
  })
