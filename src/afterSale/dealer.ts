import { readMaster } from '@/common/trade/masterRecord'
import { needed } from '@/common/requests/failure'
import { sessionUser } from '@/common/session/current'

/**
 * The id by which the after-sale backend knows the dealer: that of the session's user, who is the employer in an
 * employee's session. A record that has none gives an empty text. Throws when the record was refused or lost.
 */
export const readOwnDealer = async () => (await readMaster(sessionUser()?.userId))?.saleDealerId ?? ''

/** The same for the fields of a change, which does not go out without it. */
export const readNeededDealer = async () => needed(await readOwnDealer())
