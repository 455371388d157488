import { usePage } from '@/app/page'
import { withQuery, type PageAddress } from '@/app/registry'

export const pages = '/recycle/pages/tabBar/recycleOrder'
export const orderForm = `${pages}/submitOrder` as const

/** The choice of another terminal for the order in the making, whose lines stay. */
export const terminalChange = withQuery(`${pages}/selectEndUser`, { fromList: 'true', changeFlag: 'true' })

/**
 * After a reload no page lies beneath, and "back" would end on the order list, from where the entries can't be reached:
 * it leads to the opener instead. Gives the page's own way back.
 */
export function useWayBack(opener: PageAddress | undefined) {
  const { isLowest, backTo, replacePage, leave } = usePage()
  if (!opener || !isLowest()) return () => leave()
  backTo(opener)
  return () => replacePage(opener)
}
