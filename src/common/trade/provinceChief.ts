import { patient, requests } from '../requests/backend'
import { isOneOf } from '../values/codes'
import { defineHandOver } from '../navigation/handOver'
import { unlessRefused } from '../requests/quietly'
import { dataOf } from '../requests/reply'
import { sameSession, sessionUser } from '../session/current'

/** The manager heads a province. Unset, it counts as any other manager. */
export const provinceChief = defineHandOver<boolean>('isSZ', { kept: true })

/** Asks whether the manager heads a province, and keeps the answer for other pages. */
export async function askWhetherChief() {
  const current = sameSession()
  const answer = dataOf(await requests.recycling('ydUserService/querySZ', { ywjlId: sessionUser()?.userId }, patient))
  const heads = isOneOf(answer, 'true', 1)
  if (current()) provinceChief.set(heads)
  return heads
}

/** The same for a page whose buttons wait for it: asks only where nobody has. */
export const readIsChief = async () => provinceChief.get() ?? (await unlessRefused(askWhetherChief())) ?? false
