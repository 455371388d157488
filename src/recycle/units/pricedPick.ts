import { usePage } from '@/app/page'
import type { PageAddress } from '@/app/registry'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import type { PriceRuleRow } from '@/common/values/prices'
import { chosenParty, partyIsNew } from './handOvers'
import type { RecyclerChoice } from './units'

/** Hands a unit with its prices to an order form: to the one below that asked for it, else to a new one. */
export function usePricedPick(
  readPrices: (unit: RecyclerChoice) => Promise<PriceRuleRow[]>,
  formFor: (unit: RecyclerChoice) => PageAddress,
) {
  const { query, openPage, leave } = usePage<{ picknew: string }>()
  const action = useAction()

  function handOn(unit: RecyclerChoice, priceList?: PriceRuleRow[]) {
    chosenParty.set({ ...unit, priceList })
    partyIsNew.set(true)
    if (query.picknew === 'true') leave()
    else openPage(formFor(unit))
  }

  return (unit: RecyclerChoice) =>
    action.read({
      overlay: '加载中',
      load: () => readPrices(unit),
      then: prices => handOn(unit, prices),
      // Where prices are typed the form needs no list; elsewhere it asks for it again.
      refused({ message }) {
        showToast(message)
        handOn(unit)
      },
    })
}
