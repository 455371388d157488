import { usePage } from '@/app/page'
import { usePagedList, type PagedList } from '@/common/pagedList'

/**
 * A list that comes whole with one answer. It loads at once and whenever its page comes back to the screen. When `ask`
 * gives nothing, the rows stay.
 */
export function useWholeList<Row>(ask: () => Promise<Row[] | undefined>): PagedList<Row> {
  const list = usePagedList<Row>(async () => {
    const rows = await ask()
    return rows && { rows, total: rows.length }
  })
  void list.refresh()
  usePage().onShow(first => void (first || list.refresh()))
  return list
}
