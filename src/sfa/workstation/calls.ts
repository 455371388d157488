import { requests } from '@/common/requests/backend'
import { anyDataOf } from '@/common/requests/reply'
import { ownDealerId } from '../cart/buyer'

/** Nothing when the reply holds no number. */
export async function readUnfinishedCount() {
  const path = '/order/queryNotFinishOrderNumByManagerId'
  const count = Number(anyDataOf(await requests.sfa<number | string>(path, { managerId: ownDealerId() })))
  return Number.isNaN(count) ? undefined : count
}
