import { usePage } from '@/app/page'
import type { PageAddress } from '@/app/registry'

/**
 * After a reload no page lies beneath, and "back" would end on the first page, from where the entries can't be reached:
 * it leads to the opener instead. Gives the page's own way back.
 */
export function useWayBack(opener: PageAddress | undefined) {
  const { isLowest, backTo, replacePage, leave } = usePage()
  if (!opener || !isLowest()) return () => leave()
  backTo(opener)
  return () => replacePage(opener)
}
