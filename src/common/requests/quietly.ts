import { isExpected } from './failure'
import { accepted, Refusal, type Reply } from './reply'
import { sameSession } from '../session/current'

/**
 * For a read that nobody tapped for, such as figures and badges. Gives what the read gives; after a refusal, without an
 * answer, or when the session is over by then, nothing: the screen stays as it is.
 */
export async function quietly<Value>(read: Promise<Value>): Promise<Value | undefined> {
  const current = sameSession()
  try {
    const value = await read
    if (current()) return value
  } catch (error) {
    if (!isExpected(error)) throw error
  }
}

/** The same for a bare request, where an empty success differs from a failure: gives the reply of a success. */
export async function askQuietly<Answer extends Reply>(
  request: Promise<Answer>,
  refused?: (answer: Answer) => unknown,
): Promise<Answer | undefined> {
  const answer = await quietly(request)
  if (!answer || accepted(answer)) return answer
  refused?.(answer)
}

/** For a part that a record can do without when the backend won't give it. A lost read still throws. */
export const unlessRefused = <Value>(read: Promise<Value>) =>
  read.catch((error: unknown) => {
    if (error instanceof Refusal) return undefined
    throw error
  })
