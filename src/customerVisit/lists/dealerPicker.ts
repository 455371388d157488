import { usePage } from '@/app/page'
import { addressOf, type PageAddress } from '@/app/registry'
import { stack } from '@/app/stack'
import { defineHandOver } from '@/common/handOver'
import { useWayBack } from '@/common/wayBack'
import { jxsInfo } from '../visits/handOvers'
import type { VisitCustomer } from '../visits/records'

/** The visit form that asks for a dealer, which no longer lies beneath the picker after a reload. */
const dealerAsker = defineHandOver<PageAddress>('dealerAsker', { kept: true })

export function useDealerPicker() {
  const { page } = usePage()
  const form = stack[stack.indexOf(page) - 1]
  if (form) dealerAsker.set(addressOf(form))
  const goBack = useWayBack(dealerAsker.get())

  return (dealer: VisitCustomer) => {
    jxsInfo.set(dealer)
    goBack()
  }
}
