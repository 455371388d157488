import type { PageAddress } from '@/app/registry'
import { defineHandOver } from '@/common/navigation/handOver'
import { jxsInfo } from '../visits/handOvers'
import { useWayToOpener } from '../visits/opener'
import type { VisitCustomer } from '../visits/records'

/** The visit form that asks for a dealer. */
const dealerAsker = defineHandOver<PageAddress>('dealerAsker', { kept: true })

export function useDealerPicker() {
  const goBack = useWayToOpener(dealerAsker)
  return (dealer: VisitCustomer) => {
    jxsInfo.set(dealer)
    goBack()
  }
}
