import { usePage } from '@/app/page'
import { offerMembership } from '@/common/trade/offerMembership'
import { wholesaleId } from '@/common/session/roles'
import { employeeId } from './account'

/** Offers the membership as a page opens without one. An employee's is the employer's, who alone can join. */
export function useJoinOffer() {
  const page = usePage()
  page.onShow(first => void (first && !wholesaleId() && !employeeId() && offerMembership(page)))
}
