import { globalData } from '@/app/globalData'
import { callOrderServer, type Fields } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { dataOf, type Maybe } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { wholesaleId } from '@/common/session/roles'

/** The employee who is at work for the session's user; empty when the user acts alone. */
export const employeeId = () => globalData.loginReply?.YGuser?.userId ?? ''

/** Whose points, addresses and orders these are: an employee's are its own, though the membership is the employer's. */
export const pointsAccountId = () => employeeId() || wholesaleId()

const missing = '没有积分账号'

/** The same two for a change, which does not go out without them. */
export const neededWholesaleId = () => needed(wholesaleId(), missing)
export const neededAccountId = () => needed(pointsAccountId(), missing)

/** Who takes part in campaigns and free draws. */
export const playingUserId = () => employeeId() || sessionUser()?.userId || ''

/** The two services that want to know who asks and when. */
export const askPoints = <Data>(sid: string, optCode: string, fields?: Fields) =>
  callOrderServer<Data>(sid, optCode, fields, wholesaleId())

/** A member without a wallet has no points. */
export async function readPoints() {
  const reply = await askPoints<{ inte?: Maybe<number | string> }>(
    'dealer.wallet.service',
    'queryDealerWalletIntegralInfo',
    {
      dealerId: pointsAccountId(),
    },
  )
  return Number(dataOf(reply)?.inte) || 0
}
