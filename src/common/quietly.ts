import { NetworkError } from '@/platform/http'
import { accepted, type BackendReply, type OrderServerReply } from './backend'
import { sameSession } from './session/current'

/**
 * For what nobody tapped for, such as figures and click counts. Gives the reply of a success; after a refusal, without
 * an answer, or when the session is over by then, nothing: the screen stays as it is.
 */
export async function askQuietly<Reply extends BackendReply | OrderServerReply>(
  reply: Promise<Reply>,
  refused?: (answer: Reply) => unknown,
): Promise<Reply | undefined> {
  const current = sameSession()
  try {
    const answer = await reply
    if (!current()) return
    if (accepted(answer)) return answer
    refused?.(answer)
  } catch (error) {
    if (!(error instanceof NetworkError)) throw error
  }
}
