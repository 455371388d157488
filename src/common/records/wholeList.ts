import { sameCode } from '../values/codes'
import type { ListPage } from './pagedList'

/**
 * All rows of a paged list; nothing unless they are known to be all, since only a whole list shows that a row is new or
 * gone.
 *
 * @param load gives one page, as for `usePagedList`
 */
export async function wholeList<Row>(load: (page: number, limit: number) => Promise<ListPage<Row>>, limit = 999) {
  const { rows, total } = await load(1, limit)
  return sameCode(total, rows.length) ? rows : undefined
}
