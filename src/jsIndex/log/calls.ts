/*
 * Reads the balance and the log of the points account. Both look up the account first and make no
 * request without one, so a user who has none sees a balance of 0 and an empty log.
 */
import { callOrderServer } from '@/common/requests/backend'
import { dataOf, listIn, type Maybe } from '@/common/requests/reply'
import { pointsAccountId } from '../account/account'

/** What changed a user's points. */
export interface PointsLogRow {
  dOperateInfo?: string
  dOperateValue?: string | number
  dOperateTime?: string
  /** Who was behind it: told for a service provider ("FWS") only. */
  userType?: string
  userName?: string
  userMobile?: string
}

export async function readBalance() {
  const dealerId = pointsAccountId()
  if (!dealerId) return 0
  const optCode = 'queryDealerWalletIntegralByDealerId'
  // An answer without data counts as 0 too, so a caller cannot tell it from an empty account.
  return dataOf(await callOrderServer<number | string>('dealer.wallet.service', optCode, { dealerId })) ?? 0
}

export async function readPointsLog(pageNo: number, pageSize: number) {
  const dealerId = pointsAccountId()
  // A bare empty list here, but rows with their total after a request.
  if (!dealerId) return []
  const reply = await callOrderServer<{ dataKey?: Maybe<PointsLogRow[]>; totalCountKey?: Maybe<number | string> }>(
    'dealer.wallet.service',
    'queryDealerIntegralLogListByDealerId',
    { pageNo, pageSize, dealerId },
  )
  const { dataKey, totalCountKey } = dataOf(reply) ?? {}
  return { rows: listIn(dataKey), total: totalCountKey }
}
