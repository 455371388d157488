import { globalData } from '@/app/globalData'
import { isExpected, needed } from '@/common/requests/failure'
import { sessionUser } from '@/common/session/current'
import { isEmployee } from '@/common/session/roles'
import { readMaster } from '@/common/trade/masterRecord'

declare module '@/app/globalData' {
  interface GlobalData {
    /** By the user's id: an employee stands for its employer. */
    saleDealerIds?: Record<string, string | undefined>
  }
}

/**
 * The id by which the after-sale backend knows the dealer: that of the session's user, who is the employer in an
 * employee's session. A record that has none gives an empty text. When the record is refused or lost, the id that the
 * session has read before serves; without one it throws.
 */
export async function readOwnDealer() {
  const userId = sessionUser()?.userId ?? ''
  const known = globalData.saleDealerIds?.[userId] || (!isEmployee() && globalData.masterRecord?.saleDealerId)
  try {
    const saleDealerId = (await readMaster(userId))?.saleDealerId ?? ''
    globalData.saleDealerIds = { [userId]: saleDealerId }
    return saleDealerId
  } catch (error) {
    if (known && isExpected(error)) return known
    throw error
  }
}

/** The same for fields that do not go out without it. */
export const readNeededDealer = async () => needed(await readOwnDealer())
