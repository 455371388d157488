import { watch } from 'vue'
import { usePagedList, type ListOptions } from '@/common/records/pagedList'
import { jobCaller } from './caller'

/** `usePagedList` for the order cloud, whose account can come after the page: only then there is something to ask for. */
export function useJobList<Row, Question = undefined>(options: ListOptions<Row, Question>) {
  const list = usePagedList<Row, Question>({
    ...options,
    load: async (...asked) => (jobCaller().userId ? options.load(...asked) : []),
  })
  watch(
    () => jobCaller().userId,
    userId => userId && list.refresh(),
  )
  return list
}
