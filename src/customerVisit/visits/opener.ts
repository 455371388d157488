import { usePage } from '@/app/page'
import { addressOf, type PageAddress } from '@/app/registry'
import { stack } from '@/app/stack'
import type { HandOver } from '@/common/navigation/handOver'
import { useWayBack } from '@/common/navigation/wayBack'

/** The way back to whichever page has opened this one; after a reload it no longer lies beneath. */
export function useWayToOpener(opener: HandOver<PageAddress>) {
  const { page } = usePage()
  const below = stack[stack.indexOf(page) - 1]
  if (below) opener.set(addressOf(below))
  return useWayBack(opener.get())
}
