/*
 * Holds the filters and the paged list for a claims page, while the caller supplies the tabs and
 * the loader.
 */
import { computed, watch } from 'vue'
import { useKept } from '@/common/forms/draft'
import { usePagedList, type ListPage } from '@/common/records/pagedList'
import type { ClaimQuestion } from './calls'
import type { Claim } from './records'

/** A searched list of claims with a tab for each state. */
export function useClaimList(
  tabs: { name: string; status: string }[],
  load: (question: ClaimQuestion, page: number, limit: number) => Promise<ListPage<Claim>>,
) {
  // The first tab is the default, so `tabs` must not be empty.
  const filters = useKept<ClaimQuestion>('filters', { orderNo: '', tabStatus: tabs[0].status })
  const list = usePagedList({ filters, load, idOf: claim => claim.orderId, reloadOnShow: true })
  // Watched separately, because a new tab and a new order number restart the list in different
  // ways.
  watch(() => filters.tabStatus, list.restart)
  watch(() => filters.orderNo, list.restartKeepingRows)

  return { tabs, filters, list, isFirstTab: computed(() => filters.tabStatus === tabs[0].status) }
}

export type ClaimListState = ReturnType<typeof useClaimList>
