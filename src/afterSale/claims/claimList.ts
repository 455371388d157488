import { computed, ref, watch } from 'vue'
import { usePagedList, type ListPage } from '@/common/records/pagedList'
import type { ClaimQuestion } from './calls'
import type { Claim } from './records'

/** A searched list of claims with a tab for each state. */
export function useClaimList(
  tabs: { name: string; status: string }[],
  load: (question: ClaimQuestion, page: number, limit: number) => Promise<ListPage<Claim>>,
) {
  const tabStatus = ref(tabs[0].status)
  const searchValue = ref('')
  const list = usePagedList({
    filters: { orderNo: searchValue, tabStatus },
    load,
    idOf: claim => claim.orderId,
    reloadOnShow: true,
  })
  watch(tabStatus, list.restart)
  watch(searchValue, list.restartKeepingRows)

  return { tabs, tabStatus, searchValue, list, isFirstTab: computed(() => tabStatus.value === tabs[0].status) }
}

export type ClaimListState = ReturnType<typeof useClaimList>
