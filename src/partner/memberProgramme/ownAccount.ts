import { globalData } from '@/app/globalData'
import { usePage } from '@/app/page'
import type { MemberAccount } from './accounts'

/** The member account that a page shows; without one the page gives way to the programme's entry. */
export function useOwnAccount(): MemberAccount | undefined {
  const { replacePage } = usePage()
  if (!globalData.memberAccount) replacePage('/partner/pages/index/index')
  return globalData.memberAccount
}
