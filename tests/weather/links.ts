import { resolveTarget } from '@/app/registry'
import type { Link } from '../../practice/practice'

/** The address in the app that a link opens; nothing for a page of the practice backend itself. */
export const addressIn = (link: Link) => ('page' in link ? link.page : link.href.match(/^\/#(.*)$/)?.[1])

/** The page that it leads to, or what it names where no page is registered. */
export function pathIn(link: Link) {
  const address = addressIn(link)
  return address && (resolveTarget(address)?.path ?? address)
}
